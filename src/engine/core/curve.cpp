#include "engine/core/curve.h"

namespace core {

Curve::Curve(std::vector<Key> keys) : _keys(std::move(keys)) {
  std::ranges::stable_sort(_keys, {}, &Key::time);
}

Curve Curve::Linear(std::initializer_list<std::pair<float, float>> points) {
  return Linear(std::span(points.begin(), points.size()));
}

Curve Curve::Linear(std::span<const std::pair<float, float>> points) {
  std::vector<Key> keys;
  for (const auto& [time, value] : points) keys.push_back({time, value, 0, 0});
  Curve curve(std::move(keys));
  for (size_t i = 1; i < curve._keys.size(); ++i) {
    Key& from = curve._keys[i - 1];
    Key& to = curve._keys[i];
    from.outTangent = to.inTangent = (to.value - from.value) / (to.time - from.time);
  }
  return curve;
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
  return Curve({{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}});
}

float Curve::Evaluate(float time) const {
  if (_keys.empty()) return 0;
  if (!(time > _keys.front().time)) return _keys.front().value;
  if (time >= _keys.back().time) return _keys.back().value;
  const auto next = std::ranges::upper_bound(_keys, time, {}, &Key::time);
  const Key& from = next[-1];
  const Key& to = *next;
  if (std::isinf(from.outTangent) || std::isinf(to.inTangent)) return from.value;

  const float span = to.time - from.time;
  const float t = (time - from.time) / span, t2 = t * t, t3 = t2 * t;
  return (2 * t3 - 3 * t2 + 1) * from.value + (t3 - 2 * t2 + t) * (from.outTangent * span) +
         (t3 - t2) * (to.inTangent * span) + (3 * t2 - 2 * t3) * to.value;
}

}  // namespace core
