#include "match/netcode/client/local_ball_system.h"

#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"

namespace match {

static ecs::Group<GameEntity> LocalPlayers(Contexts& contexts) {
  return contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local));
}

template <class Entity>
static void MarkLocal(const ecs::Group<Entity>& balls, const ecs::Group<GameEntity>& localPlayers) {
  for (const GameEntity& player : localPlayers)
    for (Entity& ball : balls) ball.isLocal(ball.hasOwner() && ball.owner().Id == player.player().Id);
}

LocalBallSystem::LocalBallSystem(Contexts& contexts)
    : _balls(contexts.game.GetGroup(GameMatcher::Ball)), _localPlayers(LocalPlayers(contexts)) {}

void LocalBallSystem::Execute() { MarkLocal(_balls, _localPlayers); }

LocalRemoteBallSystem::LocalRemoteBallSystem(Contexts& contexts)
    : _balls(contexts.remoteState.GetGroup(RemoteStateMatcher::Ball)),
      _localPlayers(LocalPlayers(contexts)) {}

void LocalRemoteBallSystem::Execute() { MarkLocal(_balls, _localPlayers); }

}  // namespace match
