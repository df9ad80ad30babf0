#include "engine/animation/clip.h"

#include "engine/core/error.h"

namespace animation {

void Clip::Record(std::vector<std::string> joints,
                  const std::function<void(float, std::span<JointPose>)>& pose, float rate) {
  _joints = std::move(joints);
  _intervals = std::max(1, int(std::ceil(length * rate)));
  _frames.assign(_joints.size() * size_t(_intervals + 1), {});
  for (int i = 0; i <= _intervals; ++i)
    pose(length * float(i) / float(_intervals),
         std::span(_frames).subspan(size_t(i) * _joints.size(), _joints.size()));

  _moves.assign(_joints.size(), {});
  constexpr JointPose Untouched;
  for (size_t i = 0; i < _frames.size(); ++i) {
    Channels& moves = _moves[i % _joints.size()];
    moves.position |= !(_frames[i].position == Untouched.position);
    moves.rotation |= !(_frames[i].rotation == Untouched.rotation);
    moves.scale |= !(_frames[i].scale == Untouched.scale);
  }
}

float Clip::Wrapped(float time) const {
  return isLooping && length > 0 ? core::Repeat(time, length) : core::Clamp(time, 0, length);
}

void Clip::Sample(float time, std::span<JointPose> into) const {
  if (into.size() < _joints.size()) throw core::InvalidOperation("no room for the pose of " + name);
  if (_joints.empty()) return;
  const float at = length > 0 ? Wrapped(time) / length * float(_intervals) : 0;
  const int before = std::min(int(at), _intervals - 1);
  const JointPose* a = &_frames[size_t(before) * _joints.size()];
  for (size_t i = 0; i < _joints.size(); ++i)
    into[i] = Blend(a[i], a[i + _joints.size()], at - float(before));
}

void Clip::CollectEvents(double from, double to, std::vector<const ClipEvent*>& into) const {
  if (events.empty() || to <= from) return;
  const bool repeats = isLooping && length > 0;
  if (repeats) from = std::max(from, to - length);  // after a long stall, the events of one round are enough
  for (double round = repeats ? std::floor(from / length) : 0; round * length <= to; ++round) {
    for (const ClipEvent& event : events)
      if (const double at = round * length + event.time; at > from && at <= to) into.push_back(&event);
    if (!repeats) return;
  }
}

}  // namespace animation
