#include "modes/practice/stopwatch_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stopwatch_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"

namespace modes {

using match::GameEntity;
using match::TimeoutEntity;

static int64_t MatchSeconds(const match::Contexts& contexts, const GameEntity& clock) {
  return core::TruncToInt32(contexts.time.FixedStep * static_cast<float>(clock.clock().Tick));
}

StopwatchInitializerSystem::StopwatchInitializerSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _stopwatches(contexts.timeout.GetGroup(match::TimeoutMatcher::Stopwatch)),
      _clocks(contexts.game.GetGroup(match::GameMatcher::Clock)) {}

void StopwatchInitializerSystem::Execute() {
  for (TimeoutEntity& entity : _stopwatches) {
    match::StopwatchComponent& stopwatch = entity.stopwatch();
    if (stopwatch.Started) continue;
    for (const GameEntity& clock : _clocks) {
      stopwatch.Started = true;
      stopwatch.StartedTimestamp = MatchSeconds(_contexts, clock);
    }
  }
}

StopwatchUpdaterSystem::StopwatchUpdaterSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _stopwatches(contexts.timeout.GetGroup(match::TimeoutMatcher::Stopwatch)),
      _clocks(contexts.game.GetGroup(match::GameMatcher::Clock)) {}

void StopwatchUpdaterSystem::Execute() {
  for (TimeoutEntity& entity : _stopwatches) {
    match::StopwatchComponent& stopwatch = entity.stopwatch();
    if (!stopwatch.Started || stopwatch.Stopped) continue;
    for (const GameEntity& clock : _clocks)
      stopwatch.ElapsedTime = MatchSeconds(_contexts, clock) - stopwatch.StartedTimestamp;
  }
}

}  // namespace modes
