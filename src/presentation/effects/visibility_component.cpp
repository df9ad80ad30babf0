/*
 * Keeps no state of its own: being visible is the active flag of the component's object.
 */
#include "match/model/components/visibility_component.h"

#include "engine/core/scene_object.h"

namespace match {

bool VisibilityComponent::Visible() const { return GameObject->IsActiveSelf(); }
void VisibilityComponent::SetVisible(bool visible) { GameObject->SetActive(visible); }

}  // namespace match
