/*
 * Clears StrokeCollision from the entities that hold it, so that one contact isn't handled again
 * in the next step. BallStrokeSystem and BallServingCleanupSystem both read the component and have
 * to run first.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Removes the strokes' collisions, which last for one step.
class BallStrokeCollisionCleanupSystem : public ecs::OccasionalSystem {
 public:
  explicit BallStrokeCollisionCleanupSystem(GameContext& gameContext)
      : OccasionalSystem(gameContext.GetGroup(GameMatcher::StrokeCollision)),
        _collisions(gameContext.GetGroup(GameMatcher::StrokeCollision)) {}

  void Execute() override {
    // Removal takes the entity out of the group that the loop is walking, so the iteration depends
    // on the group allowing this.
    for (GameEntity& ball : _collisions) ball.RemoveStrokeCollision();
  }

 private:
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace

void RegisterBallStrokeCollisionCleanupSystem(SystemRegistry& registry) {
  AddSystem<BallStrokeCollisionCleanupSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeCollisionCleanupSystem>(build.Contexts.game);
  });
}

}  // namespace match
