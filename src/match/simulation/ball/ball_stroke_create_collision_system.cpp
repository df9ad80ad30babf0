/*
 * Turns a planned stroke into a collision once the striker's clock reaches the planned tick. Balls
 * with a planned contact are paired with players in mid-stroke, and a match puts a StrokeCollision
 * on the ball. BallStrokeSystem then uses the ids in it to find both sides and start the new
 * flight.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Lets racket and ball meet at the stroke's planned tick. Clients leave the opponent's strokes to the server.
class BallStrokeCreateCollisionSystem : public ecs::IExecuteSystem {
 public:
  // A ball without StrokeContact is left out. BallStrokeSystem removes that component, which keeps
  // one contact from being struck twice.
  explicit BallStrokeCreateCollisionSystem(GameContext& gameContext)
      : _balls(gameContext.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::StrokeContact))),
        _strokers(gameContext.GetGroup(
            GameMatcher::AllOf(GameMatcher::Stroking, GameMatcher::Clock, GameMatcher::Clockable)
                .NoneOf(GameMatcher::Remote))) {}

  void Execute() override {
    for (GameEntity& ball : _balls)
      for (const GameEntity& player : _strokers) {
        const StrokingComponent& stroking = player.stroking();
        // Only the exact tick counts: with CollisionTick 120, ticks 119 and 121 do nothing.
        if (player.clock().Tick != stroking.CollisionTick) continue;
        const int32_t playerId = player.player().Id, ballId = ball.ball().Id;
        ball.AddStrokeCollision(playerId, ballId, stroking.SwipeNormalizedSpeed);
        // Replaced, not added: BallStrokeCollisionCleanupSystem leaves the holder in place, so one
        // may remain from an earlier stroke.
        ball.ReplaceStrokeCollisionHolder(playerId, ballId);
      }
  }

 private:
  const ecs::Group<GameEntity> _balls, _strokers;
};

}  // namespace

void RegisterBallStrokeCreateCollisionSystem(SystemRegistry& registry) {
  AddSystem<BallStrokeCreateCollisionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeCreateCollisionSystem>(build.Contexts.game);
  });
}

}  // namespace match
