#include "match/simulation/ball/ball_stroke_collision_cleanup_system.h"

#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

BallStrokeCollisionCleanupSystem::BallStrokeCollisionCleanupSystem(GameContext& gameContext)
    : _collisions(gameContext.GetGroup(GameMatcher::StrokeCollision)) {}

void BallStrokeCollisionCleanupSystem::Execute() {
  for (GameEntity& ball : _collisions) ball.RemoveStrokeCollision();
}

}  // namespace match
