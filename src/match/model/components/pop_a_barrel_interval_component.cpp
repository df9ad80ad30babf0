#include "match/model/components/pop_a_barrel_interval_component.h"

namespace match {

int32_t PopABarrelIntervalComponent::GetIntervalIndex() const {
  const auto found = std::ranges::find(Intervals, CurrentInterval);
  return found == Intervals.end() ? -1 : static_cast<int32_t>(found - Intervals.begin());
}

}  // namespace match
