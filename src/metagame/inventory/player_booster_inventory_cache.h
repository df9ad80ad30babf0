#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/caches/metagame_cache.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/rewards/wildcard_cap.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class Deck;
class IMetagameLifetimeEvents;
class ItemConfigCollection;

// The player's boosters: energy drinks, wildcards that stand for any card of a rarity, shards of signature
// moves. One of each type can be equipped.
class PlayerBoosterInventoryCache final : public MetagameCache<PlayerBoosterInventoryCache> {
 public:
  using Boosters = core::OrderedMap<std::string, BoosterInfo>;
  using Amounts = core::OrderedMap<std::string, int32_t>;

  PlayerBoosterInventoryCache(std::shared_ptr<const MetagameBoostersConfig> boostersConfig,
                              std::shared_ptr<const ItemConfigCollection> itemsConfig)
      : _boostersConfig(std::move(boostersConfig)), _itemsConfig(std::move(itemsConfig)) {}

  void UpdateCache(const json::Value& inventory);     // {"boosters": …}; after an error nothing has changed
  void UpdateCache(const Amounts& consumedBoosters);  // subtracts these amounts

  const Boosters& PlayerBoosters() const { return _playerBoosters; }
  BoosterInfo operator[](const std::string& boosterId) const;     // with quantity 0 if the player has none
  const BoosterInfo* GetBoosterEquipped(BoosterType type) const;  // null if there is none

  // The amount never falls below 0. Returns null if there is no such booster.
  const BoosterInfo* IncreaseBoosterAmount(const std::string& boosterId, int32_t quantity);
  void SetBoosterAmount(const std::string& boosterId, int32_t amount);  // doesn't notify observers
  void UpdateEquippedBooster(const std::string& boosterId, bool isEquipped);

  // The wildcard that can be spent on a card. Empty if there is none.
  std::string_view GetWildcardBoosterIdByItemId(std::string_view itemId) const;

  // Wildcards have a cap. The home screen asks players to spend some, once for each rarity that reached it.
  core::Event<> WildcardCapReached;
  std::vector<WildcardCapNudgeRequest> PendingWildcardCapNudges;
  void ReportWildcardCapReached(const std::string& boosterId, const WildcardCapResult& result);

 private:
  const std::shared_ptr<const MetagameBoostersConfig> _boostersConfig;
  const std::shared_ptr<const ItemConfigCollection> _itemsConfig;
  Boosters _playerBoosters;
};

struct DeckBoosters {
  // Fills each of the deck's places for boosters with the equipped booster of its type. If none is equipped,
  // takes the type's first booster, even if the player has none of it.
  static void Populate(Deck& deck, const PlayerBoosterInventoryCache& boosters,
                       const MetagameBoostersConfig& boostersConfig);
};

// Announces each type of booster once, when the player's tours have unlocked it.
class BoostersLifetimeEvents {
 public:
  BoostersLifetimeEvents(std::shared_ptr<const MetagameBoostersConfig> boostersConfig,
                         std::shared_ptr<const MetagameTourConfigs> tourConfig,
                         std::shared_ptr<IMetagameLifetimeEvents> lifetimeEvents,
                         std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _boostersConfig(std::move(boostersConfig)),
        _tourConfig(std::move(tourConfig)),
        _lifetimeEvents(std::move(lifetimeEvents)),
        _configuration(std::move(configuration)) {}

  // Returns the next one to announce, or null.
  const BoosterConfig* HasBoosterToUnlock(int32_t highestUnlockedTour) const;
  bool HasSeen(const BoosterConfig& booster) const;
  void MarkBoosterSeen(const BoosterConfig& booster);

 private:
  const std::shared_ptr<const MetagameBoostersConfig> _boostersConfig;
  const std::shared_ptr<const MetagameTourConfigs> _tourConfig;
  const std::shared_ptr<IMetagameLifetimeEvents> _lifetimeEvents;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
};

}  // namespace metagame
