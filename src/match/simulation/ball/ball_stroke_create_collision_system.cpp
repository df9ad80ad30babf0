#include "match/simulation/ball/ball_stroke_create_collision_system.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

BallStrokeCreateCollisionSystem::BallStrokeCreateCollisionSystem(GameContext& gameContext)
    : _balls(gameContext.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::StrokeContact))),
      _strokers(gameContext.GetGroup(
          GameMatcher::AllOf(GameMatcher::Stroking, GameMatcher::Clock, GameMatcher::Clockable)
              .NoneOf(GameMatcher::Remote))) {}

void BallStrokeCreateCollisionSystem::Execute() {
  for (GameEntity& ball : _balls)
    for (const GameEntity& player : _strokers) {
      const StrokingComponent& stroking = player.stroking();
      if (player.clock().Tick != stroking.CollisionTick) continue;
      const int32_t playerId = player.player().Id, ballId = ball.ball().Id;
      ball.AddStrokeCollision(playerId, ballId, stroking.SwipeNormalizedSpeed);
      ball.ReplaceStrokeCollisionHolder(playerId, ballId);
    }
}

}  // namespace match
