/*
 * Checks that a roll depends on just the seed and the number of rolls before it, so it can be
 * repeated without keeping a generator.
 */
#include "match/model/seeded_roll.h"

#include <gtest/gtest.h>

#include "match/model/components/character_critical_skill_component.h"

namespace match {
namespace {

TEST(SeededRoll, TakesTheNextDrawOfOneSequenceEachTime) {
  core::SeededRandom random(42);
  for (int32_t rolls = 0; rolls < 5; ++rolls)
    EXPECT_EQ(SeededRoll(42, rolls), static_cast<float>(random.NextDouble())) << rolls;
}

TEST(SeededRoll, ADamagedReplayKeepsNobodyWaiting) {
  EXPECT_EQ(SeededRoll(42, INT32_MAX), SeededRoll(42, kMaxRolls));
}

TEST(SeededRoll, DecidesACriticalHit) {
  const float first = SeededRoll(7, 0);
  // The roll must be strictly below the chance: a chance equal to the roll gives the neutral bonus
  // of 1.
  EXPECT_EQ((CharacterCriticalSkillComponent{1.5f, first + 0.01f, 7}).GetPowerBonus(0), 1.5f);
  EXPECT_EQ((CharacterCriticalSkillComponent{1.5f, first, 7}).GetPowerBonus(0), 1);
}

}  // namespace
}  // namespace match
