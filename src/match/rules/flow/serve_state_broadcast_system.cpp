/*
 * Queues resync requests as entities in the remote-state context when a rally starts, a serve is
 * retried or a throw is missed. Each request pairs one recipient with one subject: a player, a
 * ball or a set of boosters. Players receive all three kinds, spectators only players and balls.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/spectator_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// At each serve, sends everybody the whole state of players and balls, because the set-up moves them all.
// Players' clients then drop their predictions.
class ServeStateBroadcastSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeStateBroadcastSystem(Contexts& contexts)
      : _contexts(contexts),
        _serve(contexts.gameState.GetGroup(GameStateMatcher::AllOf(GameStateMatcher::GameState)
                                               .AndAnyOf(GameStateMatcher::RetryServe,
                                                         GameStateMatcher::StartRally,
                                                         GameStateMatcher::ThrowMissed))),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _spectators(contexts.game.GetGroup(GameMatcher::Spectator)),
        _balls(contexts.game.GetGroup(GameMatcher::Ball)),
        _boosters(contexts.game.GetGroup(GameMatcher::Boosters)) {}

  void Execute() override {
    // The states serve only as a trigger, so several matching ones still cause a single broadcast
    // per step.
    if (_serve.IsEmpty()) return;
    // With two players, one ball, two booster holders and one spectator, each player gets 2 + 1 +
    // 2 = 5 requests and the spectator 3, 13 in all.
    for (GameEntity& player : _players) {
      const int32_t recipient = player.player().Id;
      SendTo(recipient, true);
      // Every holder's boosters go to each player, not just the player's own; OwnerId tells the
      // client whose they are.
      for (GameEntity& holder : _boosters) {
        RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
        request.AddResyncRecipient(recipient);
        const BoostersComponent& boosters = holder.boosters();
        request.AddResyncBoosters(boosters.GetPlayerBoosterIDs(), boosters.OwnerId);
      }
    }
    for (GameEntity& spectator : _spectators) SendTo(spectator.spectator().Id, false);
  }

 private:
  // The recipient is not filtered out of the loop, so players also get their own state, which is
  // the one they predict.
  void SendTo(int32_t recipient, bool wipeout) {
    for (GameEntity& player : _players) {
      RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
      request.AddResyncRecipient(recipient);
      request.AddResyncPlayer(player.player().Id);
      // True for players and false for spectators. Ball requests don't carry this flag.
      request.isWipeout(wipeout);
    }
    for (GameEntity& ball : _balls) {
      RemoteStateEntity& request = _contexts.remoteState.CreateEntity();
      request.AddResyncRecipient(recipient);
      request.AddResyncBall(ball.ball().Id);
    }
  }

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _serve;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _spectators;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _boosters;
};

}  // namespace

void RegisterServeStateBroadcastSystem(SystemRegistry& registry) {
  AddSystem<ServeStateBroadcastSystem>(registry);
}

}  // namespace match
