/*
 * Plans the shop's section of gem packs that are sold for real money, and reports to analytics
 * that they were shown. GemsForSale describes the packs in stock for the grid, and ReportShown
 * goes through the same stock for the impressions. A tap looks the pack up again by its id before
 * it starts a purchase. The cells are disabled while a payment is running.
 */
#include "analytics/rudara_analytics.h"
#include "assets/factories/feature_assets.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/cards_grid.h"
#include "ui/screens/shop/gems_cell.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_impressions.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

static std::vector<ShopGemsInfo> GemsForSale(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  const metagame::ShopStock& stock = services->Caches->PlayerShopCache->Stock();
  const auto& discount = services->Configuration->RemoteConfiguration().CurrencyProgressiveDiscount;
  std::vector<ShopGemsInfo> infos;
  int32_t best = 0;
  for (const auto& [id, pack] : stock.Gems) {
    const int32_t gems = pack->Reward.HardCurrency;
    // This is a finished text, not a number. It can be empty, and the cell then shows the word for
    // "get".
    const std::string price = PriceOf(services, pack->BuyInfo);
    const auto picture = services->FeatureAssets->GetShopCellSprite(id);
    infos.push_back({.cellId = id,
                     .Sku = pack->BuyInfo.Sku,
                     .cellTitle = Localizer::Localize(pack->NameKey),
                     .HardCurrency = gems,
                     .cellImage = picture ? picture : assets::FeatureAssets::GetGemsSprite(gems),
                     .cellPrice = price.empty() ? Localizer::Localize("get").Text : price,
                     .discountPercent = stock.GetGemsDiscountPercent(gems, pack->BuyInfo.Sku),
                     .isDiscountEnabled = discount.Enabled,
                     .discountGroup = configuration::ParseDiscountColorGroup(discount.DiscountGroup)});
    best = std::max(best, infos.back().discountPercent);
  }
  // Marking waits until all discounts are known. With 0, 10 and 30 percent only the pack at 30 is
  // marked, and packs that tie for the highest are marked together.
  for (ShopGemsInfo& info : infos) info.isBestValue = info.discountPercent >= best;
  // The amount of gems sets the order because the price is a text: as texts, "19.99" would come
  // before "9.99".
  std::ranges::stable_sort(infos, {}, &ShopGemsInfo::HardCurrency);
  return infos;
}

static void ReportShown(const ShopContext& shop) {
  const Services& services = shop.Hub->Services;
  // Impressions are kept apart by the pack's id. The function holds its own copies of services and
  // pack, so it doesn't depend on the loop's variables, and it puts the id it receives into the
  // report.
  for (const auto& [id, pack] : services->Caches->PlayerShopCache->Stock().Gems)
    shop.Impressions->ImpressOnce(id, [services, pack](const std::string& impressionId) {
      auto shown = ShopPurchases::Describe(services, *pack, metagame::ProductKind::GemsPack);
      shown.ImpressionId = impressionId;
      services->Analytics->ContentImpressionShown(shown);
    });
}

ShopSectionPlans PlanGems(const ShopRef& shop) {
  return {PlanGrid<ShopGemsViewCell>(
      shop, {.Title = Localizer::Localize("shop_section_gems_title")},
      {.Name = "ShopGemsView",
       .CellHeight = ShopCardsGridView::MoneyHeight,
       .GetCellsInfo = GemsForSale,
       .Clicked =
           [shop](const ShopGemsInfo& pack, ShopGemsViewCell&, core::Vector2 position) {
             // The cell knows just the id, and the stock may have changed since it was filled. If
             // the pack is gone, the tap does nothing.
             const auto& gems = shop->Hub->Services->Caches->PlayerShopCache->Stock().Gems;
             if (const auto found = gems.find(pack.cellId); found != gems.end())
               shop->Purchases->BuyGems(found->second, metagame::ProductKind::GemsPack, position);
           },
       .IsDisabled = [](const ShopContext&) { return ShopPurchases::IsPaying(); },
       .Shown = ReportShown})};
}

}  // namespace ui
