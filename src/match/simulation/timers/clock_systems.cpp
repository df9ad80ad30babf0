#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/non_fixed_clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Counts the fixed steps of each simulated entity in its Clock, but only while the entity is marked
// Clockable: the server simulates each player alone, and a client repeats steps of single entities.
class ClockSystem : public ecs::IExecuteSystem {
 public:
  explicit ClockSystem(Contexts& contexts)
      : ClockSystem(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::Clockable)),
                    contexts.gameState.GetGroup(
                        GameStateMatcher::AllOf(GameStateMatcher::Clock, GameStateMatcher::Clockable))) {}
  ClockSystem(ecs::Group<GameEntity> game, ecs::Group<GameStateEntity> gameState)  // Clockable or not
      : _game(game), _gameState(gameState) {}
  void Execute() override {
    for (GameEntity& entity : _game) ++entity.clock().Tick;
    for (GameStateEntity& entity : _gameState) ++entity.clock().Tick;
  }

 private:
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
};

// Marks the entities that a step advances as Clockable, or removes the mark.
class ClockableSystem : public ecs::IExecuteSystem {
 public:
  ClockableSystem(ecs::Group<GameEntity> game, ecs::Group<GameStateEntity> gameState, bool clockable)
      : _game(game), _gameState(gameState), _clockable(clockable) {}
  void Execute() override {
    for (GameEntity& entity : _game) entity.isClockable(_clockable);
    for (GameStateEntity& entity : _gameState) entity.isClockable(_clockable);
  }

 private:
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
  const bool _clockable;
};

// Adds each frame's duration to every NonFixedClock, even while everything else stands still.
class NonFixedClockSystem : public ecs::IExecuteSystem {
 public:
  explicit NonFixedClockSystem(Contexts& contexts)
      : _contexts(contexts),
        _game(contexts.game.GetGroup(GameMatcher::NonFixedClock)),
        _gameState(contexts.gameState.GetGroup(GameStateMatcher::NonFixedClock)) {}

  void Execute() override {
    const float step = _contexts.time.FrameStep;
    for (GameEntity& entity : _game) entity.nonFixedClock().Time += step;
    for (GameStateEntity& entity : _gameState) entity.nonFixedClock().Time += step;
  }

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _game;
  const ecs::Group<GameStateEntity> _gameState;
};

}  // namespace

// Also registers "EnableClockableSystem" and "DisableClockableSystem", which a client runs before and after
// its step, and "MatchClockSystem", which counts the steps of a server's match.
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
