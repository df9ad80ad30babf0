#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"
#include "metagame/caches/player_cache.h"

namespace json {
class Value;
}

namespace metagame {

struct MetagameCheerUpBagConfig;

// A member's request to the others to make a bag open sooner.
struct CheerUpRequestFullInfo {
  std::string Id, PlayerPublicId, PlayerName;
  int32_t Slot = 0;  // the bag's place
  std::string Type, Tour;
  int32_t CheerUpsReceived = 0;
  bool CheeredUp = false;               // by the local player
  core::DateTime CreatedAt, ExpiresAt;  // it expires when the bag opens

  static CheerUpRequestFullInfo Read(const json::Value& data);
};

// The part of a request that changes.
struct CheerUpRequestSummary {
  std::string Id;
  int32_t CheerUpsReceived = 0;
  core::DateTime ExpiresAt;

  static std::vector<CheerUpRequestSummary> ReadAll(const json::Value& requests);
};

// The open requests in the player's club, including the player's own.
class MetagameCheerUpBagCache final : public MetagameCache<MetagameCheerUpBagCache> {
 public:
  using Requests = core::OrderedMap<std::string, CheerUpRequestFullInfo>;  // by id, the newest last

  MetagameCheerUpBagCache(std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                          std::shared_ptr<const MetagameCheerUpBagConfig> cheerUpBagConfig)
      : _playerCache(std::move(playerCache)), _cheerUpBagConfig(std::move(cheerUpBagConfig)) {}

  const Requests& CheerUpRequests() const { return _requests; }
  const CheerUpRequestFullInfo* OwnCheerUpRequest() const;  // null if there is none
  std::vector<const CheerUpRequestFullInfo*> RequestsToCheerUp() const;
  bool AnyRequestToCheerUp() const { return !RequestsToCheerUp().empty(); }

  void UpdateCache(const json::Value& answer);  // `answer` lists all requests
  void AddRequest(CheerUpRequestFullInfo request);
  void UpdateRequests(std::span<const CheerUpRequestSummary> summaries);
  void DeleteRequest(std::string_view id);
  void CheerUpRequest(std::string_view id);  // the player has cheered
  void CheerUpAllRequests();
  core::Event<> RequestCountChanged;

 private:
  bool IsOwn(const CheerUpRequestFullInfo& request) const {
    return request.PlayerPublicId == _playerCache->PublicId();
  }

  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  const std::shared_ptr<const MetagameCheerUpBagConfig> _cheerUpBagConfig;
  Requests _requests;
};

struct CheerUpErrorCodeParser {
  static std::string_view CodeToLocalizationKey(std::string_view code);
};

}  // namespace metagame
