#include "match/netcode/client/ball_remote_state_process_system.h"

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

namespace match {

BallRemoteStateProcessSystem::BallRemoteStateProcessSystem(Contexts& contexts,
                                                           std::shared_ptr<IGameplayAnalytics> analytics)
    : _contexts(contexts),
      _analytics(std::move(analytics)),
      _balls(contexts.game.GetGroup(GameMatcher::Ball)),
      _states(contexts.remoteState.GetGroup(
          RemoteStateMatcher::AllOf(RemoteStateMatcher::Ball, RemoteStateMatcher::Clock))) {}

void BallRemoteStateProcessSystem::Execute() {
  RemoteStateEntity* state = FindOldest(_states);
  if (!state) return;
  for (GameEntity& ball : _balls) {
    ProcessRemoteState(ball, *state);
    ball.ReplaceLastValidatedTick(state->clock().Tick);
    state->isProcessed(true);
  }
}

void BallRemoteStateProcessSystem::ProcessRemoteState(GameEntity& ball,
                                                      const RemoteStateEntity& state) const {
  const int32_t localTick = ball.clock().Tick, remoteTick = state.clock().Tick;
  bool found = false, overwritten = false;
  for (const HistoryEntity& entry : _contexts.history.GetEntitiesWithBall(ball.ball().Id)) {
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
  if (found && !overwritten) return;

  if (!found) {
    EntityNetworkSerializer::Overwrite(ball, state);
    _analytics->BallStateOverrideEvent(localTick, remoteTick, ball.hasOwner() ? ball.owner().Id : -1,
                                       "Tick not found");
  }
  if (ball.hasFastForward()) ball.RemoveFastForward();
  // The opponent's ball goes on from the server's tick.
  if (found || state.isLocal()) ScheduleFastForward(ball, localTick);
}

}  // namespace match
