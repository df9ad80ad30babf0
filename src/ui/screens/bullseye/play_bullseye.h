#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/i_hub_matches.h"

namespace ui {

class ViewController;

// Called from the event's menu. Loads the arena, leaves the hub, and ends once the player is back.
core::Task<> PlayBullseye(core::Ref<ViewController> menu, Services services);

// Returns a function that leads back into a match that the player has left. Its task fails if the match can't
// be joined any more. `running` is the back end's description of the match.
IHubMatches::Elsewhere RejoinBullseye(const Services& services, const json::Value& running);

}  // namespace ui
