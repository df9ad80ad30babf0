/*
 * Computes a limited shift of the camera towards a ball that has left the picture. In the Finalize
 * stage, Correct compares the ball with three planes of the view, takes the gap along the ground
 * as the goal and moves the kept correction towards it. Relaxing fades the same correction out on
 * a time that the caller supplies. The kept correction carries over from frame to frame, so
 * switching between the modes doesn't make the camera jump.
 */
#include "presentation/camera/winner_ball_follow.h"

#include "engine/core/time.h"
#include "engine/core/transform.h"

namespace presentation {

using core::Vector3;
using render::CameraStage;
using render::CameraState;

namespace {

// The sides' outlines span these distances from the camera. They limit where ClosestPoint can find
// an edge, but not IsOutside, which tests whole planes.
constexpr float kNearDistance = 3, kFarDistance = 200;

ViewFrustum FrustumOf(const CameraState& state, Vector3 lift = {}) {
  return {state.FinalPosition() + lift, state.FinalOrientation(), state.lens.fieldOfView, state.lens.aspect};
}

// Projects the target onto the line and keeps the result if it lies between the ends. With a at x
// = 0 and b at x = 10, a target at x = 4 gives 4, while one at x = 12 gives the nearer end, 10.
Vector3 ClosestPointToLineSegment(Vector3 target, Vector3 a, Vector3 b) {
  const Vector3 direction = (b - a).Normalized();
  const Vector3 point = a + direction * Dot(target - a, direction);
  if (Dot(a - point, b - point) < 0) return point;
  return (target - a).SqrMagnitude() <= (target - b).SqrMagnitude() ? a : b;
}

}  // namespace

ViewFrustum::ViewFrustum(Vector3 position, core::Quaternion orientation, float fieldOfView, float aspect) {
  // Half of the picture's height and width at distance 1: a field of view of 60 degrees gives a
  // height of about 0.58.
  const float high = std::tan(fieldOfView * core::kDegreesToRadians / 2), wide = high * aspect;
  const Vector3 forward = orientation * Vector3::Forward;
  const Vector3 right = Cross(Vector3::Up, forward), up = Cross(forward, right);
  const auto corner = [&](float distance, float x, float y) {
    return position + (forward + right * (x * wide) + up * (y * high)) * distance;
  };
  const auto side = [&](float x1, float y1, float x2, float y2) {
    Side made{{},
              {corner(kNearDistance, x1, y1), corner(kFarDistance, x1, y1), corner(kFarDistance, x2, y2),
               corner(kNearDistance, x2, y2)}};
    made.normal = Cross(made.corners[1] - made.corners[0], made.corners[3] - made.corners[0]).Normalized();
    // The order of the corners differs between the sides, so the normal is turned away from the
    // view's axis. A positive distance then means outside on all three.
    if (Dot(made.normal, corner(kNearDistance, 0, 0) - made.corners[0]) > 0) made.normal = -made.normal;
    return made;
  };
  _sides = {side(1, 1, 1, -1), side(-1, 1, -1, -1), side(-1, -1, 1, -1)};
}

bool ViewFrustum::IsOutside(Vector3 point) const {
  return std::ranges::any_of(_sides, [&](const Side& side) { return side.DistanceTo(point) > 0; });
}

Vector3 ViewFrustum::ClosestPoint(Vector3 target, Vector3 planar) const {
  std::optional<Vector3> best;
  for (const Side& side : _sides) {
    if (side.DistanceTo(target) <= 0) continue;
    // The points where the side's outline crosses the height of `planar`.
    std::vector<Vector3> crossings;
    for (size_t i = 0; i < 4; ++i) {
      const Vector3 a = side.corners[i], b = side.corners[(i + 1) % 4];
      // An edge with both ends on one side of the height has no crossing. Skipping it also keeps
      // the divisor below from being zero.
      if ((a.y <= planar.y) == (b.y <= planar.y)) continue;
      crossings.push_back(LerpUnclamped(a, b, (planar.y - a.y) / (b.y - a.y)));
    }
    if (crossings.size() != 2) continue;
    const Vector3 point = ClosestPointToLineSegment(planar, crossings[0], crossings[1]);
    if (!best || (point - planar).SqrMagnitude() < (*best - planar).SqrMagnitude()) best = point;
  }
  return best.value_or(planar);
}

void GameplayCameraWinnerBallFollow::StartTracking(core::Transform& target) {
  if (!_target) _lastSeen = core::Time::Now();  // or the camera would hurry to a ball that is out already
  _relaxing = false;
  _target = &target;
}

// Freezes the present correction as the start of the fade, which the normalized time then takes
// from 0 to 1.
void GameplayCameraWinnerBallFollow::StartRelaxing() {
  _relaxing = true;
  _normalizedRelaxingTime = 0;
  _relaxedFrom = _lastFrameCorrection;
  _target = nullptr;
}

void GameplayCameraWinnerBallFollow::Correct(render::VirtualCamera&, CameraStage stage, CameraState& state,
                                             float seconds) {
  constexpr float swiftness = 8;  // how fast the way that is left shrinks, per second
  if (stage != CameraStage::Finalize) return;
  if (seconds < 0) _lastFrameCorrection = _relaxedFrom = {};  // the view has cut
  if (_relaxing) {
    _lastFrameCorrection = _relaxedFrom * (1 - RelaxingDumpCurve.Evaluate(_normalizedRelaxingTime));
  } else if (_target && seconds > 0) {
    const Vector3 goal = ClampMagnitude(CorrectionTowards(_target->Position(), state), FarthestWay);
    // The exponential makes the step fit the frame's length. At 60 frames a second it is about 12%
    // of what is left, so 2 m would give 0.25 m, which HighestSpeed then cuts to 0.067 m.
    const Vector3 left = (goal - _lastFrameCorrection) * (1 - std::exp(-swiftness * seconds));
    _lastFrameCorrection += ClampMagnitude(left, HighestSpeed * seconds);
  }
  state.positionCorrection += _lastFrameCorrection;
}

// Returns the shift of the camera that would bring the ball into the picture.
Vector3 GameplayCameraWinnerBallFollow::CorrectionTowards(Vector3 ball, const CameraState& state) {
  const ViewFrustum view = FrustumOf(state);
  if (!view.IsOutside(ball)) {
    _lastSeen = core::Time::Now();
    return {};
  }
  const Vector3 ground{ball.x, 0, ball.z};
  const float share = TrackingDumpCurve.Evaluate(float(core::Time::Now() - _lastSeen));
  // By the default curve, a gap of 4 m along the ground raises the camera by 1 m once share is 1.
  const float height = HeightCurve.Evaluate(((ground - view.ClosestPoint(ball, ground)) * share).Magnitude());
  const Vector3 lift{0, height * share, 0};
  // The gap is measured again from the raised camera, because the lift changes where the view's
  // edge meets the ground.
  return (lift + ground - FrustumOf(state, lift).ClosestPoint(ball, ground)) * share;
}

}  // namespace presentation
