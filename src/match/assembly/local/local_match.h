#pragma once

#include "match/assembly/local/local_gameplay_match_router.h"
#include "match/netcode/client/gameplay_client.h"

namespace metagame {
class ItemConfigCollection;
class MetagameTourConfigs;
}  // namespace metagame

namespace match {

class ContentReader;
class LocalGameClient;

// What local matches share, loaded once a process.
struct LocalMatchContent {
  static LocalMatchContent Load(const std::filesystem::path& content);

  ServerMatchContent Server;
  std::shared_ptr<SystemRegistry> ClientSystems;  // presentation adds its own before the first match
  std::shared_ptr<const metagame::ItemConfigCollection> Items;
  std::shared_ptr<const metagame::MetagameTourConfigs> Tours;
  std::shared_ptr<const ContentReader> BotLevels;
};

// A match that needs no network: a whole match server in the player's process, the player's connection to it
// over a loopback, and the bots. It runs with the engine's frames until it is destroyed, which leaves it.
//
//   auto match = core::Make<LocalMatch>(content, std::move(settings));
//   match->Connect([=](const MatchData& data) { ... });  // make the client's side; then the match starts
class LocalMatch final : public core::Object {
 public:
  struct Settings {
    MatchData Match;               // with the player as P1 and the bot as P2
    std::vector<BotProfile> Bots;  // how the bot plays
    TerrainType Terrain = TerrainType::Hard;
    GameplayRemoteConfig RemoteConfig = GameplayRemoteConfig::FromPreferences();
    LocalMatchReport Report;  // none: OfflineMatchResults
  };
  LocalMatch(const LocalMatchContent& content, Settings settings);

  // `prepared` gets the match as the server told it. It makes the client's world.
  void Connect(std::function<void(const MatchData&)> prepared);

  const std::shared_ptr<GameplayClient>& Client() const { return _client; }
  const std::shared_ptr<GameplayMatchServer>& Server() const { return _server; }
  const GameplayRemoteConfig& RemoteConfig() const { return _remoteConfig; }
  TerrainType Terrain() const { return _terrain; }

 private:
  void RunPass();

  const GameplayRemoteConfig _remoteConfig;
  const TerrainType _terrain;
  std::vector<std::function<void()>> _later;  // for the next pass
  std::shared_ptr<Loopback> _loopback;
  std::shared_ptr<LocalGameplayMatchRouter> _router;
  std::shared_ptr<GameplayMatchServer> _server;
  std::shared_ptr<GameplayClient> _client;
  core::Connection _pass;
};

}  // namespace match
