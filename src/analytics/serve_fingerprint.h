#pragma once

#include "engine/core/vector.h"

namespace json {
class Value;
}

namespace analytics {

// How the finger drew a serve: the match's last event carries all of them, so that machines stand out.
struct ServeStrokeInputAnalyticsDTO {
  static constexpr int32_t PolylineSampleCount = 5;
  static constexpr float PolylineQuantizationPx = 8;

  core::Vector2 RawStart, RawEnd;  // pixels
  float RawDurationSec = 0;
  int32_t PointCount = 0;
  float Straightness = 0;  // the direct way by the real one
  std::string PolylineHash;
  float SwipeSpeed = 0;    // normalised
  int32_t ServeCount = 0;  // 0: a first serve

  // Equal for swipes that no finger could repeat.
  static std::string HashPolyline(std::span<const core::Vector2> polyline);
  json::Value ToJson() const;
};

}  // namespace analytics
