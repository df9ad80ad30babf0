#pragma once

#include "engine/core/services.h"
#include "match/assembly/data/match_data.h"
#include "match/assembly/factory/server_systems.h"
#include "match/assembly/loops/server_game_loop.h"
#include "match/netcode/server/server_input_config.h"
#include "match/rules/bot/bot_config.h"
#include "match/simulation/config/court_sides.h"
#include "match/simulation/config/gameplay_remote_config.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

class BotCourtCoverageProperties;
struct GameplayContent;

// What all server matches of a process share.
struct ServerMatchContent {
  // If `configuration` is null, uses the one that is shipped.
  static ServerMatchContent Load(
      const std::filesystem::path& content,
      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration = nullptr);

  std::shared_ptr<const GameplayContent> Gameplay;
  std::shared_ptr<const BotCourtCoverageProperties> BotAreas;
  std::shared_ptr<const metagame::MetagameConfigCollection> Configs;
  std::shared_ptr<const SystemRegistry> Systems;
};

// A match that shows nothing: its world and the loop that steps it. Nothing runs until the loop is started.
class ServerMatch {
 public:
  struct Settings {
    MatchData Match;
    std::vector<BotProfile> Bots;
    GameplayRemoteConfig RemoteConfig;
    ServerInputConfig InputConfig;
    TerrainType Terrain = TerrainType::Hard;
    ServerMatchKind Kind = ServerMatchKind::Tour;
    core::Services Services;  // the match server, and what replays need
  };
  ServerMatch(const ServerMatchContent& content, Settings settings);

  const MatchData& Match() const { return _match; }
  RudaraContexts& Contexts() const { return *_contexts; }
  ServerGameLoop& Loop() const { return *_loop; }

  // Applies the attributes of the string that a player has changed to.
  void ReplaceProfile(PlayerGameplayProfile profile);

 private:
  void CreatePlayers(const metagame::MetagameConfigCollection& configs, MatchBuild& build,
                     std::span<const BotProfile> bots, int32_t firstTick);

  MatchData _match;
  std::shared_ptr<const GameplayContent> _content;
  std::shared_ptr<RudaraContexts> _contexts;
  std::shared_ptr<ServerGameLoop> _loop;
};

}  // namespace match
