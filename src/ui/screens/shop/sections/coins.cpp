/*
 * Plans the shop's section of coin packs that are paid for with gems. The grid gets its cells from
 * CoinsForSale, which goes through the packs twice: first to describe them and find the highest
 * discount, then to mark the packs that reach it. A tap leads to OfferCoins.
 */
#include "assets/factories/feature_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/coins_cell.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

static std::vector<ShopCoinsInfo> CoinsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  const metagame::MetagamePlayerShopCache& cache = *services->Caches->PlayerShopCache;
  const auto& discount = services->Configuration->RemoteConfiguration().CurrencyProgressiveDiscount;
  std::vector<ShopCoinsInfo> infos;
  int32_t best = 0;
  for (const auto& [id, pack] : cache.ShopCoins()) {
    const int32_t coins = pack->Reward.SoftCurrency, gems = pack->BuyInfo.HardCurrency;
    // A picture made for this pack takes precedence. Without one, the coin sprite is chosen by the
    // amount of coins.
    const auto picture = services->FeatureAssets->GetShopCellSprite(id);
    infos.push_back({.cellId = id,
                     .cellTitle = Localizer::Localize(pack->NameKey),
                     .cellReward = coins,
                     .cellImage = picture ? picture : assets::FeatureAssets::GetCoinsSprite(coins),
                     .cellPrice = gems,
                     .discountPercent = cache.Stock().GetCoinsDiscountPercent(coins, gems),
                     .isDiscountEnabled = discount.Enabled,
                     .discountColorGroup = configuration::ParseDiscountColorGroup(discount.DiscountGroup)});
    best = std::max(best, infos.back().discountPercent);
  }
  // This needs a second pass, since the highest discount is known only after the last pack. With
  // discounts of 5, 20 and 20 percent, best is 20 and both packs at 20 are marked.
  for (ShopCoinsInfo& info : infos) info.isBestValue = info.discountPercent >= best;
  // The cheapest pack comes first, and packs with equal prices keep the cache's order.
  std::ranges::stable_sort(infos, {}, &ShopCoinsInfo::cellPrice);
  return infos;
}

ShopSectionPlans PlanCoins(const ShopRef& shop) {
  return {PlanGrid<ShopCoinsViewCell>(
      shop, {.Title = Localizer::Localize("shop_section_coins_title")},
      {.Name = "ShopCoinsView",
       .CellHeight = ShopCardsGridView::MoneyHeight,
       .GetCellsInfo = CoinsForSale,
       .Clicked = [shop](const ShopCoinsInfo& pack, ShopCoinsViewCell&, core::Vector2 position) {
         shop->Purchases->OfferCoins(pack, position);
       }})};
}

}  // namespace ui
