#pragma once

#include "engine/core/rect.h"

// Keeps a player's move inside the area where they may walk.
namespace match::GeometryLineRectClampUtil {

using core::Rect;
using core::Vector2;
using core::Vector3;

// Returns where the line from the player to the input position leaves the area, as (x, 0, z). If the line
// stays inside, or leaves right beside the player, returns the point of the area that is nearest to the input
// position.
Vector3 ClampPosition(const Rect& walkableArea, Vector2 playerPosition, Vector2 inputPosition);
// Returns where the same line crosses the area's edge, as (x, z, 0), or zeros if it doesn't.
Vector3 Clamp(const Rect& walkableArea, Vector2 playerPosition, Vector2 inputPosition);
Vector2 ClampFallback(const Rect& walkableArea, Vector2 position);

}  // namespace match::GeometryLineRectClampUtil
