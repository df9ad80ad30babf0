/*
 * Raises a button's two click events, the owning view's first.
 */
#include "engine/ui/button.h"

namespace ui {

Button::~Button() = default;

void Button::Click() {
  if (!IsInteractable()) return;
  InternalClicked();
  // A handler of InternalClicked may have destroyed this button.
  if (IsAlive()) Clicked();
}

}  // namespace ui
