#pragma once

namespace foundation {

// Integers that hold a value times 256, for geometry that must be the same on all machines.
struct FixedPoint {
  static constexpr int64_t MaxFixedPoint = (int64_t(1) << 62) - 1;

  // Rounds halves to even. If a value is too large, logs an error and returns 1, the smallest positive value.
  static int64_t ToFixed(float value);
  static constexpr float ToFloat(int64_t value) { return static_cast<float>(value) / 256; }
};

}  // namespace foundation
