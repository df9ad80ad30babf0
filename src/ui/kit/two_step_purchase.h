#pragma once

#include "ui/theme/widgets.h"

namespace ui {

class FxActionPlayer;

// A button that needs confirmation: a touch replaces it with a second button, which does the actual work.
class TwoStepPurchaseViewController : public core::Behaviour {
 public:
  core::Ref<RectTransform> FirstButton, ConfirmationButton;
  core::Ref<FxActionPlayer> OutTransition, InTransition;  // either may be missing

  void ShowConfirmationButton();

 protected:
  void Awake() override;
};

}  // namespace ui
