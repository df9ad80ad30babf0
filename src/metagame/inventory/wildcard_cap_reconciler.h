#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/rewards/wildcard_cap.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class Deck;
class IMetagamePlayerCache;
class IPlayerInventoryCache;
class ItemConfig;
class ItemConfigCollection;
class PlayerBoosterInventoryCache;
class PlayerInventoryCache;
struct PlayerItemInfo;

struct WildcardCapReconciler {
  // Corrects the caches after all granted wildcards were added to the boosters. `results` are the back end's
  // reports, by booster: wildcards above their cap have become copies of a card or coins.
  // `creditConvertedGold` is false if the caller credits these coins.
  static void Reconcile(std::span<const std::pair<std::string, WildcardCapResult>> results,
                        PlayerBoosterInventoryCache& boosters, IPlayerInventoryCache& inventory,
                        IMetagamePlayerCache& player, bool creditConvertedGold);
};

// A card on which the player should spend wildcards that have reached their cap.
struct WildcardCapDeferredNudge {
  ItemRarity Rarity = ItemRarity::UNKNOWN;
  std::string BoosterId;
  int32_t WalletAmount = 0, Cap = 0;
  std::string ItemId;
  metagame::ItemType ItemType = ItemType::CHARACTER;
};

class WildcardCapNudgeEvaluator {
 public:
  WildcardCapNudgeEvaluator(const PlayerInventoryCache& inventory,
                            const PlayerBoosterInventoryCache& boosters, const ItemConfigCollection& items,
                            const configuration::IRuntimeConfiguration& configuration)
      : _inventory(inventory), _boosters(boosters), _items(items), _configuration(configuration) {}

  // Nullopt if there is no need to spend wildcards. `preferredCharacterId` may be empty.
  std::optional<WildcardCapDeferredNudge> TryFindChampionNudge(const std::string& preferredCharacterId) const;
  // Finds gear, never champions. Ignores types of cards that the deck lacks.
  std::optional<WildcardCapDeferredNudge> TryFindDeferredNudge(ItemRarity rarity, const Deck& deck) const;

  // The best card of a rarity to spend wildcards on; null if there is none. Prefers cards in the deck, then
  // those that need the fewest wildcards.
  const ItemConfig* TryFindEligibleCard(ItemRarity rarity, const Deck* deck) const;
  static bool IsEligibleToReceiveWildcards(const ItemConfig& item, const PlayerItemInfo& info);
  int32_t CountOwnedOfRarity(ItemRarity rarity) const;  // only cards that wildcards of this rarity are for

 private:
  std::optional<WildcardCapDeferredNudge> NudgeTo(const ItemConfig* target, ItemRarity rarity) const;

  const PlayerInventoryCache& _inventory;
  const PlayerBoosterInventoryCache& _boosters;
  const ItemConfigCollection& _items;
  const configuration::IRuntimeConfiguration& _configuration;
};

}  // namespace metagame
