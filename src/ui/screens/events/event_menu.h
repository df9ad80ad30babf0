#pragma once

#include "ui/screens/common/wallet.h"

namespace ui {

// An event's own screen over the hub. It makes room for what a link shows.
class IEventMenuViewController {
 public:
  virtual ~IEventMenuViewController() = default;
};

// Below the player's coins and gems.
template <class Menu>
std::shared_ptr<Menu> MakeEventMenu(const Services& services) {
  const auto wallet = CreateWalletViewController(services);
  wallet->SetTrophyCountVisibility(false);
  const auto menu = core::Make<Menu>(services, wallet);
  menu->AttachViewController(wallet, RelativeViewPlacement::Above);
  return menu;
}

}  // namespace ui
