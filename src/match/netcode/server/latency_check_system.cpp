/*
 * Compares the time left on receive timeouts with a third of the latency tolerance. At or below
 * that limit, Execute looks up the team's player and puts them on _lagging; above it, Execute
 * reports a latency figure for approved receive inputs and counts them towards the recovery of
 * their owners. Both paths meet in _lagging, whose entries carry a countdown and stay in place, so
 * a player gets one HighLatency message and later at most one LowLatency message, both sent to
 * everyone through the relay.
 */
#include "engine/core/numbers.h"
#include "engine/core/ref.h"
#include "foundation/metrics/metrics_reporters.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_receive_ball_input_component.h"
#include "match/model/components/receive_position_timeout_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/messages/latency_level_message.h"
#include "match/netcode/messages/packet.h"
#include "match/netcode/server/add_relay_system.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

constexpr int32_t kStabilizationThreshold = 2;

// Tells everybody when a player lags, that is, when two thirds of the time for their receive input are over,
// and when they have caught up.
class LatencyCheckSystem : public ecs::IExecuteSystem {
 public:
  LatencyCheckSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay,
                     const GameplayRemoteConfig& remoteConfig)
      : _contexts(contexts),
        _relay(relay),
        _toleranceTicks(core::SecondsToTicks(remoteConfig.ReceiveLatencyTolerance, contexts.time.FixedStep)),
        _receiveInputs(contexts.input.GetGroup(
            InputMatcher::AllOf(InputMatcher::PreReceiveBallInput, InputMatcher::Approved,
                                InputMatcher::ReceivedInputServerTimestamp))),
        _receiveTimeouts(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::ReceivePositionTimeout, TimeoutMatcher::FixedTimer))),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Team))) {}

  void Execute() override {
    for (const TimeoutEntity& entity : _receiveTimeouts) {
      const ReceivePositionTimeoutComponent& timeout = entity.receivePositionTimeout();
      const int32_t left = entity.fixedTimer().Ticks;
      // The division is between integers, so a tolerance of 31 ticks also gives a limit of 10. A
      // timeout with 10 ticks left then marks the player, and the inputs are not counted for it in
      // this step.
      if (left <= _toleranceTicks / 3) {
        MarkLagging(GetPlayerIdForTeam(timeout.Team));
        continue;
      }
      // Asks for a step at the moment the limit is reached: with 25 ticks left and a limit of 10,
      // that is in 15 ticks. The value is at least 1, because smaller ones took the branch above.
      _contexts.time.RequireStepIn(left - _toleranceTicks / 3);
      for (const InputEntity& input : _receiveInputs) {
        // The ticks already used up, in seconds. With a step of 0.02 s, a duration of 100 ticks
        // and 70 left, this is 0.6, which is reported as 600 ms.
        const float waited = _contexts.time.FixedStep * static_cast<float>(timeout.TicksDuration - left);
        foundation::MetricsReporters::ReportSummary("receive_input_latency.summary", {}, waited * 1000.0);
        CountTimelyInput(input.preReceiveBallInput().OwnerId);
      }
    }
  }

 private:
  struct LaggingPlayer {
    int32_t Id;
    int32_t InputsToStabilize;
  };

  int32_t GetPlayerIdForTeam(Team team) const {
    for (const GameEntity& player : _players)
      if (player.team().Team == team) return player.player().Id;
    return -1;
  }

  void MarkLagging(int32_t playerId) {
    // The entry also stays after the player has caught up, so a second lag ends here without a
    // message.
    if (std::ranges::find(_lagging, playerId, &LaggingPlayer::Id) != _lagging.end()) return;
    _lagging.push_back({playerId, kStabilizationThreshold});
    Send(LatencyLevel::HighLatency, playerId);
  }

  void CountTimelyInput(int32_t playerId) {
    const auto player = std::ranges::find(_lagging, playerId, &LaggingPlayer::Id);
    // The countdown runs from 2 to 1 to 0 and sends only at 0. Further inputs take it below zero,
    // where it no longer matches. The test for end() must come first, since most inputs can belong
    // to players who are not listed.
    if (player != _lagging.end() && --player->InputsToStabilize == 0)
      Send(LatencyLevel::LowLatency, playerId);
  }

  void Send(LatencyLevel level, int32_t playerId) {
    _relay->SendToAll({GameplayMsg::LatencyLevel, LatencyLevelMessage(level, playerId)});
  }

  Contexts& _contexts;
  const core::Ref<IMatchRelay> _relay;
  const int32_t _toleranceTicks;
  std::vector<LaggingPlayer> _lagging;  // players stay listed, so that each is announced only once
  const ecs::Group<InputEntity> _receiveInputs;
  const ecs::Group<TimeoutEntity> _receiveTimeouts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace

void RegisterLatencyCheckSystem(SystemRegistry& registry) {
  AddRelaySystem<LatencyCheckSystem>(registry, [](const MatchBuild& build) { return *build.RemoteConfig; });
}

}  // namespace match
