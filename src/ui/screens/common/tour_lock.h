#pragma once

#include "ui/framework/client_services.h"

namespace metagame {
struct TourConfig;
}

namespace ui {

// The tour in which something opens; null: the player has reached it.
const metagame::TourConfig* TourToUnlock(const Services& services, const std::string& tourId);
// Who touches what is still locked hears when it opens.
void TellTourToUnlock(const Services& services, const metagame::TourConfig& tour);

}  // namespace ui
