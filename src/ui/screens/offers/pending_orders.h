#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class IWalletViewController;
class ViewController;

// Delivers everything that the player has paid for but never received, and shows it. Orders that can't be
// delivered now are retried at the next start.
core::Task<> PresentPendingOrders(core::Ref<ViewController> over, Services services,
                                  std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
