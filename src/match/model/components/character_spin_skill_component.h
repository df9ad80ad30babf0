/*
 * Holds a character's chance of spin with the factors for topspin and backspin, and decides by a
 * seeded roll whether spin occurs.
 */
#pragma once

#include "match/model/seeded_roll.h"

namespace match {

struct CharacterSpinSkillComponent {
  float Chance = 0;
  float TopspinBounceHeightFactor = 0, TopspinBounceSpeedFactor = 0, TopspinCriticalMultiplier = 0;
  float BackspinBounceHeightFactor = 0, BackspinBounceSpeedFactor = 0, BackspinCriticalMultiplier = 0;
  int32_t Seed = 0;

  // A roll equal to Chance fails, so a Chance of 0 never succeeds with rolls from 0 up.
  bool RollSpin(int32_t randomCount) const { return SeededRoll(Seed, randomCount) < Chance; }

  // Return whether the character's topspin or backspin has any effect.
  bool HasTopspin() const {
    // 1 is neutral for each factor, so 1, 1 and 1.2 count as an effect, and so do the initial
    // zeros.
    return TopspinBounceHeightFactor != 1 || TopspinBounceSpeedFactor != 1 || TopspinCriticalMultiplier != 1;
  }
  bool HasBackspin() const {
    return BackspinBounceHeightFactor != 1 || BackspinBounceSpeedFactor != 1 ||
           BackspinCriticalMultiplier != 1;
  }
};

}  // namespace match
