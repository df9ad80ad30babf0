#pragma once

#include "engine/core/rect.h"

// Keeps a player's move inside the area where he may walk.
namespace match::GeometryLineRectClampUtil {

using core::Rect;
using core::Vector2;
using core::Vector3;

// Where the way to the input leaves the area, as (x, 0, z); otherwise the nearest place inside.
Vector3 ClampPosition(const Rect& walkableArea, Vector2 playerPosition, Vector2 inputPosition);
// The crossing alone, packed as (x, z, 0); all zeros when there is none.
Vector3 Clamp(const Rect& walkableArea, Vector2 playerPosition, Vector2 inputPosition);
Vector2 ClampFallback(const Rect& walkableArea, Vector2 position);

}  // namespace match::GeometryLineRectClampUtil
