#include "match/simulation/players/clean_serve_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace match {

CleanServeSystem::CleanServeSystem(Contexts& contexts)
    : _contexts(contexts),
      _servers(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Server))),
      _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollision)) {}

void CleanServeSystem::Execute() {
  for (GameEntity& server : _servers) {
    for (GameEntity& collision : _collisions) {
      const StrokeCollisionComponent& stroke = collision.strokeCollision();
      if (stroke.PlayerId != server.player().Id) continue;
      const GameEntity& ball = _contexts.game.GetEntitiesWithBall(stroke.BallId).Single();
      if (ball.isValidTrajectory() && !ball.isLet()) server.RemoveServer();
    }
  }
}

}  // namespace match
