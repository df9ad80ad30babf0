/*
 * Gives the team opposite each striker a limited time to answer, counted from the moment the
 * stroke's delay expires. The two systems share no members and meet only in the timeout context:
 * one creates the waiting entities, the other destroys them when an approved input arrives.
 * Nothing here acts on a timeout that runs out.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

// Limits the time for the receiving team to report where it will meet the ball. Then the server decides.
namespace match {

namespace {

using T = TimeoutMatcher;

class ReceivePositionTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ReceivePositionTimeoutCreateSystem(Contexts& contexts,
                                     std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _strokes(contexts.timeout.GetGroup(T::AllOf(T::StrokeDelay, T::Expired))) {}

  void Execute() override {
    for (const TimeoutEntity& stroke : _strokes) {
      // The tolerance is a length of time, so it is divided into fixed steps: 0.5 seconds at a
      // step of 0.02 is 25 ticks.
      const int32_t ticks =
          core::SecondsToTicks(_remoteConfig->ReceiveLatencyTolerance, _contexts.time.FixedStep);
      const StrokeDelayComponent& delay = stroke.strokeDelay();
      // Single counts on exactly one game entity carrying the striker's player id.
      const GameEntity& striker = _contexts.game.GetEntitiesWithPlayer(delay.PlayerId).Single();
      TimeoutEntity& timeout = _contexts.timeout.CreateEntity();
      timeout.AddReceivePositionTimeout(delay.BallId, striker.team().GetOpponentTeam(), ticks);
      timeout.AddFixedTimer(ticks);
      timeout.isDestroyWhenExpired(true);
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<TimeoutEntity> _strokes;
};

class ReceivePositionTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit ReceivePositionTimeoutCancelSystem(Contexts& contexts)
      : _receives(ApprovedInputs(contexts, InputMatcher::PreReceiveBallInput)),
        _timeouts(contexts.timeout.GetGroup(T::ReceivePositionTimeout)) {}

  void Execute() override {
    if (_receives.IsEmpty()) return;
    // Neither ball nor team is compared, so one approved input ends all pending timeouts. The loop
    // needs a group that lets members leave while it is iterated.
    for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
  }

 private:
  const ecs::Group<InputEntity> _receives;
  const ecs::Group<TimeoutEntity> _timeouts;
};

}  // namespace

void RegisterReceivePositionTimeoutSystems(SystemRegistry& registry) {
  AddSystems<ReceivePositionTimeoutCreateSystem, ReceivePositionTimeoutCancelSystem>(registry);
}

}  // namespace match
