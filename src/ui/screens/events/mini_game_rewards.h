#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// Claims the reward of a finished super bullseye, and opens the bag over `below`. If `bagType` is given, the
// bag shows while the back end is still answering. Rewards that wait from earlier runs follow. Ends once the
// player has seen them all. If the back end refuses, this is only logged.
core::Task<> ClaimAndPresentMiniGameRewards(Services services, core::Ref<ViewController> below,
                                            std::string bagType = "", bool playerDisconnected = false,
                                            core::CancelToken cancel = {});

}  // namespace ui
