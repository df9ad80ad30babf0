#include "match/simulation/systems/system_registry.h"

namespace match {

namespace {

const FeatureOrder kFeatures[] = {
    {"GameStateFlowSystems",
     "Game State Flow Systems",
     {"GameStateCleanupSystems",
      "EndServeSystem",
      "EndRallySystem",
      "RallyCounterSystem",
      "StartRallyWhenGameStartsSystem",
      "StartRallySystem",
      "RetryServeSystem",
      "ServePositionEnforceSystem",
      "FlightTimeoutResetSystem",
      "ServeReceiverStateSystem",
      "ServeStateBroadcastSystem",
      "StrokeTimeoutSystem",
      "ThrowMissedCleanupSystem",
      "FlightOutcomeSystem",
      "IndividualMatchStatsSystems",
      "ServeTimeoutSystems",
      "OfficialReviewSystem",
      "ScoreUpdateSystem",
      "PlayerScoreValidationSystem",
      "IntermissionSystem",
      "InboundsUpdateSystem"}},
    {"GameStateCleanupSystems",
     "Game State Cleanup Systems",
     {"StartRallyCleanupSystem", "RetryServeCleanupSystem"}},
    {"IndividualMatchStatsSystems",
     "",
     {"WinnerCounterSystem", "StringSkillOccurrenceKeepSystem", "StringSkillOccurenceSystem",
      "StringSkillOcurrenceResetSystem"}},
    {"ServeTimeoutSystems",
     "Serve Timeout Systems",
     {"ServeTimeoutCancelSystem", "ServeTimeoutSystem", "ServeTimeoutCreateSystem"}},

    {"PlayerTimeoutSystems",
     "Player Timeout Systems",
     {"ReceivePositionTimeoutCancelSystem", "ReceivePositionTimeoutCreateSystem", "FlightTimeoutSystems"}},
    {"FlightTimeoutSystems",
     "Flight Timeout Systems",
     {"FlightTimeoutUpdateSystem", "FlightTimeoutUpdateOnStrokeMissSystem", "StrokeFlightTimeoutCancelSystem",
      "ThrowFlightTimeoutCreateSystem", "StrokeFlightTimeoutCreateSystem"}},

    // The last three follow what the server has decided, as it did itself before it sent that: the player's
    // next input must meet the same areas and marks on both sides.
    {"ClientGameStateSystems",
     "Client Game State Systems",
     {"ClientGameStateSystem", "ClientFaultSystem", "ClientIntermissionSystem", "ClientLetSystem",
      "ClientOfficialReviewSystem", "ClientEarlyPointSystem", "PlayerScoreValidationSystem",
      "CleanServeSystem", "InboundsUpdateSystem"}},
    {"DeuceCounterSystems", "Deuce Counter Systems", {"DeuceCounterResetSystem", "DeuceCounterSystem"}},
};

}  // namespace

// How a match goes from serve to serve and to its end. The server decides, on its one entity with GameState;
// clients mirror it on one with LocalGameState.
//
// StartRally or RetryServe sets a serve up and lives for one step. A serve or flight that ends gives Let,
// Fault or Point, then comes the review, then the score, then the intermission, then the next serve or
// EndGame.
void RegisterFlowSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(
      registry, RegisterClientEarlyPointSystem, RegisterClientGameStateSystems, RegisterDeuceCounterSystems,
      RegisterEndPointSystems, RegisterFlightOutcomeSystem, RegisterFlightTimeoutSystems,
      RegisterForfeitSystem, RegisterGameStateCleanupSystems, RegisterGameStateResyncSystems,
      RegisterInboundsUpdateSystem, RegisterMatchEndServerSystem, RegisterPlayerScoreValidationSystem,
      RegisterReceivePositionTimeoutSystems, RegisterReplayMatchEndServerSystem, RegisterReviewSystems,
      RegisterScoreUpdateSystem, RegisterServePositionEnforceSystem, RegisterServeReceiverStateSystem,
      RegisterServeStateBroadcastSystem, RegisterServeTimeoutSystems, RegisterStartGameSerializerSystem,
      RegisterStartRallySystems, RegisterStringSkillSystems, RegisterWinnerCounterSystem);
}

}  // namespace match
