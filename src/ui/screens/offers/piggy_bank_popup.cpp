/*
 * Shows the piggy bank's state and rewards in a popup and lets the player buy them, in one of two
 * modes: Standard asks for hard currency, Offer for a store product. The view lays out the widgets
 * and passes clicks on as its own events. The controller fills the view from the piggy bank cache
 * when constructed, subscribes to those events and to changes of the cache, and reports to
 * analytics when presented. In Offer mode, going back first opens a confirmation.
 */
#include "ui/screens/offers/piggy_bank_popup.h"

#include "analytics/purchase_analytics.h"
#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/buy_button.h"

namespace ui {

using metagame::PiggyBankState;
using Mode = PiggyBankPopupMode;

// The view

constexpr float kHeight = 1050, kRewardsTop = 714;  // height without the rewards, and where they begin

// The mode affects only the hint here: its words, its place and whether it starts out visible.
// What depends on the bank is set later by SetState.
PiggyBankPopupView& PiggyBankPopupView::Create(Mode mode) {
  auto& view = PopupView::Create<PiggyBankPopupView>("PiggyBankPopupView", "", kHeight);
  RectTransform& panel = view.Panel();
  view._background = panel.GetObject().Get<Image>();
  Text& title = CreateLocalizedText(panel, "", theme::Title(76));
  // Upper-cased after localization, so that it applies to the translated words.
  Localizer::ApplyLocalization(&title, ToUpper(Localizer::Localize("bag_piggy_bank_name")));
  theme::Pin(title, {0.5f, 1}, {0, -76}, {720, 96});
  auto& info =
      theme::Pin(theme::CreateIconButton<AnimatedButton>(panel, "info"), {0, 1}, {76, -76}, {92, 92});
  info.GetObject().name = "Info";
  // Forwarded to an event of the view, so the controller subscribes without knowing the button.
  // The other buttons work the same way.
  info.Clicked.Add<&PiggyBankPopupView::InfoClicked>(&view);
  view._timer = &DateCountdown::Create(panel, 44);
  theme::RectOf(*view._timer).SetAnchors({0.5f, 1}, {0.5f, 1});
  theme::RectOf(*view._timer).SetOffset({0, -162});
  view._timer->SetLabel(Localizer::Localize("shop_arena_offer_timer"));
  view._timer->SetForegroundColor(theme::Navy);

  view._miniature =
      &theme::Pin(PiggyBankMiniatureView::Create(panel, {560, 470}), {0.5f, 1}, {0, -440}, {560, 470});
  view._rewardsSummary = &PiggyBankRewardsSummaryView::Create(panel, {282, 216}, true);
  theme::Pin(*view._rewardsSummary, {0.5f, 1}, {0, -kRewardsTop}, {});

  theme::Lettering words = theme::Strong(core::Color::White, 40).Wrapped();
  words.style.leastScale = 0.7f;
  view._hint = &CreateLocalizedText(
      panel, mode == Mode::Offer ? "piggy_bank_one_time_offer_hint" : "piggy_bank_fill_hint", words);
  // This is nearly where the buy button sits, 106 from the bottom. The two don't clash in Standard
  // mode, since SetState shows the hint only for an empty bank, for which it hides the button.
  theme::Pin(*view._hint, {0.5f, 0}, {0, 110}, {860, 110});
  view._hint->GetObject().SetActive(mode == Mode::Offer);
  // An offer shows its hint along with the buy button, so the hint moves up to the place of the
  // max rewards button, which SetState hides for a full bank.
  if (mode == Mode::Offer) theme::Pin(*view._hint, {0.5f, 0}, {0, 240}, {860, 60});

  view._maxRewards =
      &CreateTextButton(panel, "MaxRewards", "piggy_bank_max_rewards", theme::ButtonStyle::Violet);
  theme::Pin(*view._maxRewards, {0.5f, 0}, {0, 254}, {520, 92});
  theme::Dress(theme::CaptionOf(*view._maxRewards), theme::Caption(theme::ButtonStyle::Violet, 40));
  view._maxRewards->Clicked.Add<&PiggyBankPopupView::MaxRewardsClicked>(&view);
  view._buyButton =
      &theme::Pin(BuyButtonView::Create(panel), {0.5f, 0}, {0, 106}, {520, theme::ButtonHeight});
  view._buyButton->Clicked.Add<&PiggyBankPopupView::BuyClicked>(&view);
  view._loading = &PurchaseLoadingModal::Create(panel);
  return view;
}

// Adapts the popup to how full the bank is: an empty one can't be bought, and a full one has no
// greater rewards to preview, so the matching button is hidden.
void PiggyBankPopupView::SetState(PiggyBankState state, const PiggyBankAssets& assets) {
  _background->surface = Surface(Fill::Of(assets.GetAssets(state).Background), 52).Border(8).Shadow(40, 24);
  _buyButton->GetObject().SetActive(state != PiggyBankState::Empty);
  _maxRewards->GetObject().SetActive(state != PiggyBankState::Full);
  // Only ever turns the hint on, so that an offer keeps the one that Create made visible.
  if (state == PiggyBankState::Empty) _hint->GetObject().SetActive(true);
  if (state == PiggyBankState::Full) _miniature->Jump();
}

// Takes the height from the summary's present size, so it has to run after the summary is set up.
// A summary 216 high makes the panel 1050 + 216 = 1266 high.
void PiggyBankPopupView::FitRewards() {
  Panel().SetSize({theme::PopupWidth, kHeight + theme::RectOf(*_rewardsSummary).Size().y});
}

void PiggyBankPopupView::SetRemainingTime(int64_t seconds) {
  // At zero or below the countdown disappears instead of standing at nothing.
  _timer->GetObject().SetActive(seconds > 0);
  _timer->SetFullRemainingTime(seconds);
}

// The caption names what the next press will bring, not what is on display: while the maximum is
// shown, it offers the current rewards.
void PiggyBankPopupView::SetMaxRewardsShown(bool shown) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_maxRewards),
                               shown ? "piggy_bank_current_rewards" : "piggy_bank_max_rewards");
}
void PiggyBankPopupView::SetPurchaseLoading(bool isLoading) { _loading->SetActive(isLoading); }

// The controller

PiggyBankPopupViewController::PiggyBankPopupViewController(const Services& services,
                                                           std::shared_ptr<IWalletViewController> wallet,
                                                           std::string location, Mode mode)
    : PopupViewController(PiggyBankPopupView::Create(mode)),
      _services(services),
      _wallet(std::move(wallet)),
      _location(std::move(location)),
      _mode(mode) {
  PiggyBankPopupView& view = TView();
  const metagame::MetagamePiggyBankCache& bank = *_services->Caches->PiggyBankCache;
  const auto assets = PiggyBankAssets::Load(_services);
  view.SetState(bank.GetState(), *assets);
  view.MiniatureView().Setup(bank, *assets);
  view.RewardsSummary().Setup(_services, *assets, 6);
  // Comes after the summary's setup, because it measures the summary.
  view.FitRewards();
  // Standard mode takes its price from the bank's cost to open. An offer is priced by the product
  // for the bank's level, and PriceOf gives an empty price if the shop configuration lacks that
  // product.
  if (mode == Mode::Standard) {
    view.BuyButton().SetupBuyInfo(metagame::BuyInfo::CurrencyType::Hard, bank.GetCostToOpen());
  } else {
    const metagame::BuyInfo price{.Sku = std::string(bank.GetIAPByPiggyBankLevel())};
    view.BuyButton().SetupBuyInfo(price, PriceOf(_services, price));
  }
  view.BuyClicked.Add<&PiggyBankPopupViewController::OnBuy>(this);
  view.InfoClicked.Add<&PiggyBankPopupViewController::OnInfoClicked>(this);
  view.MaxRewardsClicked.Add<&PiggyBankPopupViewController::OnMaxRewards>(this);
  view.Updated.Add<&PiggyBankPopupViewController::OnUpdate>(this);
  bank.AddCacheObserverCallback<&PiggyBankPopupViewController::OnChanged>(this, /*addOnly=*/true);
  // Called once by hand, so the countdown is right before the view's first update.
  OnUpdate();
}

void PiggyBankPopupViewController::Present() {
  _wallet->AddOnView(TView());
  _services->Analytics->PiggyBankShow("popup", _location);
  PopupViewController::Present();
  _services->Caches->PiggyBankCache->SeenOfferPopup();
  // ReportOffer fills in the id, so presenting the popup again doesn't count as another
  // impression. Standard mode reports none.
  if (_mode == Mode::Offer && _impressionId.empty()) ReportOffer();
}

// Takes a snapshot of the bank for analytics. Level, cost and rewards are read from the cache at
// the time of the call, so call it while the cache still holds the bank that is meant. The price
// follows from the given product and is empty if that is unknown.
analytics::PurchaseAnalyticsDTO DescribePiggyBank(const Services& services, const std::string& sku,
                                                  std::string_view location) {
  const metagame::MetagamePiggyBankCache& bank = *services->Caches->PiggyBankCache;
  return analytics::PurchaseAnalyticsDTO::FromPiggyBank(
      sku, PriceOf(services, {.Sku = sku}),
      {.Level = bank.Current().Level,
       .PercentageFull = bank.GetPercentageFull(),
       .CostToOpen = bank.GetCostToOpen(),
       .IsFull = bank.IsFull(),
       .BagType = metagame::MetagamePiggyBankConfig::BagType,
       .Rewards = bank.GetCurrentRewards()},
      location);
}

void PiggyBankPopupViewController::ReportOffer() {
  auto offer = DescribePiggyBank(
      _services, std::string(_services->Caches->PiggyBankCache->GetIAPByPiggyBankLevel()), _location);
  _impressionId = _services->Analytics->ContentImpressionShown(offer);
}

// Reads the time from the cache at each update instead of counting down here, so the display can't
// drift from it.
void PiggyBankPopupViewController::OnUpdate() {
  TView().SetRemainingTime(_services->Caches->PiggyBankCache->GetRemainingTimeToExpire());
}

void PiggyBankPopupViewController::OnMaxRewards() {
  // Flipped first, so that the caption and the summary both follow the new value.
  _showsMaxRewards = !_showsMaxRewards;
  TView().SetMaxRewardsShown(_showsMaxRewards);
  TView().RewardsSummary().ShowMaxRewards(*_services->Caches->PiggyBankCache, _showsMaxRewards);
}

// Only an offer is paid for in the store, so only then is the loading modal shown. Both the flag
// and the modal are set before Purchased is called, so whatever it runs finds them in place.
void PiggyBankPopupViewController::OnBuy() {
  _isPaying = _mode == Mode::Offer;
  if (_isPaying) TView().SetPurchaseLoading(true);
  Purchased();
}

// The offer comes only once, so the player has to confirm that they want to leave it.
void PiggyBankPopupViewController::Back() {
  using Make = GenericPopupFactory;
  // Standard mode has nothing to lose, and a popup that is already leaving needs no question.
  if (_mode == Mode::Standard || IsLeaving()) return Close();
  // Sets the flag and tests its former value in one step, so going back repeatedly opens a single
  // confirmation.
  if (std::exchange(_isConfirming, true)) return;
  // The buttons run later, when this controller may be gone, so each callback tests the reference
  // before using it.
  const core::Ref<PiggyBankPopupViewController> self = this;
  const auto popup = core::Make<GenericPopupViewController>();
  popup->SetupTwoButtons({Localizer::Localize("piggy_bank_special_offer_confirmation_title"),
                          Localizer::Localize("piggy_bank_special_offer_confirmation_text")},
                         Make::CreateCancelButton(Localizer::Localize("piggy_bank_special_offer_lose_offer"),
                                                  [self] {
                                                    // Closes directly rather than through Back, which
                                                    // would return early because the flag is still set.
                                                    if (self) self->Close();
                                                  }),
                         Make::CreateConfirmButton(Localizer::Localize("piggy_bank_special_offer_go_back"),
                                                   [self] {
                                                     // Clearing the flag lets the next attempt to leave
                                                     // ask again.
                                                     if (self) self->_isConfirming = false;
                                                   }),
                         Make::CreateNullButton());
  PresentViewController(popup);
}

std::shared_ptr<PiggyBankPopupViewController> CreatePiggyBankPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location,
    Mode mode) {
  return core::Make<PiggyBankPopupViewController>(services, std::move(wallet), std::move(location), mode);
}

std::shared_ptr<GuidePopupViewController> CreatePiggyBankTutorialPopupViewController() {
  // Static, so the pages outlive this call even if the view goes on referring to them.
  static constexpr GuidePopupView::Page pages[] = {{"gold_bag", "piggy_bank_tutorial_step_1"},
                                                   {"piggy_bank", "piggy_bank_tutorial_step_2"},
                                                   {"gold_piggy_bank", "piggy_bank_tutorial_step_3"}};
  return core::Make<GuidePopupViewController>(
      GuidePopupView::Create("PiggyBankTutorialPopupView", "bag_piggy_bank_name", pages));
}

}  // namespace ui
