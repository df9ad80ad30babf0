/*
 * Matches servers with the stroke collisions present in a step and removes the Server component
 * when the struck ball is valid. The collision entity links the two by player id and ball id. The
 * class is local to its namespace here, so RegisterCleanServeSystem is how it gets into a
 * registry.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Ends a player's serving role once the serve is in play. After a let or a fault, the player serves again.
class CleanServeSystem : public ecs::OccasionalSystem {
 public:
  explicit CleanServeSystem(Contexts& contexts)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeCollision)),
        _contexts(contexts),
        _servers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Server))),
        _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollision)) {}

  void Execute() override {
    for (GameEntity& server : _servers) {
      for (GameEntity& collision : _collisions) {
        const StrokeCollisionComponent& stroke = collision.strokeCollision();
        // A stroke by the other player says nothing about this serve.
        if (stroke.PlayerId != server.player().Id) continue;
        // Single() relies on exactly one ball having this id.
        const GameEntity& ball = _contexts.game.GetEntitiesWithBall(stroke.BallId).Single();
        // Both flags are read from the ball, so they must be set before this system runs.
        if (ball.isValidTrajectory() && !ball.isLet()) server.RemoveServer();
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace

void RegisterCleanServeSystem(SystemRegistry& registry) { AddSystem<CleanServeSystem>(registry); }

}  // namespace match
