/*
 * Fits the rectangle's lower offset to the keyboard when enabled, when the screen changes and when
 * Update sees another keyboard height.
 */
#include "foundation/client/keyboard_area.h"

#include "engine/core/numbers.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"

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
  // Stored before the early return, so a missing rectangle isn't retried each frame.
  _lastKeyboardHeight = Input::KeyboardHeight();
  ui::RectTransform* rect = ui::RectTransform::Of(&GetTransform());
  if (!rect) return;
  // Where the rectangle's lower edge would be without an offset.
  const float edge = rect->WorldRect().y - rect->OffsetMin().y;
  // With the edge at 40 and the keyboard's top at 300, the offset is 260, unless
  // staticBottomOffset is larger.
  const float offset = std::max(staticBottomOffset, ui::InputField::KeyboardArea().YMax() - edge);
  rect->SetOffsets({rect->OffsetMin().x, offset}, rect->OffsetMax());
}

}  // namespace foundation
