#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace ui {

// Announces that the bullseye event has begun.
class BullseyeIntroPopupView : public PopupView {
 public:
  static BullseyeIntroPopupView& Create(const Services& services);

  core::Event<> ButtonClicked;
};

class BullseyeIntroPopupViewController final : public PopupViewController<BullseyeIntroPopupView> {
 public:
  explicit BullseyeIntroPopupViewController(const Services& services);

  core::Event<> GoToEventRequested;

 private:
  void OnButton();
};

}  // namespace ui
