#pragma once

#include "match/model/components/clock_component.h"
#include "match/model/game_entity.h"
#include "match/model/remote_state_entity.h"

namespace match {

// States are applied in the order of their ticks, whatever the order of their arrival. Null when none waits.
template <class States>
RemoteStateEntity* FindOldest(const States& states) {
  RemoteStateEntity* oldest = nullptr;
  for (RemoteStateEntity& state : states)
    if (state.hasClock() && (!oldest || state.clock().Tick < oldest->clock().Tick)) oldest = &state;
  return oldest;
}

// The entity has taken over an older state: it will be simulated again up to `localTick`.
inline void ScheduleFastForward(GameEntity& entity, int32_t localTick) {
  entity.ReplaceFastForward(std::max(0, localTick - entity.clock().Tick));
}

}  // namespace match
