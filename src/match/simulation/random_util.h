#pragma once

#include "engine/core/enumeration.h"
#include "match/model/seeded_roll.h"

namespace match {

// Added to a seed, so that different kinds of draws don't get the same random numbers.
ENUM(RandomSeedType, int32_t, CharacterSkill = 148, SignatureMove = 256)

namespace RandomUtil {

// The sum of the seeds wraps around instead of overflowing.
constexpr int32_t GetSeed(int32_t matchSeed, int32_t strokeSeed, RandomSeedType type) {
  return static_cast<int32_t>(static_cast<uint32_t>(type) + static_cast<uint32_t>(matchSeed) +
                              static_cast<uint32_t>(strokeSeed));
}

// These return the seed's random number at index `randomCount`, or 0 if `randomCount` is negative.
inline float GetRandomFloat(int32_t seed, int32_t randomCount) { return SeededRoll(seed, randomCount); }
inline int32_t GetRandomInt(int32_t seed, int32_t randomCount) {
  core::SeededRandom random(seed);
  int32_t draw = 0;
  for (int32_t i = 0; i <= std::min(randomCount, kMaxRolls - 1); ++i) draw = random.Next();
  return draw;
}

}  // namespace RandomUtil
}  // namespace match
