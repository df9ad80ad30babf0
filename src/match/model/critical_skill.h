#pragma once

#include "match/model/seeded_roll.h"

namespace match {

// Gives some strokes more power, at random.
struct CriticalSkill {
  float PowerMultiplier = 0;
  float CriticalChance = 0;
  int32_t Seed = 0;

  // The factor on a stroke's power: 1 when the roll fails.
  float GetPowerBonus(int32_t randomCount) const {
    return SeededRoll(Seed, randomCount) < CriticalChance ? PowerMultiplier : 1;
  }
};

}  // namespace match
