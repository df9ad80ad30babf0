/*
 * Finds where flights that just clear the net would land, and compares that line with the area a
 * stroke may hit. The constructor derives the vertical launch speed from the stroke, solves for
 * the horizontal speeds that pass over each net sample, and joins the landing points into an
 * outline. ValidArea and NetArea then cut that outline against the court and the error circle.
 */
#include "match/simulation/net_projection/net_projection.h"

#include "match/simulation/config/rudara_court_properties.h"
#include "match/simulation/trajectory/world_constants.h"

namespace match {

using core::Vector2;
using core::Vector3;

namespace {

Vector2 Ground(Vector3 v) { return {v.x, v.z}; }

// Returns points just above the net's top edge, from 3 metres outside one post to 3 metres outside the other.
std::vector<Vector3> GetNetSamplePositions(const RudaraCourtProperties& court, int32_t samples,
                                           bool reverse) {
  constexpr float kBeside = 3, kAbove = 0.034f;
  const float deuce = court.GetNetDeucePoint().x + kBeside, ad = court.GetNetAdPoint().x - kBeside;
  std::vector<Vector3> points;
  for (int32_t i = 0; i < samples; ++i) {
    // The max keeps a single sample from dividing 0 by 0; it then lies at the deuce end.
    const float x =
        core::Lerp(deuce, ad, static_cast<float>(i) / static_cast<float>(std::max(samples - 1, 1)));
    points.push_back({x, court.GetExpandedNetHeight(x) + kAbove, 0});
  }
  if (reverse) std::ranges::reverse(points);
  return points;
}

// Where flights of a given duration land if they pass through a given point above the net. There are none,
// one or two, the slower one first.
struct Landings {
  std::array<Vector2, 2> points;
  int32_t count = 0;
};
Landings GetLandings(float k, float time, float terminalSpeed, float verticalSpeed, Vector3 from,
                     Vector3 net) {
  const Vector2 way = Ground(net - from), direction = way.Normalized();
  const float distance = way.Magnitude(), rise = net.y - from.y;
  const float c = rise * k + verticalSpeed;
  // After time t a flight has gone speed * t / (k * t + 1) along the ground. Putting the net's
  // distance and rise into the height formula leaves a quadratic in speed. With rise 1, c 5,
  // distance 10 and k * (terminalSpeed + verticalSpeed) = 4, it is 2500 - 1600 = 900, so the
  // speeds are 10 and 40.
  const float discriminant =
      c * c * distance * distance - 4 * rise * k * distance * distance * (terminalSpeed + verticalSpeed);
  Landings landings;
  if (discriminant < 0) return landings;
  const float root = std::sqrt(discriminant);
  // A rise of 0 makes these divisions infinite or NaN, and a negative speed would fly away from
  // the net; the test below drops both.
  for (const float speed : {(c * distance - root) / (2 * rise), (c * distance + root) / (2 * rise)})
    if (speed > 0 && std::isfinite(speed))
      landings.points[static_cast<size_t>(landings.count++)] =
          Ground(from) + direction * (speed * time / (k * time + 1));
  return landings;
}

}  // namespace

NetProjection::NetProjection(Vector3 strokePoint, Vector3 target, const core::Rect& inbounds,
                             float timeToLand, const WorldConstants& constants,
                             const RudaraCourtProperties& court, int32_t samples)
    : _inbounds{inbounds.x - target.x, inbounds.y - target.z, inbounds.width, inbounds.height} {
  const float k = constants.K(), terminalSpeed = constants.TerminalVelocity.Magnitude();
  // Chosen so that the height is 0 at timeToLand, which must not be 0. With terminal speed 30, k
  // 0.16, a time of 1 and a height of 1, it is 4.8 - 1.16 = 3.64.
  const float verticalSpeed =
      terminalSpeed * (k * timeToLand) - (k * timeToLand + 1) * strokePoint.y / timeToLand;
  GroundArea::Contour second;
  // Reversing by direction of play makes the samples run the same way as seen by the striker from
  // either end.
  for (const Vector3 point : GetNetSamplePositions(court, samples, target.z < strokePoint.z)) {
    const Landings landings = GetLandings(k, timeToLand, terminalSpeed, verticalSpeed, strokePoint, point);
    if (landings.count > 0) _outline.push_back(landings.points[0] - Ground(target));
    if (landings.count > 1) second.push_back(landings.points[1] - Ground(target));
  }

  // If no sample yields a landing, the outline becomes the whole court, so NetArea reports the
  // entire valid area as blocked. With single landings only, the posts close the line on the net's
  // side.
  if (_outline.empty())
    _outline = {_inbounds.Min(),
                {_inbounds.XMin(), _inbounds.YMax()},
                _inbounds.Max(),
                {_inbounds.XMax(), _inbounds.YMin()}};
  else if (second.empty())
    for (const Vector3 post : {court.GetNetAdPoint(), court.GetNetDeucePoint()})
      _outline.push_back(Ground(post - target));
  // Going back along the second landings in reverse order closes the loop. It then encloses the
  // landings between the slow and the fast limit, which clear the net.
  _outline.insert(_outline.end(), second.rbegin(), second.rend());
  _outlineIsPlayable = !second.empty();
}

GroundArea NetProjection::ValidArea(float errorRadius) const {
  return GroundArea::Inside(ValidOutlines(errorRadius));
}

GroundArea NetProjection::NetArea(float errorRadius) const {
  const auto [circle, court] = ValidOutlines(errorRadius);
  // A playable outline is cut out of the valid area; otherwise the outline itself is the blocked
  // part and is intersected with it.
  if (_outlineIsPlayable) return GroundArea::InsideExcept(std::array{circle, court}, _outline);
  return GroundArea::Inside(std::array{circle, court, _outline});
}

std::array<GroundArea::Contour, 2> NetProjection::ValidOutlines(float errorRadius) const {
  constexpr int32_t kCorners = 20;
  std::array<GroundArea::Contour, 2> outlines;
  for (int32_t i = 0; i < kCorners; ++i) {
    // Corners lie 18 degrees apart around the origin, which is the target. The polygon is
    // inscribed, so its area is about 3.09 instead of 3.14 times the squared radius.
    const float angle = 2 * core::kPi / kCorners * static_cast<float>(i);
    outlines[0].push_back(Vector2{core::Cos(angle), core::Sin(angle)} * errorRadius);
  }
  outlines[1] = {_inbounds.Min(),
                 {_inbounds.XMin(), _inbounds.YMax()},
                 _inbounds.Max(),
                 {_inbounds.XMax(), _inbounds.YMin()}};
  return outlines;
}

}  // namespace match
