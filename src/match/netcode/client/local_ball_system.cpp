#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

ecs::Group<GameEntity> LocalPlayers(Contexts& contexts) {
  return contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local));
}

template <class Entity>
void MarkLocal(const ecs::Group<Entity>& balls, const ecs::Group<GameEntity>& localPlayers) {
  for (const GameEntity& player : localPlayers)
    for (Entity& ball : balls) ball.isLocal(ball.hasOwner() && ball.owner().Id == player.player().Id);
}

// The ball is local while the local player owns it: that flight is the client's own prediction.
class LocalBallSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalBallSystem(Contexts& contexts)
      : _balls(contexts.game.GetGroup(GameMatcher::Ball)), _localPlayers(LocalPlayers(contexts)) {}
  void Execute() override { MarkLocal(_balls, _localPlayers); }

 private:
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _localPlayers;
};

// Marks the states of the ball that the server sent as local, under the same condition.
class LocalRemoteBallSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalRemoteBallSystem(Contexts& contexts)
      : _balls(contexts.remoteState.GetGroup(RemoteStateMatcher::Ball)),
        _localPlayers(LocalPlayers(contexts)) {}
  void Execute() override { MarkLocal(_balls, _localPlayers); }

 private:
  const ecs::Group<RemoteStateEntity> _balls;
  const ecs::Group<GameEntity> _localPlayers;
};

}  // namespace

void RegisterLocalBallSystem(SystemRegistry& registry) {
  AddSystems<LocalBallSystem, LocalRemoteBallSystem>(registry);
}

}  // namespace match
