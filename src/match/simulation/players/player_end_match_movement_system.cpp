/*
 * Stops the players when a game state entity is marked as ended. It takes away their movement and
 * leaves their position as it is, so they stay where they were last put. Until then it does
 * nothing.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Nobody runs once the match has ended.
class PlayerEndMatchMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerEndMatchMovementSystem(Contexts& contexts)
      : _runners(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Movement, GameMatcher::Clockable))),
        _endedGames(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::EndGame))) {}

  void Execute() override {
    if (_endedGames.IsEmpty()) return;
    // This is repeated on each call while the ended state lasts, so a run that another system adds
    // later is removed as well.
    for (GameEntity& runner : _runners) runner.RemoveMovement();
  }

 private:
  const ecs::Group<GameEntity> _runners;
  const ecs::Group<GameStateEntity> _endedGames;
};

}  // namespace

void RegisterPlayerEndMatchMovementSystem(SystemRegistry& registry) {
  AddSystem<PlayerEndMatchMovementSystem>(registry);
}

}  // namespace match
