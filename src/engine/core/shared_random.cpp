#include "engine/core/shared_random.h"

#include <random>

namespace core {

namespace {
std::mt19937& Generator() {
  static std::mt19937 generator(std::random_device{}());
  return generator;
}
}  // namespace

void SharedRandom::Seed(uint32_t seed) { Generator().seed(seed); }

float SharedRandom::Value() { return static_cast<float>(Generator()() >> 8) / 0xFFFFFF; }

float SharedRandom::Range(float min, float max) {
  const float draw = Value();
  return min * (1 - draw) + max * draw;
}

int32_t SharedRandom::Range(int32_t min, int32_t max) {
  if (max <= min) return min;
  const uint64_t count = static_cast<uint64_t>(int64_t{max} - min);
  return static_cast<int32_t>(min + static_cast<int64_t>(count * Generator()() >> 32));
}

}  // namespace core
