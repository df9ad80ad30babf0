/*
 * Looks for the point where the player's way crosses an edge of the area, and falls back to
 * clamping the input position when there is no useful crossing.
 */
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"

#include "match/simulation/trajectory/geometry_util.h"

namespace match::GeometryLineRectClampUtil {

Vector3 ClampPosition(const Rect& area, Vector2 player, Vector2 input) {
  const Vector3 clamped = Clamp(area, player, input);
  const Vector2 crossing{clamped.x, clamped.y};
  // Clamp reports a miss as zeros.
  const bool found = crossing.x != 0 || crossing.y != 0;
  // A crossing this close would hold a player at the edge in place, whereas the clamped input lets
  // them slide along it.
  if (found && core::Distance(crossing, player) >= 0.02f) return {crossing.x, 0, crossing.y};
  const Vector2 inside = ClampFallback(area, input);
  return {inside.x, 0, inside.y};
}

Vector3 Clamp(const Rect& area, Vector2 player, Vector2 input) {
  Vector2 crossing;
  for (const auto& [from, to] : GeometryUtil::Edges(area)) {
    // With several crossings, the last in the order of Edges wins.
    if (const auto point = GeometryUtil::LineLineIntersection(from, to, player, input)) crossing = *point;
  }
  return {crossing.x, crossing.y, 0};
}

Vector2 ClampFallback(const Rect& area, Vector2 position) { return area.Clamped(position); }

}  // namespace match::GeometryLineRectClampUtil
