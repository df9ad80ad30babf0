/*
 * Decides whether a widget answers touches, from its own switch and the groups around it.
 */
#include "engine/ui/control.h"

#include "engine/ui/enclosures.h"

namespace ui {

Control::~Control() = default;

bool Control::IsInteractable() const {
  if (!_interactable || !IsRunning()) return false;
  // Starts at the control's own object, so a group there counts too. One enabled group that is
  // switched off outweighs all others.
  for (core::Transform* above = &GetTransform(); above; above = above->Parent())
    if (const RectTransform* rect = RectTransform::Of(above))
      for (const Enclosure* enclosure : rect->Enclosures())
        if (const auto* group = dynamic_cast<const Group*>(enclosure);
            group && group->IsEnabled() && !group->interactable)
          return false;
  return true;
}

void Control::SetInteractable(bool interactable) {
  // Setting the same value again doesn't call InteractableChanged.
  if (std::exchange(_interactable, interactable) != interactable) InteractableChanged();
}

}  // namespace ui
