#include "ui/kit/text_icon_button.h"

#include "engine/core/scene_object.h"
#include "engine/ui/visual.h"

namespace ui {

void TextIconButton::UpdateStyle() {
  if (auto* body = GetObject().Get<Visual>()) body->color = _isOn ? core::Color::White : bodyDisabledColor;
  for (core::Transform& child : GetTransform().Children())
    if (auto* element = child.GetObject().Get<Visual>())
      element->color = _isOn ? textElementsEnabledColor : textElementsDisabledColor;
}

}  // namespace ui
