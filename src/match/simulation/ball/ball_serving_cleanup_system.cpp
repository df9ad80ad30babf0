/*
 * Takes the Serving state off balls that have been struck. BallThrowStateCreateSystem sets that
 * state at the toss, and a stroke collision shows that the serve has been hit. Execute follows
 * each collision's BallId to the ball instead of using the entity that holds the collision.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Ends the serving state of a ball one step after its stroke. Must run before the collisions are removed.
class BallServingCleanupSystem : public ecs::OccasionalSystem {
 public:
  explicit BallServingCleanupSystem(GameContext& gameContext)
      : OccasionalSystem(gameContext.GetGroup(GameMatcher::StrokeCollision)),
        _gameContext(gameContext),
        _collisions(gameContext.GetGroup(GameMatcher::StrokeCollision)) {}

  void Execute() override {
    // Rally strokes come through here too, with balls that no longer have Serving, so its presence
    // is tested first.
    for (const GameEntity& collision : _collisions)
      for (GameEntity& ball : _gameContext.GetEntitiesWithBall(collision.strokeCollision().BallId))
        if (ball.hasServing()) ball.RemoveServing();
  }

 private:
  GameContext& _gameContext;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace

void RegisterBallServingCleanupSystem(SystemRegistry& registry) {
  AddSystem<BallServingCleanupSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallServingCleanupSystem>(build.Contexts.game);
  });
}

}  // namespace match
