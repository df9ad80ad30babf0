#include "match/simulation/ball/ball_serving_cleanup_system.h"

#include "match/model/components/stroke_collision_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

BallServingCleanupSystem::BallServingCleanupSystem(GameContext& gameContext)
    : _gameContext(gameContext), _collisions(gameContext.GetGroup(GameMatcher::StrokeCollision)) {}

void BallServingCleanupSystem::Execute() {
  for (const GameEntity& collision : _collisions)
    for (GameEntity& ball : _gameContext.GetEntitiesWithBall(collision.strokeCollision().BallId))
      if (ball.hasServing()) ball.RemoveServing();
}

}  // namespace match
