#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// What the player asks about himself.
class MetagamePlayerClient {
 public:
  struct Answer {
    json::Value player, match;  // empty objects where the server says nothing; a match that still runs
  };

  MetagamePlayerClient(std::shared_ptr<net::IMetagameClient> client,
                       std::shared_ptr<net::IMetagameClientQueue> queue,
                       std::shared_ptr<MetagamePlayerCache> playerCache,
                       std::shared_ptr<const configuration::IRuntimeConfiguration> configuration,
                       std::shared_ptr<MetagameVersionConfig> versionConfig)
      : _client(std::move(client)),
        _queue(std::move(queue)),
        _playerCache(std::move(playerCache)),
        _configuration(std::move(configuration)),
        _versionConfig(std::move(versionConfig)) {}

  core::Task<Answer> UpdatePlayer(
      const metagame::Player& player,
      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> startupLoadingTimeAnalytics =
          std::make_shared<foundation::NullStartupLoadingTimeAnalytics>());

  // Ends with false when the server doesn't take the name. Later changes cost gems.
  core::Task<bool> ChangePlayerName(std::string name, bool useGems);
  // A name that the device or a login provider knows, unless the player has chosen one.
  void SetupPlayerName(std::string_view candidateName);
  core::Task<> DeleteAccountRequest(MetagameSyncProviderType providerType, const std::string& providerToken);

  core::Task<bool> CheckVersionAsync();  // true: a newer game is there
  core::Task<> CheckVersionAndFillConfigAsync();

  void SendLatencyAnalytics(const std::string& matchId, const std::string& matchRegion,
                            std::span<const int16_t> latencySamples, int32_t periodInMilliseconds);
  void TrackLoading(bool loadingStarted, bool loadingInterrupted);

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerCache> _playerCache;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const std::shared_ptr<MetagameVersionConfig> _versionConfig;
};

}  // namespace metagame
