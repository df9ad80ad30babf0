/*
 * Puts together the server side of the netcode: it first registers named features, which list
 * their systems by name, and then calls the function of each system or group of systems. The two
 * lists are separate, so a system can be registered here without being named in a feature, as with
 * LatencyCheckSystem.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

namespace {

// An entry holds an identifier, a readable title and the names of its systems. The names are plain
// strings, so the compiler does not notice when a class is renamed and its entry is not.
const FeatureOrder kFeatures[] = {
    {"ServerInputHistoryWriterSystems",
     "Server Input History Writer Systems",
     {"ServerMoveInputHistoryWriterSystem", "ServerStrokeInputHistoryWriterSystem",
      "ServerThrowInputHistoryWriterSystem", "ServerReceiveBallInputHistoryWriterSystem",
      "ServerTimeToOpponentStrikeInputHistoryWriterSystem", "ServerEmojiInputHistoryWriterSystem",
      "ServerBoosterInputHistoryWriterSystem", "ServerForfeitInputHistoryWriterSystem",
      "ServerNoStrokeInputHistoryWriterSystem"}},
    {"ResyncSystems", "Server Resync Systems", {"ResyncGameStateSystem"}},
    {"ServerSerializerSystems",
     "Server Serializer Systems",
     {"BallStateSerializerSystem", "PlayerStateSerializerSystem", "GameStateSerializerSystem"}},
};

}  // namespace

void RegisterNetcodeServerSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(registry, RegisterBallStateWatcherSystem, RegisterInputAckSystem,
                   RegisterInputServerSystem, RegisterLatencyCheckSystem, RegisterResyncGameStateSystem,
                   RegisterServerCheatsHandlerSystem, RegisterServerInputHandlerSystem,
                   RegisterServerInputHistoryWriterSystem, RegisterSpectatorJoinSystem,
                   RegisterStateSerializerSystems);
}

}  // namespace match
