/*
 * Drives a server from a Replay. In each step the two input systems take the global clock's tick,
 * subtract the delay, and feed in the resyncs and inputs, or messages, recorded at exactly that
 * tick. The snapshot system watches the rally number, and when it changes, overwrites the match
 * with that rally's snapshot and corrects the global clock, which in turn decides what the input
 * systems run next. It also forces the recorded result if the match goes on past its record.
 */
#include "match/netcode/replay/replay_playback.h"

#include "engine/core/guard.h"
#include "engine/core/numbers.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/replay/replay.h"
#include "match/netcode/replay/replay_snapshot_codec.h"
#include "match/netcode/server/pre_inputs.h"
#include "match/netcode/server/received_input_check.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// An input recorded at tick 100 runs when the global clock shows 101. AlignGlobalClock adds the
// same delay, so both must use this constant.
constexpr int32_t kDelayTicks = 1;
constexpr int32_t kClockDriftToleranceTicks = 1;
constexpr float kLongestEnd = 30;  // seconds from the last input to the match's end

// Replay files aren't trusted: an input at an impossible tick would make the server simulate up to that tick.
template <class Input>
bool IsValidInput(const Input& input, Contexts& contexts, int64_t latestTick) {
  // A type from which an InputPayload can be made is checked as it is; the others are wrapped in a
  // RallyIdentifiedInputMessage first, since FindFault is given only these two forms.
  if constexpr (std::is_constructible_v<InputPayload, Input>)
    return !FindFault(input, contexts, latestTick);
  else
    return !FindFault(RallyIdentifiedInputMessage(0, input), contexts, latestTick);
}

// Player ids from the record are only compared with those of the match's profiles, so a resync of
// an unknown player does nothing.
void RunResyncs(const Replay& replay, int32_t recordedTick, Contexts& contexts) {
  for (const Replay::Resync& resync : replay.Resyncs)
    for (const PlayerGameplayProfile* player : replay.MatchData.Profiles())
      if (resync.tick == recordedTick && resync.playerId == player->Id)
        CreateResyncInput(contexts.input, player->Id);
}

// Returns a reference, because AlignGlobalClock also writes through it. The global clock entity
// must exist before any of these systems runs.
int32_t& ClockTick(Contexts& contexts) { return contexts.game.globalClockEntity()->clock().Tick; }

}  // namespace

void ServerReplayInputSystem::Execute() {
  const int32_t recordedTick = ClockTick(_contexts) - kDelayTicks;
  RunResyncs(*_replay, recordedTick, _contexts);
  for (const Replay::Input& input : _replay->Inputs) {
    if (input.tick != recordedTick) continue;
    std::visit(
        [this]<class Input>(const Input& message) {
          // Emojis are skipped. NoStrokeInputs aren't: without them the point would end later, and the inputs
          // that follow would come at the wrong moment.
          constexpr bool isIdle =
              std::is_same_v<Input, EmojiInputComponent> || std::is_same_v<Input, std::monostate>;
          // A compile-time branch, so that IsValidInput and CreatePreInput needn't accept the idle
          // types.
          if constexpr (!isIdle)
            if (IsValidInput(message, _contexts, _latestTick.Get())) CreatePreInput(_contexts.input, message);
        },
        input.message);
  }
}

void ServerReplayInputMessageSystem::Execute() {
  const int32_t recordedTick = ClockTick(_contexts) - kDelayTicks;
  RunResyncs(*_replay, recordedTick, _contexts);
  for (const Replay::ReceivedInputs& received : _replay->MessageHistory) {
    if (received.tick != recordedTick) continue;
    // The server gets a copy; the message in the record is shared and stays with the replay.
    InputMessage message = *received.message;
    _server->OnInputs(message);
  }
}

ServerReplaySnapshotApplySystem::ServerReplaySnapshotApplySystem(Contexts& contexts,
                                                                 std::shared_ptr<const Replay> replay,
                                                                 std::shared_ptr<const WorldConstants> world,
                                                                 std::shared_ptr<ReplayDivergenceStats> stats)
    : _contexts(contexts),
      _replay(std::move(replay)),
      _world(std::move(world)),
      _stats(std::move(stats)),
      _rallies(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)),
      _scores(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::Score))),
      _ended(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::EndGame))) {
  // Without snapshots this stays -1, which keeps Apply from ending the match by its rally number.
  for (const Replay::Snapshot& snapshot : _replay->Snapshots)
    _maxRecordedRally = std::max(_maxRecordedRally, snapshot.rally);
  // Both lists count, since either of the two input systems may be the one that replays the match.
  for (const Replay::Input& input : _replay->Inputs)
    _lastRecordedTick = std::max(_lastRecordedTick, input.tick);
  for (const Replay::ReceivedInputs& received : _replay->MessageHistory)
    _lastRecordedTick = std::max(_lastRecordedTick, received.tick);
}

void ServerReplaySnapshotApplySystem::Execute() {
  if (!_ended.IsEmpty()) _stats->MarkFinished();
  // Computed in 64 bits, because the last tick comes from the record and adding to it could
  // overflow 32. With a step of 0.02 seconds, 30 seconds are 1500 ticks: if the last input came at
  // tick 2000, the match is ended from tick 3501 on.
  const int64_t end =
      int64_t{_lastRecordedTick} + core::SecondsToTicks(kLongestEnd, _contexts.time.FixedStep);
  if (_ended.IsEmpty() && ClockTick(_contexts) > end) ForceRecordedOutcome();
  if (_rallies.IsEmpty()) return;
  const int32_t rally = (*_rallies.begin()).rallyCounter().Rally;
  // True once per change of rally. The initial -1 makes rally 0 count as a change too.
  if (std::exchange(_lastSeenRally, rally) != rally) Apply(rally);
}

void ServerReplaySnapshotApplySystem::Apply(int32_t rally) {
  const auto& snapshots = _replay->Snapshots;
  const auto snapshot = std::ranges::find(snapshots, rally, &Replay::Snapshot::rally);
  // Three cases: a snapshot with data is applied; one without data leaves the match alone, but
  // still marks the rally as recorded; and without a snapshot, only a rally after the last
  // recorded one ends the match. With snapshots of rallies 0 to 7 except 5, rally 5 just plays on
  // and rally 8 forces the outcome.
  if (snapshot != snapshots.end()) {
    if (snapshot->data.empty()) return;
    core::Guarded("replay snapshot", [&] {  // if this fails, the replay goes on, but may diverge
      // Checked before Apply, so that an impossible tick throws while the match is still
      // unchanged.
      ReplaySnapshotCodec::CheckTick(snapshot->tick, _contexts);
      if (ReplaySnapshotCodec::Apply(snapshot->data, _contexts, *_world)) _stats->CountWrongRally();
      AlignGlobalClock(snapshot->tick);
    });
  } else if (_maxRecordedRally >= 0 && rally > _maxRecordedRally) {
    ForceRecordedOutcome();
  }
}

void ServerReplaySnapshotApplySystem::AlignGlobalClock(int32_t recordedTick) {
  const int64_t target = int64_t{recordedTick} + kDelayTicks;
  int32_t& tick = ClockTick(_contexts);
  // Inputs are found by equality with this clock, so moving it changes which of them run; a drift
  // of one tick is therefore left alone. For a snapshot of tick 500 the target is 501: a clock at
  // 500 to 502 stays, one at 503 is set to 501.
  if (std::abs(tick - target) > kClockDriftToleranceTicks) tick = static_cast<int32_t>(target);
}

void ServerReplaySnapshotApplySystem::ForceRecordedOutcome() {
  const ReplayOutcome& outcome = _replay->RecordedOutcome;
  // Execute may call this in many steps, so the flag lets it act once. The flag is set only if
  // there is an outcome to force.
  if (!outcome.recorded || std::exchange(_outcomeForced, true)) return;
  _stats->CountWrongRally();
  for (GameStateEntity& state : _scores) {
    state.score().ScoreTeamA = outcome.scoreTeamA;
    state.score().ScoreTeamB = outcome.scoreTeamB;
    // An EndGame that already exists keeps its winner. Adding one doesn't disturb the loop, since
    // _scores doesn't depend on that component.
    if (!state.hasEndGame()) state.AddEndGame(outcome.winner, {});
  }
}

void RegisterReplayPlayback(SystemRegistry& registry) {
  AddSystem<ServerReplayInputSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ServerReplayInputSystem>(build.Contexts, build.Services.Get<Replay>());
  });
  AddSystem<ServerReplayInputMessageSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ServerReplayInputMessageSystem>(build.Contexts, build.Services.Get<Replay>(),
                                                            build.Services.Get<IMatchRelay>());
  });
  AddSystem<ServerReplaySnapshotApplySystem>(registry, [](MatchBuild& build) {
    // The stats are optional. Without them the system counts into an object of its own, so it
    // needn't check for null.
    const auto stats = build.Services.Find<ReplayDivergenceStats>();
    return std::make_shared<ServerReplaySnapshotApplySystem>(
        build.Contexts, build.Services.Get<Replay>(), build.Config->WorldConstants,
        stats ? stats : std::make_shared<ReplayDivergenceStats>());
  });
}

}  // namespace match
