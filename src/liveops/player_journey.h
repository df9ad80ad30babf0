#pragma once

#include "liveops/api/i_mailbox.h"
#include "platform/rules/player_journey.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Takes the player on the journeys that operators have planned. `address` is their service's, unless operators name
// another; what it keeps is in the folder. Null without analytics: nobody would hear what players do.
std::shared_ptr<platform::PlayerJourney> CreatePlayerJourney(
    const ui::Services& services, std::string address, std::filesystem::path folder,
    const std::shared_ptr<platform::IPopupTool>& popupTool, std::function<void()> onReady);

// What the inbox wants to know of it.
JourneyStates JourneyStatesOf(const platform::PlayerJourneyState& state);

}  // namespace liveops
