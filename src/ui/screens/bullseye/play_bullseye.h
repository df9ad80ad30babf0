#pragma once

#include "engine/core/json.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"
#include "ui/screens/mainhub/i_hub_matches.h"

namespace ui {

class ViewController;

// From the event's menu: has the arena ready, leaves the hub, and ends once the player is back.
core::Task<> PlayBullseye(core::Ref<ViewController> menu, Services services);

// Back into the match that he has left, as the back end describes it.
IHubMatches::Elsewhere RejoinBullseye(const Services& services, const json::Value& running);

}  // namespace ui
