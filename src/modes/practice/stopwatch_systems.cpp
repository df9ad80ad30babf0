/*
 * Measures how long a drill lasts by the tick count of the match clock. One system notes the
 * second at which a stopwatch starts, the other keeps writing the seconds since then until the
 * stopwatch is stopped. They share their state through the stopwatch component alone, and its
 * flags decide which of them acts on it.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stopwatch_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"

// How long a drill has lasted, in whole seconds of match time.
namespace modes {

namespace {

using match::GameEntity;
using match::TimeoutEntity;

// Cuts off fractions: tick 149 at 0.02 seconds a tick is 2.98, which gives 2.
int64_t MatchSeconds(const match::Contexts& contexts, const GameEntity& clock) {
  return core::TruncToInt32(contexts.time.FixedStep * static_cast<float>(clock.clock().Tick));
}

class StopwatchInitializerSystem : public ecs::IExecuteSystem {
 public:
  explicit StopwatchInitializerSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _stopwatches(contexts.timeout.GetGroup(match::TimeoutMatcher::Stopwatch)),
        _clocks(contexts.game.GetGroup(match::GameMatcher::Clock)) {}

  void Execute() override {
    for (TimeoutEntity& entity : _stopwatches) {
      match::StopwatchComponent& stopwatch = entity.stopwatch();
      // The start is noted once; doing it again would set the elapsed time back.
      if (stopwatch.Started) continue;
      // While there is no clock the loop does nothing, so the stopwatch stays unstarted and is
      // tried again on the next run.
      for (const GameEntity& clock : _clocks) {
        stopwatch.Started = true;
        stopwatch.StartedTimestamp = MatchSeconds(_contexts, clock);
      }
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _stopwatches;
  const ecs::Group<match::GameEntity> _clocks;
};

class StopwatchUpdaterSystem : public ecs::IExecuteSystem {
 public:
  explicit StopwatchUpdaterSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _stopwatches(contexts.timeout.GetGroup(match::TimeoutMatcher::Stopwatch)),
        _clocks(contexts.game.GetGroup(match::GameMatcher::Clock)) {}

  void Execute() override {
    for (TimeoutEntity& entity : _stopwatches) {
      match::StopwatchComponent& stopwatch = entity.stopwatch();
      // A stopped stopwatch keeps the last elapsed time it was given.
      if (!stopwatch.Started || stopwatch.Stopped) continue;
      // Both values are whole seconds already, so the result counts changes of the second: started
      // at 2.98 and read at 3.02, it gives 3 - 2 = 1.
      for (const GameEntity& clock : _clocks)
        stopwatch.ElapsedTime = MatchSeconds(_contexts, clock) - stopwatch.StartedTimestamp;
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _stopwatches;
  const ecs::Group<match::GameEntity> _clocks;
};

}  // namespace

// When the initializer runs first, a new stopwatch gets its elapsed time of 0 in the same pass.
void RegisterStopwatchSystems(match::SystemRegistry& registry) {
  match::AddSystems<StopwatchInitializerSystem, StopwatchUpdaterSystem>(registry);
}

}  // namespace modes
