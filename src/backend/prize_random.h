#pragma once

#include <random>

#include "engine/core/random.h"

namespace backend {

class Players;

// Draws what players are given. Nobody can foretell it, or draw again by having the request refused.
class PrizeRandom {
 public:
  explicit PrizeRandom(Players& players) : _players(players) {}

  int32_t Next();       // in [0, 2147483647)
  double NextDouble();  // in [0, 1)

  void Seed(int32_t seed) { _seeded.emplace(seed); }  // for tests: makes the next draws repeatable

 private:
  Players& _players;
  std::random_device _device;
  std::optional<core::SeededRandom> _seeded;
};

}  // namespace backend
