/*
 * Offers the pro pass in one of several looks and carries out the purchase. The controller picks
 * the look from its settings, builds a view to match and fills in prices and perks. The With
 * methods then change the message, the contents or the reported kind, and belong before Present,
 * which reports that kind. In the view, each change of price or period is stored first and then
 * written to the texts by ApplyPricing. A purchase runs through OnPurchase and ends in OnFailed or
 * OnPurchased.
 */
#include "ui/screens/season/pro_pass_popup.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/device/address_opener.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/rewards_summary.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/offers/offer_view.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/season/pro_pass_purchase.h"
#include "ui/screens/season/subscriber_popup.h"

namespace ui {

using OfferOfPass = BattlePassConversionPopupView;
using Controller = BattlePassConversionPopupViewController;
using Periodicity = OfferOfPass::PeriodicityType;

constexpr int32_t kManyRewards = 6, kPriceFontSize = 48;
constexpr float kFooter = 384, kPeriods = 150;

// The view

OfferOfPass& OfferOfPass::Create(Look look, bool hasChoice) {
  auto& view = BattlePassPopupView::Create<OfferOfPass>("BattlePassConversionPopupView");
  view._look = look;
  // The free tier writes its title into the name, so the logo must stay hidden. Customize reads
  // this flag, so it has to be set before the season's look arrives.
  view._hasOwnTitle = look == Look::FreeTier;
  // The space under the contents that ShowPerks and ShowRewards pass to FitTo: 384, or 384 + 150 =
  // 534 with the two period buttons.
  view._footer = kFooter + (hasChoice ? kPeriods : 0);
  view._perks = &BattlePassPerksSummaryView::Create(view.Contents());
  view._rewards = &BattlePassRewardsSummaryView::Create(view.Contents());
  // Without a choice the entries of _periods and _monthlyValue stay null, which is why later code
  // tests them before use.
  if (hasChoice) view.BuildPeriods();

  RectTransform& card = view.Card();
  view._disclaimer = &theme::CreateText(card, "", theme::Strong(core::Color::White, 36).Wrapped());
  // This and the parts below it are pinned to the card's bottom edge, so they keep their place
  // there when FitTo changes the height.
  theme::Pin(*view._disclaimer, {0.5f, 0}, {0, 300}, {900, 100});
  view._purchaseButton = &CreateTextButton(card, "Purchase", "", theme::ButtonStyle::Orange);
  theme::Pin(*view._purchaseButton, {0.5f, 0}, {-60, 166}, {660, theme::ButtonHeight});
  view._purchaseButton->SoundType = ButtonSoundType::ShopConfirm;
  view._purchaseButton->Clicked.Add<&OfferOfPass::Purchase>(&view);
  auto& info = theme::CreateIconButton<AnimatedButton>(card, "info");
  info.GetObject().name = "Info";
  theme::Pin(info, {0.5f, 0}, {342, 166}, {96, 96});
  info.Clicked.Add<&OfferOfPass::InfoClicked>(&view);

  // The lambda keeps a reference to the event after this function returns. That works because the
  // events passed in are members of the view, which also holds the buttons; a local event would
  // dangle.
  const auto link = [&](const char* name, const char* key, float x, core::Event<>& clicked) {
    Text& text = CreateLocalizedText(card, key, theme::Plain(core::Color::White.WithAlpha(0.75f), 32));
    theme::Pin(text, {0.5f, 0}, {x, 48}, {400, theme::LeastTouch - 12});
    // The button sits on the text itself, so the text has to take the touches.
    text.takesTouches = true;
    auto& button = text.GetObject().Add<AnimatedButton>();
    button.GetObject().name = name;
    button.Own(button.Clicked.Add([&clicked] { clicked(); }));
  };
  link("Terms", "gdpr_terms_link", -220, view.TermsOfUseClicked);
  link("Privacy", "gdpr_privacy_link", 220, view.PrivacyPolicyClicked);

  view._trialBadge = &theme::Pin(theme::CreateIcon(card, "burst"), {1, 1}, {-92, -96}, {204, 204});
  theme::Lettering days = theme::Caption(theme::Tone::Red, 38).Wrapped();
  days.style.leastScale = 0.5f;
  theme::Place(theme::CreateText(*view._trialBadge, "", days), {0, 0}, {132, 100});
  // Made last, so it lies over the card's other parts while a purchase is running.
  view._loading = &PurchaseLoadingModal::Create(card);
  return view;
}

void OfferOfPass::BuildPeriods() {
  // Makes one period button and stores its parts under the number of its enum value, the same
  // index that SetPeriodicity and ApplyPricing use. With centres at -232 and 232 and a width of
  // 440, the two buttons are 24 apart.
  const auto add = [&](Periodicity which, const char* name, float x) -> Button& {
    Image& panel = theme::CreatePanel(Card(), {}, Surface());
    theme::Pin(panel, {0.5f, 0}, {x, kFooter + kPeriods / 2 - 20}, {440, 120});
    Text& price = theme::CreateText(panel, "", theme::Caption(theme::Tone::Gold, 44));
    price.GetRect().Fill(20, 0, 20, 0);
    _periods[size_t(which)] = {&panel, &price};
    auto& button = panel.GetObject().Add<AnimatedButton>();
    button.GetObject().name = name;
    return button;
  };
  add(Periodicity::Weekly, "Weekly", -232).Clicked.Add<&OfferOfPass::ChooseWeekly>(this);
  Button& monthly = add(Periodicity::Monthly, "Monthly", 232);
  monthly.Clicked.Add<&OfferOfPass::ChooseMonthly>(this);
  _monthlyValue = &theme::Pin(OfferValueView::Create(monthly, 0.85f), {1, 1}, {-8, 34}, {190, 190});
}

void OfferOfPass::SetPricing(PricingData pricing) {
  _pricing = std::move(pricing);
  ApplyPricing();
}

// Marks the chosen period in gold and rewrites the texts for it. The controller's constructor
// calls this before there are prices, so the texts are only complete after the SetPricing that
// follows.
void OfferOfPass::SetPeriodicity(Periodicity periodicity) {
  _periodicity = periodicity;
  for (size_t i = 0; i < _periods.size(); ++i)
    if (const auto& panel = _periods[i].Panel)
      panel->surface = i == size_t(periodicity) ? Surface(theme::Tone::Gold.Fill(), 28).Border(6)
                                                : Surface(theme::Night.WithAlpha(0.5f), 28);
  ApplyPricing();
}

static LocalizedString Word(Periodicity periodicity) {
  return Localizer::Localize(periodicity == Periodicity::Weekly ? "week" : "month");
}

// Chooses the sentence by look and trial. The free tier without a trial gives no price here,
// because ButtonText puts it on the button. With a trial, it gives the price only if the settings
// ask for it.
LocalizedString OfferOfPass::Disclaimer() const {
  const LocalizedString period = Word(_periodicity);
  const int32_t days = _pricing.FreeTrialDays;
  if (_look == Look::FreeTier) {
    if (!IsTrial()) return Localizer::Localize("pro_pass_free_tier_disclaimer_no_trial");
    return _pricing.ShowPriceOnDisclaimer
               ? Localizer::Localize("pro_pass_free_tier_disclaimer_with_price", {days, Price(), period})
               : Localizer::Localize("pro_pass_free_tier_disclaimer", {days});
  }
  if (!IsTrial()) return Localizer::Localize("season_pricing_label", {Price(), period});
  // The two texts take different first arguments: the pro pass look passes the number of free
  // days, while the older looks pass the font size 48 and leave the days to the badge.
  return _look == Look::ProPass
             ? Localizer::Localize("season_shop_free_trial_disclaimer", {days, Price(), period})
             : Localizer::Localize("season_pricing_label_with_free_trial", {kPriceFontSize, Price(), period});
}

LocalizedString OfferOfPass::ButtonText() const {
  if (_look != Look::FreeTier) return Localizer::Localize("season_start_pro_pass_now");
  return IsTrial() ? Localizer::Localize("pro_pass_free_tier_cta")
                   : Localizer::Localize("pro_pass_free_tier_cta_no_trial", {Price(), Word(_periodicity)});
}

// Rewrites all texts that depend on price, period or trial from the stored state. Setters
// therefore only have to store their value and call this, in whatever order they come.
void OfferOfPass::ApplyPricing() {
  Localizer::ApplyLocalization(_disclaimer.Get(), Disclaimer());
  Localizer::ApplyLocalization(&theme::CaptionOf(*_purchaseButton), ButtonText());
  _trialBadge->GetObject().SetActive(IsTrial());
  Localizer::ApplyLocalization(&theme::CaptionOf(*_trialBadge), "n_days_free_trial",
                               {_pricing.FreeTrialDays});
  // Both buttons keep showing their own price, whichever period is chosen.
  for (const Periodicity which : {Periodicity::Weekly, Periodicity::Monthly})
    if (const auto& price = _periods[size_t(which)].Price)
      Localizer::ApplyLocalization(
          price.Get(), "season_pricing_label",
          {which == Periodicity::Weekly ? _pricing.WeeklyPrice : _pricing.MonthlyPrice, Word(which)});
  // A value of 1 means that a month costs as much as the same time paid by the week, so there is
  // no gain to show. HideValue uses it for that reason.
  if (_monthlyValue) _monthlyValue->SetDiscount(_pricing.Discount, _showsValue ? _pricing.MonthlyValue : 1);
  // Other looks keep the name and message they were given. The free tier sets its own at each
  // call, so a message from a With method lasts there only until the next change of prices.
  if (_look != Look::FreeTier) return;
  SetName(Localizer::Localize(IsTrial() ? "pro_pass_free_tier_title_line1"
                                        : "pro_pass_free_tier_title_line1_no_trial"));
  SetMessage(Localizer::Localize(IsTrial() ? "pro_pass_free_tier_title_line2"
                                           : "pro_pass_free_tier_title_line2_no_trial"));
}

// Perks and rewards share the same space, so each of these two methods hides the other list. FitTo
// comes last because it needs the number of the lines just made.
void OfferOfPass::ShowPerks(const metagame::PremiumPerksConfig& perks) {
  _perks->ApplyPremiumPerks(perks);
  _perks->GetObject().SetActive(true);
  _rewards->GetObject().SetActive(false);
  FitTo(_perks->TotalVisible(), _footer);
}

void OfferOfPass::ShowRewards(const metagame::RewardsSummary& rewards) {
  _rewards->SetRewards(rewards);
  _rewards->GetObject().SetActive(true);
  _perks->GetObject().SetActive(false);
  FitTo(_rewards->TotalVisible(), _footer);
}

void OfferOfPass::HideValue() {
  _showsValue = false;
  ApplyPricing();
}

void OfferOfPass::SetLoading(bool isLoading) { _loading->SetActive(isLoading); }

// A colour that isn't configured leaves the button as it is. Call this only once for each view,
// since a second call would flip the sign of the offset again and move the button the wrong way.
void OfferOfPass::DressCloseButton(const configuration::ProPassPopupConfiguration& its) {
  Button& close = CloseButton();
  Image& panel = *close.GetObject().Get<Image>();
  if (const auto color = its.GetCloseButtonBackgroundColor()) panel.surface.fill = *color;
  if (const auto color = its.GetCloseButtonIconColor())
    for (core::Transform& child : close.GetTransform().Children())
      if (auto* icon = child.GetObject().Get<Image>()) icon->color = *color;
  if (its.CloseButtonOnRight) return;
  RectTransform& rect = theme::RectOf(close);
  const core::Vector2 offset = rect.Offset();
  rect.SetAnchors({0, 1}, {0, 1});
  // Keeps the distance from the edge on the other side: an x of -40 from the right edge becomes 40
  // from the left.
  rect.SetOffset({-offset.x, offset.y});
}

// The controller

static OfferOfPass::Look LookOf(const Controller::Settings& settings, bool offersFreeTier) {
  // The free tier goes before the other looks, but needs both the caller's offer and the setting.
  // After it come the revamp, the resized popup and then the plain one.
  if (offersFreeTier && settings.StartFreeTierEnabled) return OfferOfPass::Look::FreeTier;
  return settings.RevampEnabled    ? OfferOfPass::Look::ProPass
         : settings.IsResizedPopup ? OfferOfPass::Look::Resized
                                   : OfferOfPass::Look::Plain;
}

// Only the older looks let players choose between a week and a month.
static OfferOfPass& CreateView(const Controller::Settings& settings, bool offersFreeTier) {
  const OfferOfPass::Look look = LookOf(settings, offersFreeTier);
  const bool isOlder = look == OfferOfPass::Look::Resized || look == OfferOfPass::Look::Plain;
  return OfferOfPass::Create(look, isOlder && !settings.IsWeeklyPurchase);
}

// The base class is built first, so CreateView still sees the parameters before they are moved
// into members. The look is then worked out from the members, because the parameters are moved
// from by that time. For this, _look has to be declared after _options and _settings.
Controller::BattlePassConversionPopupViewController(const Services& services, Season season,
                                                    ProPassPopupOptions options, Settings settings)
    : BattlePassPopupViewController(CreateView(settings, options.OffersFreeTier), services,
                                    std::move(season)),
      _options(std::move(options)),
      _settings(std::move(settings)),
      _look(LookOf(_settings, _options.OffersFreeTier)) {
  OfferOfPass& view = TView();
  view.PurchaseClicked.Add<&Self::OnPurchase>(this);
  view.InfoClicked.Add<&Self::OnInfo>(this);
  view.TermsOfUseClicked.Add<&Self::OnTermsOfUse>(this);
  view.PrivacyPolicyClicked.Add<&Self::OnPrivacyPolicy>(this);
  view.SetMessage(Localizer::Localize("pro_pass_subscription_popup_label", {_season->Season.Numeration}));
  // The period chosen here is what the disclaimer names at first. With no buttons to choose from,
  // it is also the one on offer.
  view.SetPeriodicity(_look == Look::FreeTier || _settings.IsWeeklyPurchase ? Periodicity::Weekly
                                                                            : Periodicity::Monthly);
  if (_look == Look::FreeTier) view.DressCloseButton(_settings);
  SetupPrice();
  // Gives each popup some contents and a kind from the start, even if no With method is called
  // later.
  WithPerks();
}

Controller& Controller::WithPerks() {
  TView().ShowPerks(_services->Caches->PremiumCache->Perks());
  _popupType = BattlePassSubscriptionPopupType::BattlePassConversionPopupWithPerks;
  return *this;
}

// Adds up the rewards of the milestones that the pass would unlock at once. Returns the
// controller, like the other With methods, so that calls can be chained.
Controller& Controller::WithUnlockableRewards() {
  std::vector<metagame::PackReward> rewards;
  for (const auto& milestone : _season->RewardsTrack.ImmediatelyUnlockableMilestones())
    rewards.push_back(milestone.Rewards);
  TView().ShowRewards(
      metagame::RewardsSummary(rewards, *_services->Configs->ItemsConfig, *_services->Configs->BagsConfig));
  // The number of lines is known only after they are made, so the rewards are shown first and
  // replaced by the perks if there are too few. Five lines lead to the perks, six stay.
  if (TView().VisibleRewards() < kManyRewards) return WithPerks();
  _popupType = BattlePassSubscriptionPopupType::BattlePassConversionPopupUnlockableRewards;
  return *this;
}

// Changes only the message, so the popup is still reported under its earlier kind.
Controller& Controller::WithBankrupt() {
  TView().SetMessage(Localizer::Localize("pro_pass_subscription_on_bankrupt"));
  return *this;
}

Controller& Controller::WithPeriodicity() {
  TView().HideValue();
  // Replaces the kind set by WithPerks in the constructor. The last With method that sets a kind
  // decides, so their order matters.
  _popupType = BattlePassSubscriptionPopupType::BattlePassConversionPopupWithPeriodicity;
  return *this;
}

Controller& Controller::WithQuestTriggeredMessage() {
  TView().SetMessage(Localizer::Localize("pro_pass_subscription_on_premium_quest_completed"));
  _popupType = BattlePassSubscriptionPopupType::BattlePassConversionPopupWithPremiumQuestCompleted;
  return *this;
}

// The free tier is reported as such, whatever kind the With methods have set.
BattlePassSubscriptionPopupType Controller::Type() const {
  return _look == Look::FreeTier ? BattlePassSubscriptionPopupType::BattlePassStartFreeTierPopup : _popupType;
}

std::string Controller::SkuOf(Periodicity periodicity) const {
  return periodicity == Periodicity::Weekly ? WeeklyPassSku(_services)
                                            : _services->Configs->PremiumConfig->Pricing.MonthlyProductSku();
}

static float MonthlyValue(const Services& services) {
  // About 4.35 weeks. With a weekly price of 2 and a monthly price of 5, the value is 4.35 * 2 / 5
  // = 1.74: paying by the week would cost 1.74 times as much.
  constexpr float weeksAMonth = 365 / 12.f / 7;
  const metagame::PremiumPricing& pricing = services->Configs->PremiumConfig->Pricing;
  const auto& products = services->Configs->ShopConfig->Skus();
  const auto weekly = products.find(pricing.WeeklyProductSku()),
             monthly = products.find(pricing.MonthlyProductSku());
  // Without both products there is nothing to compare, and a monthly price of 0 would mean a
  // division by zero. The result is then 1, for no gain.
  if (weekly == products.end() || monthly == products.end() || monthly->second.Price <= 0) return 1;
  return weeksAMonth * weekly->second.Price / monthly->second.Price;
}

// The price that applies after any free days.
void Controller::SetupPrice() {
  const metagame::MetagamePremiumConfig& config = *_services->Configs->PremiumConfig;
  const auto price = [&](const std::string& sku) {
    std::string text = PriceOf(_services, {.Sku = sku});
    // If there is no price text, the button and the sentences show the word for "get" instead of a
    // gap.
    return text.empty() ? Localizer::Localize("get").Text : text;
  };
  const auto now = core::DateTime::FromUnixSeconds(_services->Clock->Now());
  const auto& discount = _services->Configuration->RemoteConfiguration().OfferDiscount;
  TView().SetPricing(
      {.FreeTrialEnabled = _services->Caches->PremiumCache->FreeTrialEnabled(),
       .ShowPriceOnDisclaimer = _settings.ShowPriceOnDisclaimer,
       .FreeTrialDays = config.FreeTrialDays,
       .WeeklyPrice = price(config.Pricing.WeeklyProductSku()),
       .MonthlyPrice = price(config.Pricing.MonthlyProductSku()),
       .Discount = discount.GetDiscountType(_services->Caches->PlayerCache->Profile().CreatedAt, now),
       .MonthlyValue = MonthlyValue(_services)});
}

// Sets the prices again, because the trial or the prices may have changed since the constructor
// ran. The exchange lets only the first call report the popup.
void Controller::Present() {
  BattlePassPopupViewController::Present();
  SetupPrice();
  if (!std::exchange(_isReported, true)) ReportShown();
}

// Reports each product shown. Only the older looks show both the weekly and the monthly pass.
void Controller::ReportShown() {
  const bool isRevamped = _look == Look::FreeTier || _settings.RevampEnabled;
  const bool isWeekly = _look == Look::FreeTier || _settings.IsWeeklyPurchase;
  const analytics::ProPassPopup popup{
      .IsRevamped = isRevamped, .IsResized = _settings.IsResizedPopup, .IsWeeklyPurchase = isWeekly};
  for (const Periodicity periodicity : {Periodicity::Monthly, Periodicity::Weekly}) {
    // The revamped looks offer a single product, so the other one is skipped. If that product is
    // weekly, the monthly turn of the loop reports nothing.
    if (isRevamped && isWeekly != (periodicity == Periodicity::Weekly)) continue;
    const std::string sku = SkuOf(periodicity);
    const metagame::PurchasePackData pack{
        .NameKey = std::string(_services->Configs->PremiumConfig->Pricing.NameKey(sku)),
        .MinTour = "Tour1",
        .BuyInfo = {.Sku = sku}};
    _impressionId = _services->Analytics->SubscriptionPopupShow(&pack, _options.Location, "", Type(),
                                                                _options.IsAutoShow, &popup);
  }
}

void Controller::Destroy() {
  // Only a popup that was reported as shown is reported as closed, and clearing the flag keeps a
  // second call from reporting it again.
  if (std::exchange(_isReported, false) && _services)
    _services->Analytics->SubscriptionPopupClose(_options.Location, Type(), /*isAutoShow=*/false);
  BattlePassPopupViewController::Destroy();
}

void Controller::OnPurchase(Periodicity periodicity) {
  // Checked before the loading cover appears, so the popup stays usable after the message.
  if (!_services->Configs->PremiumConfig->AcquirePremiumEnabled)
    return ShowToast(_services, "inbox_disabled");
  TView().SetLoading(true);
  // The handler is kept in a member so that it outlives this call, since its result comes later
  // through the events below.
  _purchase = CreateProPassPurchaseHandler(
      _services, SkuOf(periodicity),
      {.Location = _options.Location,
       .Period = periodicity == Periodicity::Weekly ? "PurchaseWeeklyButton" : "PurchaseMonthlyButton",
       .PopupKind = core::Name(Type()),
       .IsAutoShow = _options.IsAutoShow,
       .ImpressionId = _impressionId});
  _purchase->Failed.Add<&Self::OnFailed>(this);
  _buying = _purchase->Succeeded.Add([this](const BasicPurchaseHandler::Purchase&) { OnPurchased(); });
  // Comes after both events are connected, so that no result can arrive without a listener.
  _purchase->RequestPurchase();
}

// A player who cancels the purchase may choose again.
void Controller::OnFailed() { _purchase->IsCancelled() ? TView().SetLoading(false) : Close(); }

void Controller::OnPurchased() {
  // The callback runs when this popup is closing, so it holds its own reference to the parent and
  // its own services instead of using this controller. It tests both, because the parent may be
  // gone by then.
  Close([below = core::Ref<ViewController>(Parent()), services = _services] {
    if (below && services)
      below->PresentViewController(CreateProPassPurchaseFeedBackViewController(services));
  });
}

void Controller::OnInfo() {
  PresentViewController(CreateBattlePassInfoPopupViewController(_services, _season));
}

// OpenPage returns a function, which is called at once.
void Controller::OnTermsOfUse() { OpenPage(device::MakeAddressOpener(), "terms")(); }
void Controller::OnPrivacyPolicy() { OpenPage(device::MakeAddressOpener(), "privacy")(); }

std::shared_ptr<Controller> CreateBattlePassConversionPopupViewController(const Services& services,
                                                                          ProPassPopupOptions options) {
  const configuration::RemoteConfiguration& remote = services->Configuration->RemoteConfiguration();
  // The flag is read before options is moved below. The controller takes its settings by value, so
  // it keeps its own copy of the configuration chosen here.
  const Controller::Settings& settings =
      options.IsContextual ? remote.ProPassContextualPopupConfiguration : remote.ProPassPopupConfiguration;
  return core::Make<Controller>(services, services->Caches->SeasonCache->CurrentSeason(), std::move(options),
                                settings);
}

std::shared_ptr<Controller> OfferProPass(ViewController& over, const Services& services,
                                         ProPassPopupOptions options) {
  const metagame::MetagamePremiumCache& pass = *services->Caches->PremiumCache;
  // Tells the player and returns null if the pass is switched off or its purchase is blocked, so
  // callers have to test the result.
  if (!pass.IsEnabled() || pass.IsPurchaseBlocked) {
    ShowToast(services, "pro_pass_not_available");
    return nullptr;
  }
  // Copied first, because the next line moves options away.
  const bool isAboutPerks = options.IsAboutPerks;
  const auto popup = CreateBattlePassConversionPopupViewController(services, std::move(options));
  // Has to come before the popup is presented, because its kind is reported at that moment.
  if (!isAboutPerks) popup->WithPeriodicity();
  over.PresentViewController(popup);
  return popup;
}

}  // namespace ui
