/*
 * Reconciles the predicted ball with the server, at most one waiting state per step. The state is
 * matched with the ball's history by tick and owner, and it overwrites the ball if the entry
 * differs or none is found. The ball may then be scheduled to fast-forward with the tick it had
 * before the correction. Marking the state as processed is what lets ClientHistoryCleanupSystem
 * delete the history it confirms.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/remote_state_queue.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Compares the server's oldest waiting state of the ball with what the client predicted for the same tick. If
// they differ, the server's state replaces the ball's.
class BallRemoteStateProcessSystem : public ecs::IExecuteSystem {
 public:
  BallRemoteStateProcessSystem(Contexts& contexts, std::shared_ptr<IGameplayAnalytics> analytics)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _balls(contexts.game.GetGroup(GameMatcher::Ball)),
        _states(contexts.remoteState.GetGroup(
            RemoteStateMatcher::AllOf(RemoteStateMatcher::Ball, RemoteStateMatcher::Clock))) {}

  void Execute() override {
    RemoteStateEntity* state = FindOldest(_states);
    if (!state) return;
    // The state is marked inside the loop, so without a ball it isn't marked here.
    for (GameEntity& ball : _balls) {
      ProcessRemoteState(ball, *state);
      ball.ReplaceLastValidatedTick(state->clock().Tick);
      state->isProcessed(true);
    }
  }

 private:
  void ProcessRemoteState(GameEntity& ball, const RemoteStateEntity& state) const {
    // The ball's tick is read before Overwrite may change it, as ScheduleFastForward needs the
    // tick from before the correction.
    const int32_t localTick = ball.clock().Tick, remoteTick = state.clock().Tick;
    bool found = false, overwritten = false;
    for (const HistoryEntity& entry : _contexts.history.GetEntitiesWithBall(ball.ball().Id)) {
      // The owner must match too. If the client had another player as owner at that tick, the
      // entry is no prediction of this state, and the case is handled as "Tick not found".
      if (entry.clock().Tick != remoteTick || !entry.hasOwner() || !state.hasOwner() ||
          entry.owner().Id != state.owner().Id)
        continue;
      found = true;
      if (const auto divergence = EntityNetworkSerializer::Divergents(entry, state)) {
        EntityNetworkSerializer::Overwrite(ball, state);
        _analytics->BallStateOverrideEvent(remoteTick, remoteTick, entry.owner().Id, *divergence);
        overwritten = true;
      }
    }
    // The prediction was right, so the ball and a fast-forward it may have stay as they are.
    if (found && !overwritten) return;

    if (!found) {
      EntityNetworkSerializer::Overwrite(ball, state);
      _analytics->BallStateOverrideEvent(localTick, remoteTick, ball.hasOwner() ? ball.owner().Id : -1,
                                         "Tick not found");
    }
    // A fast-forward left from before belongs to the state that was just replaced, so it goes
    // before a new one is scheduled.
    if (ball.hasFastForward()) ball.RemoveFastForward();
    // Not for a ball that the opponent struck, which continues from the server's tick.
    if (found || state.isLocal()) ScheduleFastForward(ball, localTick);
  }

  Contexts& _contexts;
  const std::shared_ptr<IGameplayAnalytics> _analytics;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<RemoteStateEntity> _states;
};

}  // namespace

// A factory is passed because the constructor takes the analytics service besides the contexts.
void RegisterBallRemoteStateProcessSystem(SystemRegistry& registry) {
  AddSystem<BallRemoteStateProcessSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallRemoteStateProcessSystem>(build.Contexts,
                                                          build.Services.Get<IGameplayAnalytics>());
  });
}

}  // namespace match
