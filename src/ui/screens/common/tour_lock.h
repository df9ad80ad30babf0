#pragma once

#include "ui/framework/client_services.h"

namespace metagame {
struct TourConfig;
}

namespace ui {

// Returns the tour that the player must still reach, or null if they have reached it already.
const metagame::TourConfig* TourToUnlock(const Services& services, const std::string& tourId);
// Tells a player who touches something locked when it will open.
void ShowTourToUnlock(const Services& services, const metagame::TourConfig& tour);

// Whether the player sees clubs. Members of a club always do, unless operators have switched clubs off.
bool AreClubsOpen(const Services& services);

}  // namespace ui
