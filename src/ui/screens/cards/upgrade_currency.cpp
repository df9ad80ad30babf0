/*
 * Gathers what the player owns, and what the configuration and the shop allow, into the data that
 * the wildcard views display. The variant for cards reads the level, copies, gems and wildcards
 * from the caches, while the one for strings needs just a booster count and a switch.
 */
#include "ui/screens/cards/upgrade_currency.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"

namespace ui {

// Returns nullopt if the player never had this booster.
static std::optional<int32_t> CountOf(const metagame::PlayerBoosterInventoryCache& boosters,
                                      std::string_view id) {
  // A booster that is listed with a quantity of 0 gives 0, which callers can tell from one that
  // isn't listed.
  const auto found = boosters.PlayerBoosters().find(id);
  return found == boosters.PlayerBoosters().end() ? std::nullopt : std::optional(found->second.Quantity);
}

UpgradeCurrencyViewData CreateUpgradeCurrencyViewData(const Services& services, const std::string& itemId) {
  const metagame::ItemConfig& item = services->Configs->ItemsConfig->GetItemConfig(itemId);
  const metagame::ItemRarity rarity = item.MetagameInfo.Rarity;
  // The item has to be in the inventory here. UpgradeButtons::Show looks it up first and leaves
  // early if it is gone.
  const metagame::PlayerItemInfo& card = *services->Caches->PlayerInventoryCache->Inventory().at(itemId);
  const std::string wildcard(
      services->Caches->PlayerBoosterInventoryCache->GetWildcardBoosterIdByItemId(itemId));

  UpgradeCurrencyViewData data = UpgradeCurrencyViewData::Create(
      item,
      {.Level = card.Level,
       .CopiesOwned = card.CopiesOwned,
       .Gems = services->Caches->PlayerCache->HardCurrency(),
       .Wildcards = CountOf(*services->Caches->PlayerBoosterInventoryCache, wildcard)},
      [&](int32_t copies) {
        // The price depends on the number of copies and the rarity, not on the card itself. The
        // function captures locals by reference, so it may be called only while this function
        // runs.
        return services->Caches->PlayerShopCache->Stock().MissingCards.GetTotalMissingCardsGemCostByRarity(
            copies, rarity);
      },
      services->Configuration->RemoteConfiguration().WildcardsConfiguration.GetCap(core::Name(rarity)));
  // Without a wildcard id there is nothing to look up, so the sprite and the name stay as Create
  // left them.
  if (wildcard.empty()) return data;
  data.WildcardSprite = services->ItemAssets->GetBoosterSprite(wildcard, false);
  data.WildcardName = services->ItemAssets->GetItemName(wildcard);
  return data;
}

UpgradeCurrencyViewData CreateUpgradeCurrencyViewDataForStrings(const Services& services) {
  return UpgradeCurrencyViewData::CreateForStrings(
      CountOf(*services->Caches->PlayerBoosterInventoryCache, StringWildcardBoosterId),
      !services->Configuration->RemoteConfiguration().WildcardsConfiguration.AllowedStrings.empty());
}

}  // namespace ui
