#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/consumables_cell.h"
#include "ui/screens/shop/rookie_strings.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

namespace {

const std::string kRookieString(metagame::ItemConfigCollection::ROOKIE_STRING_ID);

// Returns the strings sold in packs. Beginners' strings come first if the player runs short of them.
std::vector<ShopConsumableGoods> StringsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  const metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const configuration::RemoteConfiguration& remote = services->Configuration->RemoteConfiguration();
  const int32_t few = remote.NylonStringsThreshold;
  const bool showsSkills = remote.ShowStringSkillsInConsumableCard;
  std::vector<ShopConsumableGoods> infos;
  for (const metagame::ItemConfig* item :
       services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING)) {
    const bool isUnlimited = inventory.IsUnlimited(item->Id);
    const int32_t owned = inventory.GetCopiesOwned(item->Id);
    if (services->Caches->PlayerShopCache->GetConsumablePacks(item->Id).empty()) continue;
    if (item->Id == kRookieString && (isUnlimited || owned >= few)) continue;
    infos.push_back({.ItemId = item->Id,
                     .Title = services->ItemAssets->GetItemName(item->Id),
                     .Sprite = services->ItemAssets->GetStringIconSpritePromise(item->Id),
                     .Quantity = owned,
                     .IsUnlimited = isUnlimited,
                     .Skills = showsSkills
                                   ? services->ItemAttributeFactory->GetConsumableRelevantAttributes(*item)
                                   : ItemAttributes()});
  }
  std::ranges::stable_partition(infos, [](const auto& info) { return info.ItemId == kRookieString; });
  return infos;
}

// Beginners' strings are sold in packs of a single size.
void OpenRookieStrings(const ShopRef& shop) {
  const HubRef& hub = shop->Hub;
  const ShopConsumableInfo pack = GetConsumablesInfo(hub->Services, kRookieString).front();
  const auto popup =
      CreateShopBuyRookieConsumableLimitedViewController(hub->Services, pack.Quantity, pack.Price);
  using Popup = ShopBuyRookieConsumableLimitedViewController;
  popup->TView().Own(popup->BuyClicked.Add([hub, pack, popup = core::Ref<Popup>(popup)] {
    const auto bought = [hub, popup] {
      popup->UpdateInformation(hub->Services->Caches->PlayerInventoryCache->GetCopiesOwned(kRookieString));
      popup->PlayBuyAnimation([popup] {
        if (popup) popup->Close();
      });
    };
    BuyConsumable(popup, hub->Services, hub->Wallet, kRookieString, pack, ShopContext::Location, bought)
        .Forget();
  }));
  hub->Hub->PresentViewController(popup);
}

void Open(const ShopRef& shop, const std::string& itemId) {
  if (itemId == kRookieString) return OpenRookieStrings(shop);
  const HubRef& hub = shop->Hub;
  hub->Hub->PresentViewController(CreateConsumableInfoViewController(
      hub->Services, hub->Wallet, {.ItemId = itemId, .Location = ShopContext::Location}));
}

}  // namespace

ShopSectionPlans PlanStrings(const ShopRef& shop) {
  if (StringsForSale(*shop).empty()) return {};
  return {PlanGrid<ShopConsumableGoodsCell>(
      shop, {.Title = Localizer::Localize("shop_section_strings_title")},
      {.Name = "ShopConsumablesView",
       .GetCellsInfo = StringsForSale,
       .Clicked = [shop](const ShopConsumableGoods& string, ShopConsumableGoodsCell&, core::Vector2) {
         Open(shop, string.ItemId);
       }})};
}

}  // namespace ui
