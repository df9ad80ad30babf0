#pragma once

#include "ui/theme/widgets.h"

namespace ui {

class FxActionPlayer;

// A button that has to be confirmed: a touch puts another one in its place, and that one does it.
class TwoStepPurchaseViewController : public core::Behaviour {
 public:
  core::Ref<RectTransform> FirstButton, ConfirmationButton;
  core::Ref<FxActionPlayer> OutTransition, InTransition;  // either may be missing

  void ShowConfirmationButton();

 protected:
  void Awake() override;
};

}  // namespace ui
