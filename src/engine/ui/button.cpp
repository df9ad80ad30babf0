#include "engine/ui/button.h"

namespace ui {

void Button::Click() {
  if (!IsInteractable()) return;
  Wired();
  if (IsAlive()) Clicked();
}

}  // namespace ui
