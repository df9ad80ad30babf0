#pragma once

#include "liveops/api/i_mailbox.h"
#include "platform/rules/player_journey.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Leads the player through the journeys that operators have planned. `address` is that of the journeys'
// service; operators can replace it in their settings. Files are stored in `folder`. Returns null without
// analytics, because then nobody knows what players do.
std::shared_ptr<platform::PlayerJourney> CreatePlayerJourney(
    const ui::Services& services, std::string address, std::filesystem::path folder,
    const std::shared_ptr<platform::IPopupTool>& popupTool, std::function<void()> onReady);

// The progress in the form that the inbox needs.
JourneyStates JourneyStatesOf(const platform::PlayerJourneyState& state);

}  // namespace liveops
