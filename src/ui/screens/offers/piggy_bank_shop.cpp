/*
 * Builds the shop's piggy bank panel and passes taps on it to the shop. The controller's
 * constructor creates the view, fills it from the piggy bank cache through `Setup`, and only then
 * connects its events. A tap travels from a widget to the view's event, then to the controller,
 * which reports panel and buy taps to analytics before raising its own event for the owner.
 * Nothing here buys anything or listens for changes to the bank.
 */
#include "ui/screens/offers/piggy_bank_shop.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

constexpr const char *kType = "shopPanel", *kLocation = "Shop";

PiggyBankShopView& PiggyBankShopView::Create() {
  RectTransform& rect = RectTransform::Create("PiggyBankShopView", nullptr);
  rect.SetSize(Size);
  auto& view = rect.GetObject().Add<PiggyBankShopView>();
  Image& panel = theme::CreatePanel(rect, {}, Surface());
  panel.GetRect().Fill();
  panel.GetObject().name = "Panel";
  panel.GetObject().Add<AnimatedButton>().Clicked.Add<&PiggyBankShopView::PanelClicked>(&view);
  view._background = &panel;
  view._piggyBankView =
      &theme::Pin(PiggyBankMiniatureView::Create(panel, {290, 340}), {0, 0.5f}, {180, 0}, {290, 340});
  view._rewardsSummaryView = &PiggyBankRewardsSummaryView::Create(panel, {190, 170}, false);
  // The size stays empty because `Setup` knows the number of rewards only later. The pivot is at
  // the top centre, so a row 170 high hangs from 42 to 212 below the panel's top, just clear of
  // the text line centred at 235.
  theme::Pin(*view._rewardsSummaryView, {1, 1}, {-342, -42}, {});
  view._more =
      &theme::Pin(CreateLocalizedText(panel, "piggy_bank_more_inside", theme::Strong(core::Color::White, 32)),
                  {1, 1}, {-342, -235}, {600, 40});
  view._buyButton = &theme::Pin(BuyButtonView::Create(panel), {1, 0}, {-242, 88}, {390, 104});
  view._buyButton->Clicked.Add<&PiggyBankShopView::BuyClicked>(&view);
  auto& info =
      theme::Pin(theme::CreateIconButton<AnimatedButton>(panel, "info"), {1, 0}, {-590, 88}, {96, 96});
  info.GetObject().name = "Info";
  info.Clicked.Add<&PiggyBankShopView::InfoClicked>(&view);
  return view;
}

// Call this once for each view: the rewards summary adds its cells without removing earlier ones,
// and `Jump` starts an endless animation.
void PiggyBankShopView::Setup(const Services& services) {
  const metagame::MetagamePiggyBankCache& bank = *services->Caches->PiggyBankCache;
  const auto assets = PiggyBankAssets::Load(services);
  _background->surface =
      Surface(Fill::Of(assets->GetAssets(bank.GetState()).Background), 52).Border(8).Shadow(0, 12);
  _piggyBankView->Setup(bank, *assets);
  if (bank.IsFull()) _piggyBankView->Jump();
  constexpr size_t shown = 3;
  _rewardsSummaryView->Setup(services, *assets, shown, /*isPreview=*/!bank.IsFull());
  const auto kinds =
      std::ranges::count_if(bank.GetMaxRewards(), [](const auto& reward) { return reward.Amount > 0; });
  // Promises more only when something is left out: four kinds with a positive amount show the
  // line, three don't. A full bank hides it in any case.
  _more->GetObject().SetActive(!bank.IsFull() && size_t(kinds) > shown);
  _buyButton->SetupBuyInfo(metagame::BuyInfo::CurrencyType::Hard, bank.GetCostToOpen());
  _buyButton->ToggleBuyButton(bank.GetState() != metagame::PiggyBankState::Empty);
}

PiggyBankShopViewController::PiggyBankShopViewController(const Services& services)
    : ShopSectionViewController(PiggyBankShopView::Create()), _services(services) {
  TView().Setup(services);
  TView().PanelClicked.Add<&PiggyBankShopViewController::HandlePanelClick>(this);
  TView().BuyClicked.Add<&PiggyBankShopViewController::HandleBuy>(this);
  TView().InfoClicked.Add<&PiggyBankShopViewController::OnInfoClicked>(this);
}

void PiggyBankShopViewController::Present() { _services->Analytics->PiggyBankShow(kType, kLocation); }

void PiggyBankShopViewController::HandlePanelClick() {
  _services->Analytics->PiggyBankClickSuccess(kType, kLocation);
  OnPanelClick();
}
// Sends the same report as a tap on the panel, but raises a different event.
void PiggyBankShopViewController::HandleBuy() {
  _services->Analytics->PiggyBankClickSuccess(kType, kLocation);
  OnBuyClicked();
}

// Centred horizontally and three quarters along the height: an area at (100, 200) of 1013 by 398
// gives (606.5, 498.5).
core::Vector2 PiggyBankShopViewController::GetCurrencySpawnPoint() const {
  const core::Rect area = theme::RectOf(TView()).WorldRect();
  return {area.x + area.width / 2, area.y + area.height * 0.75f};
}

std::shared_ptr<PiggyBankShopViewController> CreatePiggyBankShopViewController(const Services& services) {
  return core::Make<PiggyBankShopViewController>(services);
}

}  // namespace ui
