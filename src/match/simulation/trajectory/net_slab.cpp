/*
 * Finds where a moving ball first touches the net by shrinking the ball to its centre and growing
 * the net's flat sheet by the ball's radius plus half the net's thickness. SphereCast tests the
 * faces with Covers and the border with MeetSegment, takes the earliest contact, and gets the
 * normal from ClosestPoint. Directions must have unit length, or the distances come out wrong.
 */
#include "match/simulation/trajectory/net_slab.h"

namespace match {
namespace {

using core::Vector3;

Vector3 ClosestPointOnSegment(Vector3 a, Vector3 b, Vector3 point) {
  const Vector3 way = b - a;
  return a + way * core::Clamp01(Dot(point - a, way) / way.SqrMagnitude());
}

// Returns how far a point moves along a direction until it comes within `radius` of a segment.
std::optional<float> MeetSegment(Vector3 a, Vector3 b, float radius, Vector3 origin, Vector3 direction) {
  const Vector3 axis = (b - a).Normalized(), from = origin - a;
  const Vector3 across = direction - axis * Dot(direction, axis), offset = from - axis * Dot(from, axis);
  // The squared distance from the axis is a quadratic function of the distance travelled.
  const float qa = across.SqrMagnitude(), qb = Dot(across, offset);
  const float discriminant = qb * qb - qa * (offset.SqrMagnitude() - radius * radius);
  if (qa > 0 && discriminant >= 0) {
    const float way = (-qb - std::sqrt(discriminant)) / qa;
    const float along = Dot(from + direction * way, axis);
    // A hit on the endless cylinder beyond either end doesn't count; the spheres around the ends
    // decide then.
    if (along >= 0 && along <= core::Distance(a, b)) return way;
  }
  std::optional<float> first;
  for (const Vector3 end : {a, b}) {
    const Vector3 to = origin - end;
    const float approach = Dot(to, direction),
                left = approach * approach - to.SqrMagnitude() + radius * radius;
    if (left < 0) continue;
    const float way = -approach - std::sqrt(left);
    if (!first || way < *first) first = way;
  }
  // May be negative for a segment behind the start; SphereCast drops such results.
  return first;
}

}  // namespace

// The sheet stops half a thickness below the given heights, because the rounded top adds that
// back: height 1 and thickness 0.1 give a sheet 0.95 high.
NetSlab::NetSlab(float centerHeight, float endHeight, float endX, float thickness)
    : _centerHeight(centerHeight - thickness / 2),
      _endHeight(endHeight - thickness / 2),
      _endX(endX),
      _halfThickness(thickness / 2),
      _edge{{{-endX, 0, 0},
             {-endX, _endHeight, 0},
             {0, _centerHeight, 0},
             {endX, _endHeight, 0},
             {endX, 0, 0}}} {}

bool NetSlab::Covers(Vector3 p) const {
  const float side = std::abs(p.x) / _endX;
  // Without a lower limit for y, the sheet goes on below the ground, so _edge needs no bottom
  // side.
  return side <= 1 && p.y <= core::LerpUnclamped(_centerHeight, _endHeight, side);
}

Vector3 NetSlab::ClosestPoint(Vector3 p) const {
  if (Covers(p)) return {p.x, p.y, 0};
  Vector3 closest = _edge[0];
  for (size_t i = 1; i < _edge.size(); ++i) {
    const Vector3 candidate = ClosestPointOnSegment(_edge[i - 1], _edge[i], p);
    if ((candidate - p).SqrMagnitude() < (closest - p).SqrMagnitude()) closest = candidate;
  }
  return closest;
}

std::optional<NetHit> NetSlab::SphereCast(Vector3 origin, float radius, Vector3 direction,
                                          float maxDistance) const {
  const float reach = radius + _halfThickness;
  if (core::Distance(origin, ClosestPoint(origin)) <= reach) return std::nullopt;

  float way = std::numeric_limits<float>::infinity();
  // A face can only be met by a ball that moves towards the plane from beyond reach. From z = 2,
  // with reach 0.1 and direction z = −1, toFace is 1.9.
  if (origin.z * direction.z < 0 && std::abs(origin.z) > reach) {
    const float toFace = (std::abs(origin.z) - reach) / std::abs(direction.z);
    if (Covers(origin + direction * toFace)) way = toFace;
  }
  for (size_t i = 1; i < _edge.size(); ++i) {
    const auto toEdge = MeetSegment(_edge[i - 1], _edge[i], reach, origin, direction);
    if (toEdge && *toEdge >= 0 && *toEdge < way) way = *toEdge;
  }
  if (!(way <= maxDistance)) return std::nullopt;
  const Vector3 center = origin + direction * way, sheet = ClosestPoint(center);
  const Vector3 normal = (center - sheet).Normalized();
  return NetHit{sheet + normal * _halfThickness, normal, way};
}

}  // namespace match
