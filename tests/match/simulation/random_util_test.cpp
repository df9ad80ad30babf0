#include "match/simulation/random_util.h"

#include <gtest/gtest.h>

using namespace match;

TEST(RandomUtil, DrawsFollowOneSequence) {
  core::SeededRandom random(RandomUtil::GetSeed(INT32_MAX, 5, RandomSeedType::CharacterSkill));
  for (int count = 0; count < 3; ++count) {
    EXPECT_EQ(RandomUtil::GetRandomInt(INT32_MIN + 152, count), random.Next());
  }
  EXPECT_EQ(RandomUtil::GetRandomInt(7, -1), 0);
  EXPECT_EQ(RandomUtil::GetRandomInt(7, INT32_MAX), RandomUtil::GetRandomInt(7, kMaxRolls));
}
