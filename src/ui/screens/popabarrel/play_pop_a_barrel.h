#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// From the event's menu: has string and arena ready, pays, leaves the hub, and ends once the player is back. Without a
// match it says why and ends at once.
core::Task<> PlayPopABarrel(core::Ref<ViewController> menu, Services services);

// Whether he has left a match that may still run. It takes him back there, from the hub or before there is one.
bool IsPopABarrelMatchRunning();
core::Task<> RejoinPopABarrel(Services services);

}  // namespace ui
