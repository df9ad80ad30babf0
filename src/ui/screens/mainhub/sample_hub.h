#pragma once

#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// For entries of the screen lists (screen_list.h) whose screen only the hub can open. Creates a hub without
// matches, and calls `next` to open the screen.
ViewController::Pointer MakeHubThenOpen(const Services& services, void (*next)(MainHubViewController& hub));

void RequireClubs(const Services& services);  // throws core::InvalidOperation until the player can use clubs

}  // namespace ui
