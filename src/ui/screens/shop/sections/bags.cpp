/*
 * Plans the shop's section of bags, priced in hard currency. PlanBags decides whether there is a
 * section at all and passes BagsForSale to the grid as the source of its cells, so each call of
 * that function reads the caches again. A tap leads to OfferBag with the info of the cell.
 */
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/shop/bags_cell.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

// Bags that don't exist for the player's tour aren't sold.
static std::vector<ShopBagsInfo> BagsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  const std::string& tour = services->Caches->PlayerCache->HighestUnlockedTour().TourId;
  std::vector<ShopBagsInfo> infos;
  for (const auto& [id, pack] : services->Caches->PlayerShopCache->ShopBags()) {
    const std::string type = pack->Reward.ChestReward().Id;
    auto bag = DescribeBag(services, type, tour);
    if (!bag) continue;
    // This comes after the check on the bag because at() throws for a tour that has no entry.
    const metagame::MetagameBagPrizeDistribution& prizes =
        services->Configs->BagsConfig->GetMatchBagConfigWithType(type)->PrizePerTour.at(tour);
    // Boosters are added to the loot already counted: a total of 10 with 2 boosters and 1 fixed
    // booster becomes 13.
    bag->Content.TotalLoot += prizes.NumberOfBoosters + prizes.NumberOfFixedBoosters;
    bag->PackId = id;
    bag->CellPrice = pack->BuyInfo.HardCurrency;
    infos.push_back(std::move(*bag));
  }
  // Bags with equal prices keep the order they have in the cache.
  std::ranges::stable_sort(infos, {}, &ShopBagsInfo::CellPrice);
  return infos;
}

ShopSectionPlans PlanBags(const ShopRef& shop) {
  // The list is built here just to see whether it is empty, in which case no section is planned.
  if (BagsForSale(*shop).empty()) return {};
  const int32_t tour = shop->Hub->Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber;
  return {PlanGrid<ShopBagsViewCell>(
      shop,
      {.Title = Localizer::Localize("shop_section_bags_title"),
       .Subtitle = Localizer::Localize("shop_section_bags_description", {tour})},
      {.Name = "ShopBagsView",
       .GetCellsInfo = BagsForSale,
       .Clicked = [shop](const ShopBagsInfo& bag, ShopBagsViewCell&, core::Vector2 position) {
         shop->Purchases->OfferBag(bag, position);
       }})};
}

}  // namespace ui
