/*
 * Gathers what a match's contexts have recorded into one Replay value. ExtractReplay fills each
 * list through its own helper: the inputs come from the history context, while the messages,
 * snapshots, input states and resyncs come from groups of the replay context. Inputs and snapshots
 * are sorted by tick; the other lists keep the order of their group.
 */
#include "match/model/components/clock_component.h"
#include "match/model/components/replay_input_component.h"
#include "match/model/components/replay_input_state_component.h"
#include "match/model/components/replay_resync_component.h"
#include "match/model/components/replay_snapshot_component.h"
#include "match/model/contexts.h"
#include "match/model/history_context.h"
#include "match/model/replay_context.h"
#include "match/model/replay_matcher.h"
#include "match/netcode/replay/replay_serializer.h"

namespace match {

namespace {

// Tries the input kinds in turn and takes the record of the one the entry has. An entry with none
// of them stays std::monostate, which playback skips. If an entry had several, the last kind tried
// would win.
InputComponent InputOf(const HistoryEntity& entry) {
  InputComponent input(std::in_place_type<std::monostate>);
  ForEachInputKind([&](auto kind) {
    if (entry.Has(kind.Record.component)) input = RecordIn(entry, kind);
  });
  return input;
}

std::vector<Replay::Input> ExtractInputs(const HistoryContext& history) {
  std::vector<Replay::Input> inputs;
  // Entries without a clock are left out, because playback finds an input by its tick.
  for (const HistoryEntity& entry : history.GetEntities())
    if (entry.hasClock()) inputs.push_back({entry.clock().Tick, InputOf(entry)});
  // The sort is stable, so inputs of one tick keep the order in which the history lists them, and
  // playback creates them in that order.
  std::ranges::stable_sort(inputs, {}, &Replay::Input::tick);
  return inputs;
}

std::vector<Replay::ReceivedInputs> ExtractMessageHistory(ReplayContext& replay) {
  std::vector<Replay::ReceivedInputs> messages;
  for (const ReplayEntity& entry : replay.GetGroup(ReplayMatcher::ReplayInput))
    messages.push_back({entry.replayInput().GlobalTick, entry.replayInput().Input});
  return messages;
}

std::vector<Replay::Snapshot> ExtractSnapshots(ReplayContext& replay) {
  std::vector<Replay::Snapshot> snapshots;
  for (const ReplayEntity& entry : replay.GetGroup(ReplayMatcher::ReplaySnapshot)) {
    const ReplaySnapshotComponent& snapshot = entry.replaySnapshot();
    snapshots.push_back({snapshot.GlobalTick, snapshot.Rally, snapshot.Data});
  }
  std::ranges::stable_sort(snapshots, {}, &Replay::Snapshot::tick);
  return snapshots;
}

std::vector<ReplayInputState> ExtractInputStates(ReplayContext& replay) {
  std::vector<ReplayInputState> states;
  for (const ReplayEntity& entry : replay.GetGroup(ReplayMatcher::ReplayInputState))
    states.push_back(entry.replayInputState().Value);
  return states;
}

std::vector<Replay::Resync> ExtractResyncs(ReplayContext& replay) {
  std::vector<Replay::Resync> resyncs;
  for (const ReplayEntity& entry : replay.GetGroup(ReplayMatcher::ReplayResync))
    resyncs.push_back({entry.replayResync().GlobalTick, entry.replayResync().PlayerId});
  return resyncs;
}

}  // namespace

Replay ExtractReplay(Contexts& contexts, const MatchData& match, const GameplayRemoteConfig& config,
                     const ReplayOutcome& outcome) {
  // IsBotMatch is worked out here and kept beside MatchData, because the serializer stores it as a
  // field of Replay.
  return {.MatchData = match,
          .IsBotMatch = match.IsBotMatch(),
          .GameplayRemoteConfig = config,
          .Inputs = ExtractInputs(contexts.history),
          .MessageHistory = ExtractMessageHistory(contexts.replay),
          .Snapshots = ExtractSnapshots(contexts.replay),
          .RecordedOutcome = outcome,
          .InputStates = ExtractInputStates(contexts.replay),
          .Resyncs = ExtractResyncs(contexts.replay)};
}

}  // namespace match
