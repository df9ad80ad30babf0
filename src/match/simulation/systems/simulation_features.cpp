/*
 * Defines which systems make up a simulation step and in which order, as a table of features that
 * may contain other features. A server tick goes from its own feature through SimulationSystems to
 * the player systems and then the ball systems. SimulationSystems lists no ClockSystem, so
 * whatever runs it must advance the clocks itself. The server features do so first, which lets
 * every later system in the tick see the new count.
 */
#include "match/simulation/systems/simulation_features.h"

namespace match {

void RegisterSimulationFeatures(SystemRegistry& registry) {
  // Members are matched by Id, while Name is only a label and may be empty or differ from the Id.
  // A system added through AddSystem has its class name as Id, so renaming the class without
  // changing this table drops it from matches silently. A row may name a feature whose row comes
  // later. Order matters within a row: in ServerSimulationSystems the clock goes from 99 to 100
  // first, StrokingStateSystem then starts a swing at 100, and ServerInputCleanupSystem comes
  // after the systems that simulate the step.
  static const FeatureOrder features[] = {
      {"SimulationSystems",
       "Simulation Systems",
       // CleanServeSystem runs again after the ball's systems, so that the serving role ends in the tick of a
       // good serve and the receiver may go anywhere to meet the ball.
       {"InboundsUpdateSystem", "PlayerSimulationSystems", "BallSimulationSystems", "CleanServeSystem"}},

      {"PlayerSimulationSystems",
       "Player Simulation Systems",
       {"StrokeCounterSystems",
        "SignatureMovesSystems",
        "BossModeGiantSimulationSystems",
        "EmojiSystem",
        "BoosterSystem",
        "ForfeitSystem",
        "UnlockPlayerMovementSystem",
        "PlayerStrokeSeedSystem",
        "PlayerStrokeCollisionSystem",
        "PlayerStrokeFailSystem",
        "MoveSystem",
        "PlayerSpeedUpdateSystem",
        "ReceivePositionSystem",
        "StringBuffResetSystems",
        "StringBuffSystems",
        "CharacterSkillsBuffResetSystems",
        "CharacterSkillsBuffSystems",
        "StaminaSystems",
        "ServeThrowSystem",
        "StrokingStateSystem",
        "PlayerMovementSystems",
        "PlayerRolesChangeSystem",
        "PlayerServingMissSystem",
        "CleanServeSystem"}},

      {"BallSimulationSystems",
       "Ball Simulation Systems",
       {"BallParametricMovementSystem", "BallThrowStateCreateSystem", "BallServingCleanupSystem",
        "BallStrokeCollisionCleanupSystem", "BallStrokeCreateCollisionSystem", "BallStrokeSystem",
        "BallScoreSystem", "BallScoreOverrideSystem", "BallScoreStringBufferSystem"}},

      // One tick of one player on the server.
      {"ServerSimulationSystems",
       "Server Simulation Systems",
       {"ClockSystem", "ServerPlayerInputCreatorSystem", "StrokeInfoCleanUpSystem",
        "CreateStrokeInfoFromStrokeSystem", "ComputeStrokeSystems", "StrokeOverrideSystem",
        "PlayerMoveInputSanitizerSystem", "ServerInputHistoryWriterSystems", "SimulationSystems",
        "PlayerHistoryKeeperSystem", "ServerStrokeDelaySystems", "ServerInputCleanupSystem",
        "BallStateWatcherSystem"}},

      // One tick of a player, and one of the ball, when the server simulates copies to correct a client.
      {"ServerPlayerSimulationSystems",
       "Server Player Simulation Systems",
       {"ClockSystem", "ServerPlayerInputCreatorSystem", "PlayerMoveInputSanitizerSystem",
        "PlayerSimulationSystems", "ServerStrokeDelaySystems", "ServerInputCleanupSystem"}},
      {"ServerBallSimulationSystems",
       "Server Ball Simulation Systems",
       {"ClockSystem", "ServerBallInputCreatorSystem", "BallSimulationSystems", "ServerInputCleanupSystem"}},

      {"ServerStrokeDelaySystems",
       "Server Stroke Delay Systems",
       {"ServerPlayerStrokeDelayCancelSystem", "ServerPlayerStrokeDelayCreateSystem"}},

      {"ComputeStrokeSystems",
       "Player Input Systems",
       {"ComputeTargetPositionSystem", "SwipeTimeToLandSystem", "StrokePowerDumpSystem",
        "PolarGaussianStrokeScheduleSystem", "LuckySystem", "CharacterSpinAimGateSystem"}},

      {"StaminaSystems",
       "Stamina Systems",
       {"StaminaConsumptionSystem", "StaminaConsumptionOnStrokeSystem", "TimeToOpponentStrikeSystem",
        "PlayerStaminaSpeedUpdateSystem", "PlayerAgilityUpdateSystem", "TimeToOpponentStrikeClockSystem",
        "LowStaminaEffectSystem"}},

      {"AutomaticWalkSystems",
       "Automatic Walk Systems",
       {"PlayerAutomaticWalkSystem", "PendingAutomaticWalkSystem"}},
      {"RecoverSystems",
       "Recover Systems",
       {"PlayerRecoverSystem", "PlayerRecoverMovementCreateSystem", "RecoverMovementSystem"}},
      {"StrokeCounterSystems",
       "Stroke Counter Systems",
       {"PreviousRallyStrokeCounterSystem", "StrokeCounterResetSystem", "StrokeCounterSystem"}},
      {"StringBuffResetSystems", "", {"StringBuffResetOnReceive"}},
      {"StringBuffSystems", "", {"StringBuffOnReceive"}},
      {"TimerSystems", "Timer Systems", {"TimerCleanupSystem", "TimerSystem"}},
  };
  // The table is static, so it is built on the first call and shared by later ones; registries
  // must not depend on changing it.
  RegisterFeatures(registry, features);
}

}  // namespace match
