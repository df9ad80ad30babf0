#pragma once

#include "ui/framework/view_controller.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Makes a hub that plays no matches, on which `next` is called first. For lists of screens that only the hub
// shows.
ViewController::Pointer MakeHubAnd(const Services& services, void (*next)(MainHubViewController& hub));

void RequireClubs(const Services& services);  // throws core::InvalidOperation until the player can use clubs

}  // namespace ui
