#pragma once

namespace foundation {

// Integers that hold a value times 256, for geometry that must come out alike everywhere.
struct FixedPoint {
  static constexpr int64_t MaxFixedPoint = (int64_t(1) << 62) - 1;

  // Halves go to the even neighbour. What is too large is logged, and counts as the least value above 0.
  static int64_t ToFixed(float value);
  static constexpr float ToFloat(int64_t value) { return static_cast<float>(value) / 256; }
};

}  // namespace foundation
