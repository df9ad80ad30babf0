#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// Called from the event's menu. Prepares the string and the arena, pays, leaves the hub, and ends once the
// player is back. Without a match, tells the player why and ends at once.
core::Task<> PlayPopABarrel(core::Ref<ViewController> menu, Services services);

// IsPopABarrelMatchRunning is true if the player has left a match that may still run. RejoinPopABarrel takes
// them back there, from the hub or before there is one.
bool IsPopABarrelMatchRunning();
core::Task<> RejoinPopABarrel(Services services);

}  // namespace ui
