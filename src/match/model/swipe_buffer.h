#pragma once

#include "engine/core/vector.h"

namespace match {

struct SwipeInputInfo {
  float Time = 0;  // seconds since the swipe began
  core::Vector2 Position;
};

// The points of one swipe in screen coordinates, and measures of its path.
class SwipeBuffer {
 public:
  void AddPoint(core::Vector2 position, float deltaTime);
  void Clear() { _points.clear(); }
  int32_t PointCount() const { return static_cast<int32_t>(_points.size()); }

  // These throw if there is no point yet.
  core::Vector2 GetFirstPoint() const { return _points.at(0).Position; }
  core::Vector2 GetLastPoint() const { return _points.at(_points.size() - 1).Position; }
  core::Vector2 GetSwipeVector() const { return GetLastPoint() - GetFirstPoint(); }

  // Both return 10000 until there is a second point.
  float GetSwipeTime() const;
  float GetInstantSpeed() const;  // over the last 0.2 seconds

  float GetPathLength() const;
  float GetStraightness() const;  // 1 for a straight line, less for a curve
  // Points at equal distances along the path, its two ends among them.
  std::vector<core::Vector2> GetResampledPositions(int32_t count) const;

 private:
  std::vector<SwipeInputInfo> _points;
};

}  // namespace match
