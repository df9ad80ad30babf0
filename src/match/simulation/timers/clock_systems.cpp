#include "match/simulation/timers/clock_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/non_fixed_clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

ClockSystem::ClockSystem(Contexts& contexts)
    : ClockSystem(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::Clockable)),
                  contexts.gameState.GetGroup(
                      GameStateMatcher::AllOf(GameStateMatcher::Clock, GameStateMatcher::Clockable))) {}

void ClockSystem::Execute() {
  for (GameEntity& entity : _game) ++entity.clock().Tick;
  for (GameStateEntity& entity : _gameState) ++entity.clock().Tick;
}

void ClockableSystem::Execute() {
  for (GameEntity& entity : _game) entity.isClockable(_clockable);
  for (GameStateEntity& entity : _gameState) entity.isClockable(_clockable);
}

NonFixedClockSystem::NonFixedClockSystem(Contexts& contexts)
    : _contexts(contexts),
      _game(contexts.game.GetGroup(GameMatcher::NonFixedClock)),
      _gameState(contexts.gameState.GetGroup(GameStateMatcher::NonFixedClock)) {}

void NonFixedClockSystem::Execute() {
  const float step = _contexts.time.FrameStep;
  for (GameEntity& entity : _game) entity.nonFixedClock().Time += step;
  for (GameStateEntity& entity : _gameState) entity.nonFixedClock().Time += step;
}

void RegisterClockSystems(SystemRegistry& registry) {
  AddSystem<ClockSystem>(registry);
  AddSystem<NonFixedClockSystem>(registry);

  registry.Add("EnableClockableSystem", [](MatchBuild& build) {
    return std::make_shared<ClockableSystem>(
        build.Contexts.game.GetGroup(GameMatcher::AnyOf(GameMatcher::Clock, GameMatcher::NonFixedClock)),
        build.Contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::Clock, GameStateMatcher::NonFixedClock)),
        true);
  });
  registry.Add("DisableClockableSystem", [](MatchBuild& build) {
    return std::make_shared<ClockableSystem>(build.Contexts.game.GetGroup(GameMatcher::Clock),
                                             build.Contexts.gameState.GetGroup(GameStateMatcher::Clock),
                                             false);
  });

  registry.Add("MatchClockSystem", [](MatchBuild& build) {
    return std::make_shared<ClockSystem>(
        build.Contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::GlobalClock)),
        build.Contexts.gameState.GetGroup(GameStateMatcher::Clock));
  });
}

}  // namespace match
