/*
 * Collects the points of a swipe with running times and measures the path through them. Each time
 * is the previous one plus the delta, so the points are in time order as long as no delta is
 * negative. Length, straightness and resampling walk the same chain of segments anew on each call.
 */
#include "match/model/swipe_buffer.h"

namespace match {

static constexpr float kNotYet = 10000;
static constexpr float kInstant = 0.2f;

void SwipeBuffer::AddPoint(core::Vector2 position, float deltaTime) {
  // The first point gets its own deltaTime, not 0; GetSwipeTime subtracts it again.
  _points.push_back({_points.empty() ? deltaTime : _points.back().Time + deltaTime, position});
}

float SwipeBuffer::GetSwipeTime() const {
  return _points.size() < 2 ? kNotYet : _points.back().Time - _points.front().Time;
}

float SwipeBuffer::GetInstantSpeed() const {
  if (_points.size() < 2) return kNotYet;
  const SwipeInputInfo& last = _points.back();
  const SwipeInputInfo* from = &_points.front();
  // Picks the latest point more than 0.2 seconds older than the last one. With times 0, 0.1, 0.25
  // and 0.4 that is 0.1, so the speed covers 0.3 seconds. A shorter swipe is measured from its
  // first point.
  for (const SwipeInputInfo& point : _points)
    if (point.Time < last.Time - kInstant) from = &point;
  return core::Distance(from->Position, last.Position) / (last.Time - from->Time);
}

float SwipeBuffer::GetPathLength() const {
  float length = 0;
  for (size_t i = 1; i < _points.size(); ++i)
    length += core::Distance(_points[i - 1].Position, _points[i].Position);
  return length;
}

float SwipeBuffer::GetStraightness() const {
  const float length = GetPathLength();
  return length > core::kSmallestFloat ? GetSwipeVector().Magnitude() / length : 0;
}

std::vector<core::Vector2> SwipeBuffer::GetResampledPositions(int32_t count) const {
  std::vector<core::Vector2> positions(static_cast<size_t>(std::max(count, 0)));
  if (positions.empty() || _points.empty()) return positions;
  std::ranges::fill(positions, GetFirstPoint());
  const float length = GetPathLength();
  // A length above zero also proves that there are at least two points, which the read of
  // _points[1] needs.
  if (count == 1 || length <= core::kSmallestFloat) return positions;

  size_t end = 1;  // the current segment leads to this point from the one before
  float covered = 0, segment = core::Distance(_points[0].Position, _points[1].Position);
  for (int32_t i = 1; i < count - 1; ++i) {
    // For segments of 3 and 5 and a count of 3, the only target is 4: the loop moves on to the
    // second segment with 3 covered, and the share is (4 − 3) / 5 = 0.2.
    const float target = length * static_cast<float>(i) / static_cast<float>(count - 1);
    while (covered + segment < target && end + 1 < _points.size()) {
      covered += segment;
      ++end;
      segment = core::Distance(_points[end - 1].Position, _points[end].Position);
    }
    const float share = segment > core::kSmallestFloat ? (target - covered) / segment : 0;
    positions[i] = core::Lerp(_points[end - 1].Position, _points[end].Position, share);
  }
  positions.back() = GetLastPoint();
  return positions;
}

}  // namespace match
