#pragma once

#include "match/model/components/clock_component.h"
#include "match/model/game_entity.h"
#include "match/model/remote_state_entity.h"

namespace match {

// Returns the waiting state that the server sent first, or null if none waits. The next one may have a lower
// tick: a player who joins again as a rally begins gets their last state, then the rally's first.
template <class States>
RemoteStateEntity* FindOldest(const States& states) {
  for (RemoteStateEntity& state : states)
    if (state.hasClock()) return &state;
  return nullptr;
}

// Lets an entity that was reset to an older state be simulated again, up to `localTick`. If that is more than
// a minute away, the local tick was wrong: the entity continues from the server's tick, as after a
// reconnection.
inline void ScheduleFastForward(GameEntity& entity, int32_t localTick) {
  constexpr int64_t mostTicks = 2'000;
  const int64_t ticks = int64_t{localTick} - entity.clock().Tick;
  entity.ReplaceFastForward(ticks < 0 || ticks > mostTicks ? 0 : static_cast<int32_t>(ticks));
}

}  // namespace match
