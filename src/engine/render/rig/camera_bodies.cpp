/*
 * Places a virtual camera in the Body stage, either at an offset from a followed transform or on a
 * curve through points. The offset is turned by a heading that subclasses can replace. Both ways
 * keep their damped position between calls and write it to the state.
 */
#include "engine/render/rig/camera_bodies.h"

#include "engine/core/scene_object.h"

namespace render {

using core::Quaternion;
using core::Vector3;

Quaternion Transposer::Heading(const core::Transform& follow) const {
  const Vector3 forward = follow.Forward();
  return Quaternion::LookRotation({forward.x, 0, forward.z});
}

void Transposer::Make(VirtualCamera& camera, CameraStage stage, CameraState& state, float seconds) {
  if (stage != CameraStage::Body || !camera.follow) return;
  const Vector3 goal = camera.follow->Position() + Heading(*camera.follow) * followOffset;
  // Negative seconds mean a cut: the camera takes the goal at once.
  _position = seconds < 0 ? goal : _position + Damped(goal - _position, damping, seconds);
  state.position = _position;
}

Quaternion OrbitalTransposer::Heading(const core::Transform&) const {
  return Quaternion::AngleAxis(heading + bias, Vector3::Up);
}

Vector3 DollyPath::At(float position) const {
  if (points.empty()) return GetTransform().Position();
  const int count = int(points.size());
  position = isLooped ? core::Repeat(position, float(count)) : core::Clamp(position, 0, Last());
  // An open path ends at t = 1 of its last segment: with 4 points, position 3 gives i = 2 and t =
  // 1, which is point 3.
  const int i = std::min(int(position), std::max(0, int(Last()) - 1));
  const auto point = [&](int index) {
    // Loops wrap, with `count` added so that -1 becomes the last point; open paths repeat their
    // end points.
    return points[size_t(isLooped ? (index + count) % count : core::Clamp(index, 0, count - 1))];
  };
  const Vector3 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
  const float t = position - float(i);
  return GetTransform().ToWorld(
      b + ((c - a) + ((a * 2 - b * 5 + c * 4 - d) + (b * 3 - a - c * 3 + d) * t) * t) * (t / 2));
}

void TrackedDolly::OnCloned(const core::Copies& copies) { copies.Follow(path); }

void TrackedDolly::Make(VirtualCamera&, CameraStage stage, CameraState& state, float seconds) {
  if (stage != CameraStage::Body || !path) return;
  // Damping the position along the path, not the place in space, keeps the camera on the curve.
  _position += Damped(position - _position, damping, seconds);
  state.position = path->At(_position);
}

}  // namespace render
