#pragma once

#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

// Who else takes part: how he has played, round by round, and with which lineup, as it counts under the league's cap.
ViewController::Pointer CreateTournamentProfileViewController(
    const Services& services, std::shared_ptr<const metagame::PlayerTournament> tournament,
    const metagame::TournamentPlayerEntry& player, int32_t capLevel);

}  // namespace ui
