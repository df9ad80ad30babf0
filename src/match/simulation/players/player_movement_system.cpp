#include "match/simulation/players/player_movement_system.h"

#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

PlayerMovementSystem::PlayerMovementSystem(Contexts& contexts)
    : _runners(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Movement, GameMatcher::Clockable))) {}

void PlayerMovementSystem::Execute() {
  for (GameEntity& runner : _runners) {
    const MovementComponent& run = runner.movement();
    core::Vector3& position = runner.position().Position;
    const core::Vector3 direction = run.Direction();
    position = run.ParametricInitialPosition + direction * run.Speed * run.ParametricTime;
    const float duration = run.TimeToReachParametricTarget();
    if (duration < run.ParametricTime) {
      position -= direction * run.Speed * (run.ParametricTime - duration);
      runner.RemoveMovement();
    }
  }
}

}  // namespace match
