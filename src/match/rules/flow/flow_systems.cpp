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

    // The last three systems repeat what the server did before it sent its decision, so that the player's
    // next input meets the same areas and marks on client and server.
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
// StartRally or RetryServe sets up a serve and exists for one step. The end of a serve or flight gives Let,
// Fault or Point. Then come the review, the score, the intermission, and the next serve or EndGame.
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
