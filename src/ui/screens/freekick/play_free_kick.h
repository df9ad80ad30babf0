#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// Called from the event's menu. Loads the arena, pays, leaves the hub, and ends once the player is back. New
// players play the tutorial first. Without a match, tells the player why and ends at once.
core::Task<> PlayFreeKick(core::Ref<ViewController> menu, Services services);
// For players who want to play the tutorial again.
core::Task<> PlayFreeKickTutorial(core::Ref<ViewController> menu, Services services);

// IsFreeKickMatchRunning is true if the player has left a match that may still run. RejoinFreeKick takes them
// back there, from the hub or before there is one.
bool IsFreeKickMatchRunning();
core::Task<> RejoinFreeKick(Services services);

}  // namespace ui
