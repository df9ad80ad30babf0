#pragma once

#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace ui {

class IWalletViewController;
class ViewController;

// Gives the player what he has paid for and never got, and shows it. Those that can't be delivered now wait for the
// next start.
core::Task<> PresentPendingOrders(core::Ref<ViewController> over, Services services,
                                  std::shared_ptr<IWalletViewController> wallet);

}  // namespace ui
