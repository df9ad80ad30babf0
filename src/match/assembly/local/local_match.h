#pragma once

#include "match/assembly/client/client_match.h"
#include "match/assembly/local/local_gameplay_match_router.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
class ItemConfigCollection;
class MetagameTourConfigs;
}  // namespace metagame

namespace match {

class ContentReader;
class LocalGameClient;

// What local matches share, loaded once per process.
struct LocalMatchContent {
  static LocalMatchContent Load(
      const std::filesystem::path& content,
      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration = nullptr);

  ServerMatchContent Server;
  std::shared_ptr<const metagame::ItemConfigCollection> Items;
  std::shared_ptr<const metagame::MetagameTourConfigs> Tours;
};

// A match that needs no network: a whole match server in the player's process, the player's connection to it
// over a loopback, and the bots. It runs with the engine's frames. Destroying it cancels the match.
//
//   auto match = CreateLocalMatch(content, std::move(options));
//   match->Connect([=](const MatchData& data) {
//     ClientMatch::Settings settings = match->ClientSettings(data);  // and whatever shows the match
//     handler = core::Make<MatchHandler>(factory.CreateClientMatch(std::move(settings)), surroundings);
//   });
class LocalMatch final : public core::Object {
 public:
  // The player is P1 and a bot is P2; in a replay, the player only watches. If `report` is null,
  // OfflineMatchResults is used.
  LocalMatch(const ServerMatchContent& content, ServerMatch::Settings settings, LocalMatchReport report);
  ~LocalMatch() override;

  // `prepared` gets the match from the server and must create the client's side. Then the match starts.
  void Connect(std::function<void(const MatchData&)> prepared);
  void Run();  // for a client that joins as it would online; its SendReadyForMatch starts the match
  ClientMatch::Settings ClientSettings(const MatchData& match) const;

  const std::shared_ptr<GameplayClient>& Client() const { return _client; }
  const std::shared_ptr<GameplayMatchServer>& Server() const { return _server; }

 private:
  void RunPass();

  const GameplayRemoteConfig _remoteConfig;
  const TerrainType _terrain;
  const bool _isReplay;
  // Messages for the next pass. The client may outlive this match; from then on, its messages are dropped.
  const std::shared_ptr<std::vector<std::function<void()>>> _later;
  std::shared_ptr<Loopback> _loopback;
  std::shared_ptr<LocalGameplayMatchRouter> _router;
  std::shared_ptr<GameplayMatchServer> _server;
  std::shared_ptr<GameplayClient> _client;
  core::Connection _pass;
};

}  // namespace match
