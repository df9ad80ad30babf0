/*
 * Offers access to visibility through a reference to a scene object, without a flag of its own.
 */
#pragma once

#include "engine/core/ref.h"

namespace core {
class SceneObject;
}

namespace match {

struct VisibilityComponent {
  core::Ref<core::SceneObject> GameObject;

  bool Visible() const;
  void SetVisible(bool visible);
};

}  // namespace match
