#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

// The profile of another participant: results round by round, and the lineup with its cards capped.
ViewController::Pointer CreateTournamentProfileViewController(
    const Services& services, std::shared_ptr<const metagame::PlayerTournament> tournament,
    const metagame::TournamentPlayerEntry& player, int32_t capLevel);

}  // namespace ui
