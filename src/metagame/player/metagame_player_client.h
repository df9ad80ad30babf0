#pragma once

#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// The player's requests about their own account.
class MetagamePlayerClient {
 public:
  struct Answer {
    // Empty objects if the back end sends none. `match` is one that is still running.
    json::Value player, match;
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

  // Returns false if the back end rejects the name. Only the first changes are free.
  core::Task<bool> ChangePlayerName(std::string name, bool useGems);
  // Takes a name from the device or a login provider, unless the player has already chosen one.
  void SetupPlayerName(std::string_view candidateName);
  core::Task<> DeleteAccountRequest(MetagameSyncProviderType providerType, const std::string& providerToken);

  core::Task<bool> CheckVersionAsync();  // true if there is a newer version of the game; false after an error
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
