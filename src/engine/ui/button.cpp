#include "engine/ui/button.h"

namespace ui {

Button::~Button() = default;

void Button::Click() {
  if (!IsInteractable()) return;
  Wired();
  if (IsAlive()) Clicked();
}

}  // namespace ui
