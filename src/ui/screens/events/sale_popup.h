#pragma once

#include "ui/kit/popup/popup.h"

namespace ui {

class BlackFridayPopupView : public PopupView {
 public:
  static BlackFridayPopupView& Create(int32_t maxDiscountPercent);

  core::Event<> StoreClicked;
};

// Announces a sale of the shop on the web. It sells nothing itself.
class BlackFridayPopupViewController : public PopupViewController<BlackFridayPopupView> {
 public:
  explicit BlackFridayPopupViewController(int32_t maxDiscountPercent);

  core::Event<> Declined;     // raised before the popup closes
  core::Event<> GoesToStore;  // raised once it has closed

 protected:
  void Back() override;

 private:
  void OnStore();
};

std::shared_ptr<BlackFridayPopupViewController> CreateBlackFridayPopupViewController(
    int32_t maxDiscountPercent);

}  // namespace ui
