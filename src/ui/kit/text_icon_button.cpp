/*
 * Recolours the button and its direct children whenever its interactable state flips.
 */
#include "ui/kit/text_icon_button.h"

#include "engine/core/scene_object.h"
#include "engine/ui/visual.h"
#include "ui/kit/grayscale.h"

namespace ui {

void TextIconButton::UpdateStyle() {
  // Null while on, which takes the grey material off again.
  const auto colours = _isOn ? nullptr : Grayscale();
  if (auto* body = GetObject().Get<Visual>()) body->material = colours;
  // Deeper descendants keep their look.
  for (core::Transform& child : GetTransform().Children())
    if (auto* element = child.GetObject().Get<Visual>()) {
      element->material = colours;
      element->color = _isOn ? textElementsEnabledColor : textElementsDisabledColor;
    }
}

}  // namespace ui
