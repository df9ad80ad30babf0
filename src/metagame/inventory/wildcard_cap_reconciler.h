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
  // Wildcards above their cap have become copies of a card or coins. Whoever has added them all to the
  // boosters corrects it with the back end's reports, by booster. Some count the coins themselves.
  static void Reconcile(std::span<const std::pair<std::string, WildcardCapResult>> results,
                        PlayerBoosterInventoryCache& boosters, IPlayerInventoryCache& inventory,
                        IMetagamePlayerCache& player, bool creditConvertedGold);
};

// The card on which a player should spend wildcards of which he can't hold more.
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

  // Null: none is needed. The preferred character may be empty.
  std::optional<WildcardCapDeferredNudge> TryFindChampionNudge(const std::string& preferredCharacterId) const;
  // Of the gear's rarities, for a type of card that the deck has.
  std::optional<WildcardCapDeferredNudge> TryFindDeferredNudge(ItemRarity rarity, const Deck& deck) const;

  // The best card of a rarity to spend wildcards on; null: none. Those of the deck come first, then those that
  // need the fewest.
  const ItemConfig* TryFindEligibleCard(ItemRarity rarity, const Deck* deck) const;
  static bool IsEligibleToReceiveWildcards(const ItemConfig& item, const PlayerItemInfo& info);
  int32_t CountOwnedOfRarity(ItemRarity rarity) const;  // of the cards that its wildcards are spent on

 private:
  std::optional<WildcardCapDeferredNudge> NudgeTo(const ItemConfig* target, ItemRarity rarity) const;

  const PlayerInventoryCache& _inventory;
  const PlayerBoosterInventoryCache& _boosters;
  const ItemConfigCollection& _items;
  const configuration::IRuntimeConfiguration& _configuration;
};

}  // namespace metagame
