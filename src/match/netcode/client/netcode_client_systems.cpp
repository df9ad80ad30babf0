#include "match/netcode/client/gameplay_analytics.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/timers/player_counter_system.h"

namespace match {

namespace {

const FeatureOrder kFeatures[] = {
    {"ClientReconciliationSystems",
     "Client Reconciliation Systems",
     {"ClientRemoteStateParserSystems", "ClientHistoryCleanupSystem", "FastForwardBallSystem",
      "FastForwardPlayerSystem"}},
    {"ClientRemoteStateParserSystems",
     "Client Parser Systems",
     {"BallStateDeserializerSystem", "PlayerStateDeserializerSystem", "LocalRemoteBallSystem",
      "BallRemoteStateProcessSystem", "PlayerRemoteStateProcessSystem", "GameStateClientSystem"}},

    // These two features simulate a past tick again, first for the ball, then for the local player.
    {"FastForwardBallSystems",
     "Client Ball FF Systems",
     {"ClockSystem", "StrokeInputTimeoutCreateSystem", "FastForwardInputCreatorSystem",
      "BallSimulationSystems", "LocalBallSystem", "BallHistoryWriterSystem",
      "StrokeInputTimeoutCleanupSystem", "InputCleanupSystem"}},
    {"FastForwardPlayerSystems",
     "Client Player FF Systems",
     {"ClockSystem", "StrokeInputTimeoutCreateSystem", "FastForwardInputCreatorSystem",
      "PlayerSimulationSystems", "PlayerHistoryWriterSystem", "StrokeInputTimeoutCleanupSystem",
      "InputCleanupSystem"}},

    {"ClientHistoryWriterSystems",
     "Client History Systems",
     {"BallHistoryWriterSystem", "PlayerHistoryWriterSystem", "ClientInputHistoryWriterSystem"}},
};

}  // namespace

// Registers the client's systems. A match with a server needs a GameplayClient and an IGameplayAnalytics
// among its services.
void RegisterNetcodeClientSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(registry, RegisterBallRemoteStateProcessSystem, RegisterClientHistoryCleanupSystem,
                   RegisterClientHistoryWriterSystems, RegisterFastForwardSystems,
                   RegisterGameStateClientSystem, RegisterInputSerializerSystem, RegisterLateDestroySystem,
                   RegisterLocalBallSystem, RegisterPlayerRemoteStateProcessSystem,
                   RegisterStateDeserializerSystems);
  AddSystem<PlayerCounterSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerCounterSystem>(
        build.Contexts, [analytics = build.Services.Get<IGameplayAnalytics>()](int32_t players) {
          analytics->ReportMoreThanTwoPlayersInMatch(players);
        });
  });
}

}  // namespace match
