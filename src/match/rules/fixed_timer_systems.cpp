/*
 * Turns finished countdowns into an Expired mark that lives until the cleanup of the next step.
 * The registered order runs the cleanup first and the countdown second, so systems that run later
 * in the step, and those ahead of the next cleanup, can react to the mark. Both systems work on
 * groups built once in their constructors, a set for each of the three contexts.
 */
#include "match/rules/fixed_timer_systems.h"

#include "match/model/components/fixed_timer_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// An entity that is still Expired is not counted, so a new timer given to it starts only after the
// cleanup has taken the mark away.
template <class Matcher, class E>
ecs::Group<E> Running(ecs::ContextOf<E>& context) {
  return context.GetGroup(Matcher::FixedTimer.NoneOf(Matcher::Expired, Matcher::Paused));
}

// An expired entity that has DestroyWhenExpired and is Paused falls in neither cleanup group, so
// it keeps its mark until the pause ends.
template <class Matcher, class E>
ecs::Group<E> ExpiredToDestroy(ecs::ContextOf<E>& context) {
  return context.GetGroup(
      Matcher::AllOf(Matcher::Expired, Matcher::DestroyWhenExpired).NoneOf(Matcher::Paused));
}

template <class Matcher, class E>
ecs::Group<E> ExpiredToKeep(ecs::ContextOf<E>& context) {
  return context.GetGroup(Matcher::Expired.NoneOf(Matcher::DestroyWhenExpired));
}

}  // namespace

FixedTimerSystem::FixedTimerSystem(Contexts& contexts)
    : _contexts(contexts),
      _game(Running<GameMatcher>(contexts.game)),
      _gameState(Running<GameStateMatcher>(contexts.gameState)),
      _timeout(Running<TimeoutMatcher>(contexts.timeout)) {}

void FixedTimerSystem::Execute() {
  CountDown(_game);
  CountDown(_gameState);
  CountDown(_timeout);
}

template <class E>
void FixedTimerSystem::CountDown(const ecs::Group<E>& running) {
  for (E& entity : running) {
    // A reference, so the decrement is stored in the component. Ticks of 3 becomes 2, then 1, and
    // the third run expires it; 1, 0 or a negative count expires at once.
    int32_t& ticks = entity.fixedTimer().Ticks;
    if (ticks > 1) {
      _contexts.time.RequireStepIn(--ticks);
      continue;
    }
    entity.isExpired(true);
    entity.RemoveFixedTimer();
  }
}

FixedTimerCleanupSystem::FixedTimerCleanupSystem(GameContext& game, GameStateContext& gameState,
                                                 TimeoutContext& timeout)
    : _game{ExpiredToDestroy<GameMatcher>(game), ExpiredToKeep<GameMatcher>(game)},
      _gameState{ExpiredToDestroy<GameStateMatcher>(gameState), ExpiredToKeep<GameStateMatcher>(gameState)},
      _timeout{ExpiredToDestroy<TimeoutMatcher>(timeout), ExpiredToKeep<TimeoutMatcher>(timeout)} {}

void FixedTimerCleanupSystem::Execute() {
  _game.Clear();
  _gameState.Clear();
  _timeout.Clear();
}

template <class E>
void FixedTimerCleanupSystem::Expired<E>::Clear() const {
  for (E& entity : toDestroy) entity.Destroy();
  for (E& entity : toKeep) entity.isExpired(false);
}

void RegisterFixedTimerSystems(SystemRegistry& registry) {
  // With the countdown first, the cleanup would wipe each new mark before another system could see
  // it.
  static const FeatureOrder features[] = {
      {"FixedTimerSystems", "Fixed Timer Systems", {"FixedTimerCleanupSystem", "FixedTimerSystem"}},
  };
  RegisterFeatures(registry, features);
  AddSystem<FixedTimerCleanupSystem>(registry, [](MatchBuild& build) {
    Contexts& contexts = build.Contexts;
    return std::make_shared<FixedTimerCleanupSystem>(contexts.game, contexts.gameState, contexts.timeout);
  });
  AddSystem<FixedTimerSystem>(registry);
}

}  // namespace match
