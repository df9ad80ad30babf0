/*
 * A subtractive generator: a draw is the difference of two entries in a circular table of 55, and
 * replaces the first of them. The constructor fills the table from the seed and mixes it in four
 * passes.
 */
#include "engine/core/random.h"

namespace core {
namespace {

constexpr int32_t kMax = INT32_MAX;

// Wraps around: for most seeds the differences leave the range of a signed integer.
int32_t Subtract(int32_t a, int32_t b) {
  return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}
int32_t WrapNegative(int32_t value) { return value < 0 ? value + kMax : value; }

}  // namespace

SeededRandom::SeededRandom(int32_t seed) {
  int32_t last = 161803398 - (seed == INT32_MIN ? kMax : std::abs(seed));
  _table[55] = last;
  int32_t value = 1;
  for (size_t i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so the places 1 to 54 are filled once each: 21, 42, 8 and so on.
    const size_t place = 21 * i % 55;
    _table[place] = value;
    value = WrapNegative(Subtract(last, value));
    last = _table[place];
  }
  for (int pass = 0; pass < 4; ++pass) {
    for (size_t i = 1; i < 56; ++i) {
      _table[i] = WrapNegative(Subtract(_table[i], _table[1 + (i + 30) % 55]));
    }
  }
}

int32_t SeededRandom::Next() {
  if (++_first == 56) _first = 1;
  if (++_second == 56) _second = 1;
  int32_t value = Subtract(_table[_first], _table[_second]);
  // Keeps draws below kMax, and so NextDouble below 1.
  if (value == kMax) --value;
  return _table[_first] = WrapNegative(value);
}

double SeededRandom::NextDouble() { return Next() * (1.0 / kMax); }

}  // namespace core
