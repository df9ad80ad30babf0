/*
 * Finds the current interval's place in the list by asking each entry's IsInterval, not by
 * comparing pointers. Without a current interval no entry matches, so the result is -1.
 */
#include "match/model/components/pop_a_barrel_interval_component.h"

#include "match/model/pop_a_barrel_gameplay_interval.h"

namespace match {

int32_t PopABarrelIntervalComponent::GetIntervalIndex() const {
  const auto found = std::ranges::find_if(Intervals, [&](const auto& interval) {
    return CurrentInterval && interval->IsInterval(*CurrentInterval);
  });
  return found == Intervals.end() ? -1 : static_cast<int32_t>(found - Intervals.begin());
}

}  // namespace match
