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

// The entity has taken over an older state: it will be simulated again up to `localTick`. If that is more than a minute
// away, the local tick was wrong, and the entity goes on from the server's, as that of somebody who has come back.
inline void ScheduleFastForward(GameEntity& entity, int32_t localTick) {
  constexpr int64_t mostTicks = 2'000;
  const int64_t ticks = int64_t{localTick} - entity.clock().Tick;
  entity.ReplaceFastForward(ticks < 0 || ticks > mostTicks ? 0 : static_cast<int32_t>(ticks));
}

}  // namespace match
