#include "ui/screens/shop/trades.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

namespace {

class ShopMaxedCardTradeViewController final : public ShopSectionViewController<ShopMaxedCardTradeView> {
 public:
  explicit ShopMaxedCardTradeViewController(std::shared_ptr<ShopTrade> trade)
      : ShopSectionViewController(ShopMaxedCardTradeView::Create(trade->Kind)), _trade(std::move(trade)) {
    TView().TradeClicked.Add<&ShopTrade::Open>(_trade.get());
    TView().RefreshClicked.Add<&ShopTrade::OpenBuyRefresh>(_trade.get());
    TView().InfoClicked.Add<&ShopTrade::ShowInfo>(_trade.get());
    TView().FasterRefreshesClicked.Add<&ShopTrade::OfferPass>(_trade.get());
    UpdateCells();
  }
  void UpdateCells() override {
    TView().UpdateButtonView(_trade->GetButtonActionState(), _trade->Cache().TradeCost(),
                             _trade->CanOfferPass());
  }

 private:
  const std::shared_ptr<ShopTrade> _trade;
};

ShopSectionPlans Plan(const std::shared_ptr<ShopTrade>& trade, std::string_view titleKey,
                      std::string_view subtitleKey) {
  return {{.Heading = {.Title = Localizer::Localize(titleKey),
                       .Subtitle = Localizer::Localize(subtitleKey),
                       .Tone = theme::Tone::Teal,
                       .Ink = theme::Rgb(0x180526),
                       .SubtitleInk = theme::Rgb(0xEFFFFC),
                       .TimeLeft = [trade] { return trade->Cache().TimeLeft(); }},
           .Height = ShopMaxedCardTradeView::Height,
           .Create = [trade] {
             return ShopSectionPlan::Made(core::Make<ShopMaxedCardTradeViewController>(trade));
           }}};
}

constexpr const char* kBundle = "cardtradeassetbundle";

}  // namespace

ShopSectionPlans PlanMaxedCardTrade(const ShopRef& shop) {
  if (!shop->CardTrade->Cache().PlayerHasTradeData() || !HasBundle(shop, kBundle)) return {};
  return Plan(shop->CardTrade, "shop_section_maxed_cards_title",
              "shop_section_maxed_cards_reset_description");
}

ShopSectionPlans PlanStringTrade(const ShopRef& shop) {
  const auto& strings = shop->Hub->Services->Caches->StringsTradeCache;
  if (!strings->IsFeatureVisibleOnStore() || !HasBundle(shop, kBundle)) return {};
  return Plan(shop->StringTrade, "string_trade_shop_header", "shop_section_string_trade_reset_description");
}

}  // namespace ui
