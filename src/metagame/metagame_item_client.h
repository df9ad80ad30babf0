#pragma once

#include "engine/core/task.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "net/metagame/request_lanes.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// What the player does with cards, decks and boosters. The caches change at once. If the back end refuses,
// the task fails, but the caches keep the change until the next login. Changes that decks don't allow throw,
// and nothing has changed. If no deck is given, the active one is meant.
class MetagameItemClient {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<const MetagameCacheCollection> caches;
    std::shared_ptr<const ItemConfigCollection> items;
    std::shared_ptr<analytics::RudaraAnalytics> analytics;
  };
  explicit MetagameItemClient(Services services) : _services(std::move(services)) {}

  // Decks. `location` is the screen, for analytics. `isAutomatic` means that the player didn't choose the
  // card.
  core::Task<> EquipItem(const std::string& itemId, std::string_view location,
                         std::optional<int32_t> deckId = {}, bool isAutomatic = false);
  core::Task<> EquipSkin(const std::string& skinId, std::string_view location,
                         std::optional<int32_t> deckId = {});
  core::Task<> CopyDeck(std::span<const std::string> itemIds, int32_t deckId, std::string_view location);
  core::Task<> EquipDeck(int32_t deckId);   // also selects the character's form, if there are two
  core::Task<> SelectDeck(int32_t deckId);  // for its character, even if that isn't the active one
  core::Task<> PersistCharacterDecks(const std::string& characterId, std::span<const int32_t> deckIds);
  core::Task<bool> ChangeDeckName(int32_t deckId, std::string newName);  // false if the name isn't allowed
  core::Task<> SelectCharacterForm(const std::string& characterId, const std::string& formId);
  core::Task<> ChangeStarChampion(const std::string& championId);
  core::Task<> LoadInventory();  // after the back end has added something by itself

  // Cards.
  core::Task<> UpgradeItem(const std::string& itemId, bool useGems);  // `useGems`: gems replace missing coins
  core::Task<> MarkItemAsSeen(const std::string& itemId);
  void MarkManyItemsAsSeen(std::span<const std::string> itemIds);
  core::Task<> DismissPurchaseWithGemsBadge(const std::string& itemId);
  core::Task<> MarkItemFavorite(const std::string& itemId);
  core::Task<> UnmarkItemFavorite(const std::string& itemId);

  // Boosters. EquipBooster changes the cache only after the answer.
  core::Task<> EquipBooster(std::string boosterId, bool isEquipped);
  core::Task<> BuyItemWithWildcard(std::string itemId, int32_t amount);

 private:
  core::Task<> Ask(const std::string& route, const json::Value& parameters) const;
  json::Value OfDeck(int32_t deckId) const;
  void RequireOpen(int32_t deckId) const;
  void ReportEquipped(const std::string& itemId, std::string_view location, bool isAutomatic,
                      int32_t deckId) const;

  const Services _services;
};

}  // namespace metagame
