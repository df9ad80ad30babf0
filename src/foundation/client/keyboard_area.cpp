#include "foundation/client/keyboard_area.h"

#include "engine/core/numbers.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"

namespace foundation {

using core::Vector2;
using input::Input;

void KeyboardArea::OnEnable() {
  ui::Canvas::ScreenChanged.Add<&KeyboardArea::Fit>(this);
  Fit();
}
void KeyboardArea::OnDisable() { ui::Canvas::ScreenChanged.Remove<&KeyboardArea::Fit>(this); }

void KeyboardArea::Update() {
  if (!core::Approximately(Input::KeyboardHeight(), _lastKeyboardHeight)) Fit();
}

void KeyboardArea::Fit() {
  _lastKeyboardHeight = Input::KeyboardHeight();
  ui::RectTransform* rect = ui::RectTransform::Of(&GetTransform());
  if (!rect) return;
  const float screenHeight = ui::Canvas::ScreenSize().y;
  const float keyboard = _lastKeyboardHeight * screenHeight / Input::ScreenSize().y;
  // Where its lower edge would be without an offset.
  const float edge = rect->WorldRect().y - rect->OffsetMin().y;
  const float offset = std::max(staticBottomOffset, -screenHeight / 2 - edge + keyboard);
  rect->SetOffsets({rect->OffsetMin().x, offset}, rect->OffsetMax());
}

}  // namespace foundation
