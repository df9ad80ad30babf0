/*
 * Starts with the first button, then swaps it for the confirmation button.
 */
#include "ui/kit/two_step_purchase.h"

#include "ui/kit/fx/fx_action_player.h"

namespace ui {

void TwoStepPurchaseViewController::Awake() {
  if (FirstButton) FirstButton->GetObject().SetActive(true);
  if (ConfirmationButton) ConfirmationButton->GetObject().SetActive(false);
}

void TwoStepPurchaseViewController::ShowConfirmationButton() {
  // With a transition, its callback hides the first button, which may be gone by then.
  if (OutTransition)
    OutTransition->Play(0, [first = FirstButton] {
      if (first) first->GetObject().SetActive(false);
    });
  else
    FirstButton->GetObject().SetActive(false);
  ConfirmationButton->GetObject().SetActive(true);
  if (InTransition) InTransition->Play();
}

}  // namespace ui
