#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

// Popups that a tournament may have of its own, by the names that its look gives them. A name that nobody knows means the
// usual popup. To add one, write its maker and a row in custom_popups.cpp.

// What a player must say before he signs up, such as for which team he plays. None: he has changed his mind.
using TournamentRegistration = std::optional<metagame::PlayerTournamentMetadata>;
core::Task<TournamentRegistration> AskForRegistration(core::Ref<ViewController> over, Services services,
                                                      std::string_view registerPopup);

// Whether he really wants to sign up.
core::Task<bool> AskToConfirmSignUp(core::Ref<ViewController> over, Services services,
                                    std::string_view registerConfirmationPopup, GenericPopupStyle question);

ViewController::Pointer CreateTournamentRulesViewController(const Services& services,
                                                            std::string_view customRulesPopup,
                                                            const metagame::Tournament& tournament);

}  // namespace ui
