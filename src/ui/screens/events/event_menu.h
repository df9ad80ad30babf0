#pragma once

#include "ui/screens/common/wallet.h"

namespace ui {

// Marks an event's own screen over the hub. A link to a club may replace this screen with the club's popup.
class IEventMenuViewController {
 public:
  virtual ~IEventMenuViewController() = default;
};

// Creates the menu with the player's coins and gems above it.
template <class Menu>
std::shared_ptr<Menu> MakeEventMenu(const Services& services) {
  const auto wallet = CreateWalletViewController(services);
  wallet->SetTrophyCountVisibility(false);
  const auto menu = core::Make<Menu>(services, wallet);
  menu->AttachViewController(wallet, RelativeViewPlacement::Above);
  return menu;
}

}  // namespace ui
