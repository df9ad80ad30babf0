#include "analytics/serve_fingerprint.h"

#include "engine/core/json.h"
#include "engine/core/numbers.h"

namespace analytics {

std::string ServeStrokeInputAnalyticsDTO::HashPolyline(std::span<const core::Vector2> polyline) {
  if (polyline.empty()) return {};
  const auto quantize = [](float value) {
    return std::to_string(core::RoundToInt32(value * (1 / PolylineQuantizationPx)));
  };
  uint64_t hash = 0xcbf29ce484222325;  // FNV-1a
  const auto add = [&](const std::string& text) {
    for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 0x100000001b3;
  };
  for (size_t i = 0; i < polyline.size(); ++i)
    add((i ? "|" : "") + quantize(polyline[i].x) + "," + quantize(polyline[i].y));
  std::array<char, 17> digits{};
  std::snprintf(digits.data(), digits.size(), "%016llx", static_cast<unsigned long long>(hash));
  return digits.data();
}

json::Value ServeStrokeInputAnalyticsDTO::ToJson() const {
  const auto point = [](core::Vector2 value) { return json::Object({{"x", value.x}, {"y", value.y}}); };
  return json::Object({{"rawStart", point(RawStart)},
                       {"rawEnd", point(RawEnd)},
                       {"rawDurationSec", RawDurationSec},
                       {"pointCount", PointCount},
                       {"straightness", Straightness},
                       {"polylineHash", PolylineHash},
                       {"swipeSpeed", SwipeSpeed},
                       {"serveCount", ServeCount}});
}

}  // namespace analytics
