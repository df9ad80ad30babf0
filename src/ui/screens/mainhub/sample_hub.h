#pragma once

#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// For the lists of screens that only the hub shows: a hub that plays no matches, and what it does first.
ViewController::Pointer MakeHubAnd(const Services& services, void (*next)(MainHubViewController& hub));

void RequireClubs(const Services& services);  // core::InvalidOperation: they aren't open to this player yet

}  // namespace ui
