#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/player_tournament.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/popup/generic_popup.h"

namespace ui {

// Popups that a tournament can replace with its own, by naming them in its look. An unknown name gives the
// usual popup. To add one, write a function that makes it, and a row in custom_popups.cpp.

// What a player chooses before signing up, such as a team. None if the player has changed their mind.
using TournamentRegistration = std::optional<metagame::PlayerTournamentMetadata>;
core::Task<TournamentRegistration> AskForRegistration(core::Ref<ViewController> over, Services services,
                                                      std::string_view registerPopup);

// Returns whether the player really wants to sign up.
core::Task<bool> AskToConfirmSignUp(core::Ref<ViewController> over, Services services,
                                    std::string_view registerConfirmationPopup, GenericPopupStyle question);

ViewController::Pointer CreateTournamentRulesViewController(const Services& services,
                                                            std::string_view customRulesPopup,
                                                            const metagame::Tournament& tournament);

}  // namespace ui
