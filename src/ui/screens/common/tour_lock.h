#pragma once

#include "ui/framework/client_services.h"

namespace ui {

// The number of the tour in which something opens; 0: the player has reached it.
int32_t TourToUnlock(const Services& services, const std::string& tourId);
// Who touches what is still locked hears when it opens.
void TellTourToUnlock(const Services& services, int32_t tourNumber);

}  // namespace ui
