#pragma once

#include "engine/core/error.h"

namespace core {

// A curve through keys, each with its slopes; flat before the first key and after the last.
class Curve {
 public:
  struct Key {
    float time = 0, value = 0;
    float inTangent = 0, outTangent = 0;  // infinite: the value jumps at the next key
    bool operator==(const Key&) const = default;
  };

  Curve() = default;
  explicit Curve(std::vector<Key> keys);  // sorts them by time

  // Straight lines between (time, value) points.
  static Curve Linear(std::initializer_list<std::pair<float, float>> points);
  static Curve Linear(std::span<const std::pair<float, float>> points);
  static Curve Constant(float value) { return Linear({{0, value}}); }
  static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);

  float Evaluate(float time) const;  // 0 when the curve is empty

  bool IsEmpty() const { return _keys.empty(); }
  const std::vector<Key>& Keys() const { return _keys; }
  float Duration() const { return _keys.empty() ? 0 : _keys.back().time; }  // the last key's time
  bool operator==(const Curve&) const = default;

 private:
  std::vector<Key> _keys;
};

}  // namespace core
