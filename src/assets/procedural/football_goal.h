#pragma once

#include "engine/core/vector.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core

namespace assets {

inline constexpr float kFootballGoalDepth = 1.1f;

// The goal's mouth is as wide and high as `size` and stands on the ground at z = 0. The goal extends along z.
core::SceneObject& CreateFootballGoal(core::Vector2 size, core::Transform* parent);

}  // namespace assets
