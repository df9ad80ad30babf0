#include "match/rules/flow/receive_position_timeout_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_entity.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/server/approved_inputs.h"

namespace match {

using T = TimeoutMatcher;

ReceivePositionTimeoutCreateSystem::ReceivePositionTimeoutCreateSystem(
    Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _strokes(contexts.timeout.GetGroup(T::AllOf(T::StrokeDelay, T::Expired))) {}

void ReceivePositionTimeoutCreateSystem::Execute() {
  for (const TimeoutEntity& stroke : _strokes) {
    const int32_t ticks =
        core::SecondsToTicks(_remoteConfig->ReceiveLatencyTolerance, _contexts.time.FixedStep);
    const StrokeDelayComponent& delay = stroke.strokeDelay();
    const GameEntity& striker = _contexts.game.GetEntitiesWithPlayer(delay.PlayerId).Single();
    TimeoutEntity& timeout = _contexts.timeout.CreateEntity();
    timeout.AddReceivePositionTimeout(delay.BallId, striker.team().GetOpponentTeam(), ticks);
    timeout.AddFixedTimer(ticks);
    timeout.isDestroyWhenExpired(true);
  }
}

ReceivePositionTimeoutCancelSystem::ReceivePositionTimeoutCancelSystem(Contexts& contexts)
    : _receives(ApprovedInputs(contexts, InputMatcher::PreReceiveBallInput)),
      _timeouts(contexts.timeout.GetGroup(T::ReceivePositionTimeout)) {}

void ReceivePositionTimeoutCancelSystem::Execute() {
  if (_receives.IsEmpty()) return;
  for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
}

}  // namespace match
