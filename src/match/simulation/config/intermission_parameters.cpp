#include "match/simulation/config/intermission_parameters.h"

#include "engine/core/numbers.h"

namespace match {

IntermissionParameters IntermissionParameters::Standard(float fixedDeltaTime) {
  // Counts whole steps per second. In single precision, steps of 1/30 second give 29: recorded matches rely
  // on it.
  const float stepsASecond = static_cast<float>(core::TruncToInt32(1 / fixedDeltaTime));
  const auto ticks = [&](float seconds) { return core::RoundToInt32(stepsASecond * seconds); };
  return {1.2f, 1.6f, 0.8f, 3, ticks(1.2f), ticks(1.6f), ticks(0.8f), ticks(3)};
}

IntermissionParameters IntermissionParameters::Onboard(float fixedDeltaTime) {
  return {fixedDeltaTime, fixedDeltaTime, fixedDeltaTime, fixedDeltaTime, 1, 1, 1, 1};
}

}  // namespace match
