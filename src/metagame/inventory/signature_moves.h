#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/model/items/metagame_signature_moves_config.h"
#include "metagame/model/rewards/reward_base.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

class PlayerBoosterInventoryCache;
class PlayerInventoryCache;

// The signature moves that the player has. Both forms of a move count as one, under the primary id.
class MetagameSignatureMoveCache final : public MetagameCache<MetagameSignatureMoveCache> {
 public:
  using Moves = core::OrderedMap<std::string, PlayerSignatureMove>;

  explicit MetagameSignatureMoveCache(std::shared_ptr<const MetagameSignatureMovesConfig> config)
      : _config(std::move(config)) {}

  void UpdateCache(const json::Value& section);  // {"signatureMoves": …}; after an error nothing has changed

  const Moves& GetPlayerSignatureMoves() const { return _moves; }
  bool HasAnySignatureMove() const { return !_moves.empty(); }
  bool HasSignatureMove(std::string_view id) const { return GetSignatureMoveLevel(id) >= 0; }
  int32_t GetSignatureMoveLevel(std::string_view id) const;  // -1: not owned

  // Adds the move if it is new. Otherwise its level rises, up to the highest. Doesn't notify observers.
  void IncreaseSignatureMoveLevel(std::string_view id);

 private:
  const std::shared_ptr<const MetagameSignatureMovesConfig> _config;
  Moves _moves;
};

// Upgrades signature moves with shards. Returns the rewards, which are credited. The list is empty after a
// failure, which is logged.
class MetagameSignatureMoveClient final {
 public:
  MetagameSignatureMoveClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                              std::shared_ptr<PlayerInventoryCache> inventory,
                              std::shared_ptr<PlayerBoosterInventoryCache> boosters,
                              std::shared_ptr<const MetagameSignatureMovesConfig> config,
                              std::shared_ptr<const IRewardClaimer> rewards)
      : _services{std::move(queue), std::move(inventory), std::move(boosters), std::move(config),
                  std::move(rewards)} {}

  core::Task<RewardList> UpgradeAll();  // all that are available; doesn't use wild shards
  core::Task<RewardList> Upgrade(std::string signatureMoveId, bool withWildShards = true);

 private:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<PlayerInventoryCache> inventory;
    std::shared_ptr<PlayerBoosterInventoryCache> boosters;
    std::shared_ptr<const MetagameSignatureMovesConfig> config;
    std::shared_ptr<const IRewardClaimer> rewards;
  };
  static core::Task<json::Value> Request(const Services& services, const std::vector<std::string>& ids,
                                         bool characterShardsOnly);
  static RewardList Apply(const Services& services, const json::Value& answer,
                          const std::vector<std::string>& requested);

  const Services _services;
};

}  // namespace metagame
