#pragma once

#include "engine/core/task.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "net/metagame/request_lanes.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// What the player does with his cards, decks and boosters. The caches change at once. They stay so when the back
// end refuses, until the next login; the task tells who wants to know. What it would surely refuse, since decks don't
// allow it, is an error, and nothing has changed. Wherever no deck is named, it is the active one.
class MetagameItemClient {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<const MetagameCacheCollection> caches;
    std::shared_ptr<const ItemConfigCollection> items;
    std::shared_ptr<analytics::RudaraAnalytics> analytics;
  };
  explicit MetagameItemClient(Services services) : _services(std::move(services)) {}

  // Decks. The location is the screen, for the analytics; nobody chose what was equipped automatically.
  core::Task<> EquipItem(const std::string& itemId, std::string_view location,
                         std::optional<int32_t> deckId = {}, bool isAutomatic = false);
  core::Task<> EquipSkin(const std::string& skinId, std::string_view location,
                         std::optional<int32_t> deckId = {});
  core::Task<> CopyDeck(std::span<const std::string> itemIds, int32_t deckId, std::string_view location);
  core::Task<> EquipDeck(int32_t deckId);   // also chooses the form of a champion who has two
  core::Task<> SelectDeck(int32_t deckId);  // its character's, whether or not he plays
  core::Task<> PersistCharacterDecks(const std::string& characterId, std::span<const int32_t> deckIds);
  core::Task<bool> ChangeDeckName(int32_t deckId, std::string newName);  // false: the name isn't allowed
  core::Task<> SelectCharacterForm(const std::string& characterId, const std::string& formId);
  core::Task<> ChangeStarChampion(const std::string& championId);
  core::Task<> LoadInventory();  // after the back end has added something by itself

  // Cards.
  core::Task<> UpgradeItem(const std::string& itemId, bool useGems);  // gems in place of coins that he lacks
  core::Task<> MarkItemAsSeen(const std::string& itemId);
  void MarkManyItemsAsSeen(std::span<const std::string> itemIds);
  core::Task<> DismissPurchaseWithGemsBadge(const std::string& itemId);
  core::Task<> MarkItemFavorite(const std::string& itemId);
  core::Task<> UnmarkItemFavorite(const std::string& itemId);

  // Boosters. This one is equipped once the back end has agreed.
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
