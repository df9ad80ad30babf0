#include "match/netcode/server/netcode_server_systems.h"

#include "match/model/input_kinds.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/server/ball_state_watcher_system.h"
#include "match/netcode/server/input_ack_system.h"
#include "match/netcode/server/input_server_system.h"
#include "match/netcode/server/latency_check_system.h"
#include "match/netcode/server/resync_game_state_system.h"
#include "match/netcode/server/server_cheats.h"
#include "match/netcode/server/server_cheats_handler_system.h"
#include "match/netcode/server/server_input_config.h"
#include "match/netcode/server/server_input_handler_system.h"
#include "match/netcode/server/server_input_history_writer_system.h"
#include "match/netcode/server/spectator_join_system.h"
#include "match/netcode/server/state_serializer_systems.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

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

void RegisterInputHistory(SystemRegistry& registry) {
  ForEachInputKind([&](auto kind) {
    static const std::string id = "Server" + std::string(kind.ComponentName) + "HistoryWriterSystem";
    registry.Add(id, [kind](MatchBuild& build) {
      return std::make_shared<ServerInputHistoryWriterSystem>(build.Contexts, kind.Input, kind.Record);
    });
  });
}

ServerInputConfig InputConfigOf(const MatchBuild& build) {
  const auto config = build.Services.Find<ServerInputConfig>();
  return config ? *config : ServerInputConfig();
}

// Matches without participants, such as those of bots among themselves, do without. `more` says what else the
// system is made from.
template <class System, class... More>
void AddRelaySystem(SystemRegistry& registry, More... more) {
  AddSystem<System>(registry, [=](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    const auto relay = build.Services.Find<IMatchRelay>();
    return relay ? std::make_shared<System>(build.Contexts, relay, more(build)...) : nullptr;
  });
}

}  // namespace

void RegisterNetcodeServerSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  RegisterInputHistory(registry);
  AddSystem<InputServerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<InputServerSystem>(build.Contexts, InputConfigOf(build),
                                               build.Config->BoostersConfig);
  });
  AddSystem<ServerCheatsHandlerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto cheats = build.Services.Find<ServerCheats>();
    if (!cheats) return nullptr;
    return std::make_shared<ServerCheatsHandlerSystem>(build.Contexts, std::move(cheats), build.Config);
  });
  AddSystem<InputAckSystem>(registry);
  AddSystem<BallStateWatcherSystem>(registry);

  AddRelaySystem<ServerInputHandlerSystem>(registry, InputConfigOf);
  AddRelaySystem<LatencyCheckSystem>(registry, [](const MatchBuild& build) { return *build.RemoteConfig; });
  AddRelaySystem<SpectatorJoinSystem>(registry);
  AddRelaySystem<ResyncGameStateSystem>(registry);
  AddRelaySystem<BallStateSerializerSystem>(registry);
  AddRelaySystem<PlayerStateSerializerSystem>(registry);
  AddRelaySystem<GameStateSerializerSystem>(registry);
  AddRelaySystem<EmojiSerializerSystem>(registry);
}

}  // namespace match
