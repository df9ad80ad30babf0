#pragma once

// Numbers with 8 fraction bits, for geometry that must be exact.
namespace foundation {

// The nearest one, halves to even. A value of 2^54 or more is logged as an error and gives 1, the smallest
// step.
int64_t ToFixed(float value);
constexpr float ToFloat(int64_t fixed) { return static_cast<float>(fixed) / 256; }

}  // namespace foundation
