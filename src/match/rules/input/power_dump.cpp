/*
 * Works out four alternative times to land from one swipe and ball score; the caller picks which
 * to use.
 */
#include "match/rules/input/power_dump.h"

#include "engine/core/numbers.h"
#include "match/simulation/config/gameplay_parameters.h"

namespace match {

PowerDump::PowerDump(const GameplayParameters& parameters, float ballScore, float timeToLand,
                     float minTimeToLand, float maxTimeToLand, float normalizedSpeed) {
  const float increase = parameters.TimeToLandIncreaseByScore(ballScore);
  const float penalty = parameters.RelativeNssPenaltyByScore(ballScore);
  // With time 0.8, minimum 0.6, maximum 1.5, increase 0.3, penalty 0.5 and speed 0.5, the four
  // results are 1.1, 0.9, 1.05 and 1.2.
  AbsoluteWhole = std::min(timeToLand + increase, maxTimeToLand);
  AbsoluteCap = std::max(timeToLand, minTimeToLand + increase);
  RelativeCap = std::max(timeToLand, minTimeToLand + penalty * (maxTimeToLand - minTimeToLand));
  AbsoluteLinear =
      core::Lerp(maxTimeToLand, std::min(maxTimeToLand, minTimeToLand + increase), normalizedSpeed);
}

}  // namespace match
