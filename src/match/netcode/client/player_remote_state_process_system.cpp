#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/receive_position_wait_timer.h"
#include "match/netcode/client/remote_state_queue.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Compares the server's oldest waiting state of each player with what the client predicted for the same tick.
// If they differ, the server's state replaces the player's.
class PlayerRemoteStateProcessSystem : public ecs::IExecuteSystem {
 public:
  // `timer` may be null.
  PlayerRemoteStateProcessSystem(Contexts& contexts, std::shared_ptr<ReceivePositionWaitTimer> timer,
                                 std::shared_ptr<IGameplayAnalytics> analytics)
      : _contexts(contexts),
        _receivePositionWaitTimer(std::move(timer)),
        _analytics(std::move(analytics)),
        _players(contexts.game.GetGroup(GameMatcher::Player)) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      RemoteStateEntity* state = FindOldest(_contexts.remoteState.GetEntitiesWithPlayer(player.player().Id));
      if (!state) continue;
      ProcessRemoteState(player, *state);
      player.ReplaceLastValidatedTick(state->clock().Tick);
      state->isProcessed(true);
    }
  }

 private:
  void ProcessRemoteState(GameEntity& player, const RemoteStateEntity& state) const {
    if (_receivePositionWaitTimer && player.isCameraOpponent() && state.hasReceiver())
      _receivePositionWaitTimer->StopTimer();

    const int32_t localTick = player.clock().Tick;
    if (Reconcile(player, state)) {
      if (player.hasFastForward()) player.RemoveFastForward();
      // Not for the opponent, who continues from the server's tick.
      if (player.isLocal()) ScheduleFastForward(player, localTick);
    }
    if (state.isWipeout() && state.hasPosition()) player.ReplaceResetPlayerVisual(state.position().Position);
  }

  // Returns whether the server's state replaced the player's.
  bool Reconcile(GameEntity& player, const RemoteStateEntity& state) const {
    const int32_t id = player.player().Id, localTick = player.clock().Tick, remoteTick = state.clock().Tick;
    bool found = false, overwritten = false;
    for (const HistoryEntity& entry : _contexts.history.GetEntitiesWithPlayer(id)) {
      if (entry.clock().Tick != remoteTick) continue;
      found = true;
      if (const auto divergence = EntityNetworkSerializer::Divergents(entry, state)) {
        EntityNetworkSerializer::Overwrite(player, state);
        _analytics->PlayerStateOverrideEvent(remoteTick, remoteTick, id, *divergence);
        overwritten = true;
      }
    }
    if (found) return overwritten;
    EntityNetworkSerializer::Overwrite(player, state);
    _analytics->PlayerStateOverrideEvent(localTick, remoteTick, id, "Tick not found");
    return true;
  }

  Contexts& _contexts;
  const std::shared_ptr<ReceivePositionWaitTimer> _receivePositionWaitTimer;
  const std::shared_ptr<IGameplayAnalytics> _analytics;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterPlayerRemoteStateProcessSystem(SystemRegistry& registry) {
  AddSystem<PlayerRemoteStateProcessSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerRemoteStateProcessSystem>(build.Contexts,
                                                            build.Services.Find<ReceivePositionWaitTimer>(),
                                                            build.Services.Get<IGameplayAnalytics>());
  });
}

}  // namespace match
