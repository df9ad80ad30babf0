#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// From the event's menu: has the arena ready, pays, leaves the hub, and ends once the player is back. Who is new plays
// the tutorial first. Without a match it says why and ends at once.
core::Task<> PlayFreeKick(core::Ref<ViewController> menu, Services services);
core::Task<> PlayFreeKickTutorial(core::Ref<ViewController> menu, Services services);  // once more

// Whether he has left a match that may still run. It takes him back there, from the hub or before there is one.
bool IsFreeKickMatchRunning();
core::Task<> RejoinFreeKick(Services services);

}  // namespace ui
