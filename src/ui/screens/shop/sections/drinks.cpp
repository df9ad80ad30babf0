/*
 * Plans the shop's section of energy drinks, with one cell for each booster and not for each pack.
 * IsSold is the gate for the whole section, and DrinksForSale builds the cells from the packs in
 * stock. A tap on an open drink shows the info about energy drinks, where the player continues.
 */
#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/consumables_cell.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

namespace {

// IsSold takes the tour lock of the whole section from the configuration of this booster.
constexpr const char* kEnergyDrink = "80bfff08-a660-4aca-9287-5eb0b7ad3f96";

// Returns one entry for each kind that is sold in packs.
std::vector<ShopConsumableGoods> DrinksForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  std::vector<ShopConsumableGoods> infos;
  for (const auto& [id, pack] : services->Caches->PlayerShopCache->Stock().Boosters) {
    const std::string booster = pack->Reward.BoosterReward().Id;
    // The first pack of a booster makes the entry and sets its tour lock, and later packs of it
    // are skipped. Three packs of one drink therefore give one cell.
    if (std::ranges::find(infos, booster, &ShopConsumableGoods::ItemId) != infos.end()) continue;
    // The quantity is what the player owns, not what a pack contains.
    infos.push_back({.ItemId = booster,
                     .Title = services->ItemAssets->GetItemName(booster),
                     .Sprite = services->ItemAssets->GetBoosterSprite(booster, false),
                     .Quantity = (*services->Caches->PlayerBoosterInventoryCache)[booster].Quantity,
                     .UnlockTour = TourToUnlock(services, pack->MinTour)});
  }
  return infos;
}

bool IsSold(const ShopRef& shop) {
  const Services& services = shop->Hub->Services;
  const auto& configuration = services->Configuration->RemoteConfiguration().BoostersConfiguration;
  // This may be null, so the condition below tests it before it reads the tour. The bundle is
  // asked for last, when the other conditions hold.
  const match::BoosterConfig* drink = services->Configs->BoostersConfig->GetBoosterConfig(kEnergyDrink);
  return drink && configuration.Enabled && configuration.PurchaseWithGemsEnabled &&
         !TourToUnlock(services, drink->MinTour) &&
         !services->Caches->PlayerShopCache->Stock().Boosters.empty() &&
         HasBundle(shop, "energydrinkassetbundle");
}

}  // namespace

ShopSectionPlans PlanDrinks(const ShopRef& shop) {
  if (!IsSold(shop)) return {};
  return {PlanGrid<ShopConsumableGoodsCell>(
      shop, {.Title = Localizer::Localize("shop_section_boosters_title")},
      {.Name = "ShopBoostersView",
       .GetCellsInfo = DrinksForSale,
       .Clicked = [hub = shop->Hub](const ShopConsumableGoods& drink, ShopConsumableGoodsCell&,
                                    core::Vector2) {
         // A pack has a minimum tour of its own, so a cell can be locked even though the section
         // is shown.
         if (drink.UnlockTour) return ShowTourToUnlock(hub->Services, *drink.UnlockTour);
         // The same view opens for whichever open drink was tapped, since the drink's id isn't
         // passed on.
         ShowEnergyDrinkInfo(*hub->Hub, hub->Services, hub->Wallet, ShopContext::Location);
       }})};
}

}  // namespace ui
