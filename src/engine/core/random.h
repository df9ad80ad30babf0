#pragma once

namespace core {

// Draws the same numbers for the same seed on every machine, for whatever client and server must agree on.
// Seeds s and −s give the same numbers. For everything else there is SharedRandom.
class SeededRandom {
 public:
  explicit SeededRandom(int32_t seed);

  int32_t Next();       // in [0, 2147483647)
  double NextDouble();  // in [0, 1)

 private:
  std::array<int32_t, 56> _table{};  // entry 0 stays unused
  uint32_t _first = 0, _second = 21;
};

}  // namespace core
