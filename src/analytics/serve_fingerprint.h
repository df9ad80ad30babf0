#pragma once

#include "engine/core/vector.h"

namespace json {
class Value;
}

namespace analytics {

// How the finger drew a serve. The match's last event lists all serves, to reveal programs that play in place
// of a person.
struct ServeStrokeInputAnalyticsDTO {
  static constexpr int32_t PolylineSampleCount = 5;
  static constexpr float PolylineQuantizationPx = 8;

  core::Vector2 RawStart, RawEnd;  // pixels
  float RawDurationSec = 0;
  int32_t PointCount = 0;
  float Straightness = 0;  // distance between the ends, divided by the swipe's length
  std::string PolylineHash;
  float SwipeSpeed = 0;    // from 0 to 1
  int32_t ServeCount = 0;  // tries before this one, for the same point

  // Returns the same text for swipes that are more alike than a finger could make them.
  static std::string HashPolyline(std::span<const core::Vector2> polyline);
  json::Value ToJson() const;
};

}  // namespace analytics
