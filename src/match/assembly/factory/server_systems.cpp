/*
 * Defines which systems a server runs in a fixed step, and in what order. Features are named
 * groups of systems that are entered in the registry; a group may contain other groups, which
 * keeps the list for each kind of match short. The kind then selects one top-level list, from
 * which ServerMatch makes the feature that its loop runs. Everything is linked by name, so
 * renaming a system or group means changing each list that mentions it.
 */
#include "match/assembly/factory/server_systems.h"

namespace match {

void RegisterServerFeatures(SystemRegistry& registry) {
  // An entry holds a feature's name, its title and its contents in running order. The order
  // matters: in the simulation feature, InputCleanupSystem must stay behind the systems that read
  // or acknowledge the step's inputs. Some systems occur in several features, such as
  // MatchClockSystem, so a change to one list doesn't reach the others. QuietStepSystems is in no
  // other list: ServerMatch requests it by name, for regular matches only.
  static const FeatureOrder features[] = {
      // Inputs of bots, and of players who ran out of time.
      {"ServerAutomaticInputCreatorSystems",
       "Server Automatic Input Creator",
       {"BotAfterStrokeSystem", "BotPreInputSystems", "NoStrokeCreateOnTimeoutSystem",
        "ReceivePositionCreateOnTimeoutSystem"}},

      // One step of the match: answers players who rejoin, runs the clocks, steps each player up to their
      // approved inputs, applies the rules, sends what has changed and clears the step's inputs.
      {"ServerSimulationFeature",
       "Server Simulation Feature",
       {"LatencyCheckSystem",
        "StrokeCollisionHolderCleanupSystem",
        "BallVirtualSimulationSystem",
        "PlayerVirtualSimulationSystem",
        "GameStatePreResyncSystem",
        "MatchClockSystem",
        "FixedTimerSystems",
        "ServerSimulationSystem",
        "PlayerTimeoutSystems",
        "BossModeServeHoldSystem",
        "GameStateFlowSystems",
        "BossModeGiantWinnerSystem",
        "SignatureMoveRallyTriggerPeakSystem",
        "SignatureMovesStatsSystem",
        "StaminaRecoverSystem",
        "StringsEffectResetSystem",
        "InputAckSystem",
        "RemoveDelayStrokeToleranceSystem",
        "GameStateWatcherSystem",
        "TimeoutHealthSystem",
        "ResyncSystems",
        "StartGameSerializerSystem",
        "ServerSerializerSystems",
        "MatchEndServerSystem",
        "ReplayMatchEndServerSystem",
        "InputCleanupSystem",
        "StateCleanupSystem"}},

      {"QuietStepSystems", "Quiet Step", {"MatchClockSystem", "FixedTimerSystem", "TimeoutHealthSystem"}},

      {"BullseyeServerFixedUpdateSystems",
       "Bullseye Server Fixed Systems",
       {"StepBeginSystems",
        "BullseyeServerInputSystem",
        "StrokeCollisionHolderCleanupSystem",
        "BullseyeInboundsUpdateSystem",
        "BullseyeServerStateSystem",
        "BullseyeNoStrokeHitResultSystem",
        "BullseyeBallHitResultSystem",
        "BullseyeServerRoundPrepareSystem",
        "BullseyeRoundPrepareSystem",
        "BullseyeServerRoundStartingSystem",
        "BullseyeServerRoundRunningSystem",
        "BullseyeRoundEndingSystem",
        "BullseyeGameEndingSystem",
        "BullseyeServerReadyMessageSystem",
        "BullseyeMachineDisconnectedSystem",
        "BullseyeMachineShotSystem",
        "PlayerStrokeCollisionSystem",
        "PlayerStrokeFailSystem",
        "ReceivePositionSystem",
        "StrokingStateSystem",
        "PlayerMovementSystems",
        "PlayerRolesChangeSystem",
        "PlayerServingMissSystem",
        "BallSimulationSystems",
        "LockedMovementTimeoutCreateSystem",
        "LockedMovementRemoveSystem",
        "PracticeBallWarpParametricTimeSystem",
        "StepEndSystems"}},
      {"BullseyeServerUpdateSystems", "Bullseye Server Systems", {"NonFixedClockSystem"}},
  };
  RegisterFeatures(registry, features);
  // Bullseye's list above names StepBeginSystems and StepEndSystems, so a server needs these two
  // groups as well.
  RegisterStepFeatures(registry);
}

// The two groups belong together. EnableClockableSystem and StrokeInputTimeoutCreateSystem in the
// first have their counterparts in the second, so a step that lists one group should list the
// other.
void RegisterStepFeatures(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"StepBeginSystems",
       "Step Begin Systems",
       {"EarlyFixedSoundRequestSystems", "EnableClockableSystem", "ClockSystem", "FixedTimerSystems",
        "StrokeInputTimeoutCreateSystem"}},
      {"StepEndSystems",
       "Step End Systems",
       {"AimCleanupSystem", "StrokeInputTimeoutCleanupSystem", "SwipeCleanupSystem", "InputCleanupSystem",
        "StateCleanupSystem", "FixedLateDestroySystem", "DisableClockableSystem"}},
  };
  RegisterFeatures(registry, features);
}

// The lists differ mainly in where inputs come from. A replay of messages puts them before
// ServerInputHandlerSystem, so they take the same path as those of a regular match, while approved
// inputs skip that handler. In a sandbox, ServerReplayInputSystem runs last: what it adds comes
// after the step's InputCleanupSystem and is there for the next step. The returned reference stays
// valid, since the lists are static.
const std::vector<SystemId>& ServerFixedSystemsOf(ServerMatchKind kind) {
  // In the order of ServerMatchKind. Systems that only some matches need, such as the snapshot writer, are
  // skipped in the others.
  static const std::vector<SystemId> lists[] = {
      {"SpectatorJoinSystem", "ServerCheatsHandlerSystem", "ServerReplaySnapshotWriterSystem",
       "ServerInputHandlerSystem", "InputServerSystem", "ServerAutomaticInputCreatorSystems",
       "ServerSimulationFeature"},
      {"SpectatorJoinSystem", "ServerCheatsHandlerSystem", "ServerReplaySnapshotApplySystem",
       "ServerReplayInputSystem", "InputServerSystem", "ServerAutomaticInputCreatorSystems",
       "ServerSimulationFeature"},
      {"SpectatorJoinSystem", "ServerCheatsHandlerSystem", "ServerReplaySnapshotApplySystem",
       "ServerReplayInputMessageSystem", "ServerInputHandlerSystem", "InputServerSystem",
       "ServerAutomaticInputCreatorSystems", "ServerSimulationFeature"},
      {"BullseyeServerFixedUpdateSystems"},
      {"SpectatorJoinSystem", "ServerCheatsHandlerSystem", "ServerInputHandlerSystem", "InputServerSystem",
       "ServerAutomaticInputCreatorSystems", "ServerSimulationFeature", "ServerReplayInputSystem"},
  };
  // A new kind without a list fails to compile. The order isn't checked, though: two swapped lists
  // would still build.
  static_assert(std::size(lists) == core::MemberCount<ServerMatchKind>());
  // The kind is the index, so its values must run from 0 without gaps; Sandbox, the fifth, selects
  // the last list.
  return lists[static_cast<size_t>(kind)];
}

}  // namespace match
