#pragma once

#include "engine/core/cancel.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class ViewController;

// Claims what a finished super bullseye has earned and opens the bag over a screen. A bag that is known before shows
// while the back end still answers. It ends when the player has seen it; a refusal is only logged.
core::Task<> ClaimAndPresentMiniGameRewards(Services services, core::Ref<ViewController> below,
                                            std::string bagType = "", bool playerDisconnected = false,
                                            core::CancelToken cancel = {});

}  // namespace ui
