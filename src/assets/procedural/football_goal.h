#pragma once

#include "engine/core/vector.h"

namespace core {
class SceneObject;
class Transform;
}  // namespace core

namespace assets {

inline constexpr float kFootballGoalDepth = 1.1f;

// Its mouth, as wide and high as `size`, stands on the ground and opens backwards.
core::SceneObject& CreateFootballGoal(core::Vector2 size, core::Transform* parent);

}  // namespace assets
