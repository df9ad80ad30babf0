/*
 * Runs the popup that shows a bag's content and lets the player unlock, queue, speed up, open or
 * buy it. The view builds all its parts once; SetupCommon hides the optional ones, and the other
 * Setup methods then show those that suit the bag's state, so SetupCommon has to come first. One
 * controller follows a bag in a slot: it reads the cache and the clock, picks the setup and checks
 * again whenever the view ticks. The other shows a fixed ShopBagsInfo, which DescribeBag can make
 * for a reward.
 */
#include "ui/screens/rewards/bag_content_view.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "ui/cards/widget_factory.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/season/pro_pass_popup.h"

namespace ui {

using metagame::MetagameBagState;

// Gives nothing without a league cache, without a current league or with a bonus below 1 percent;
// callers then leave the bonus pill hidden.
std::optional<LocalizedString> GetLeaguePerk(const Services& services) {
  const auto& cache = services->Caches->LeagueCache;
  const std::string type = cache ? cache->GetCurrentLeague().Type : "";
  if (type.empty()) return {};
  const metagame::LeagueInfoHolder& league = services->Configs->LeaguesConfig->GetLeagueInfo(type);
  if (league.RewardBonusPercentage() < 1) return {};
  return Localizer::Localize("league_division_perk",
                             {league.RewardBonusPercentage(), Localizer::Localize(league.NameKey)});
}

// Nothing is hidden yet when this returns; SetupCommon does that. The buttons created with an
// empty caption get theirs later, from SetupSpeedUp, ShowPrice and SetupForShop, because it
// contains a number that isn't known here.
BagContentView& BagContentView::Create() {
  auto& view = PopupView::Create<BagContentView>("BagContentView", "bag_any_name");
  view._bag = &BagContentDescriptionView::Create(view.Panel());
  view._content = &BagContentPanel::Create(view.Panel(), 870);
  view._leagueBonus = &theme::CreatePill(view.Panel(), "", theme::Tone::Gold);
  view._timeLabel = &theme::CreateLabel(view.Panel(), "clock", "");
  view._turningClock = &AnimatedClock::Create(view._timeLabel->GetTransform());
  view._turningClock->GetTransform().SetSiblingIndex(1);  // before the text
  view._message = &view.AddText("");

  using theme::ButtonStyle;
  const auto add = [&](const char* name, const char* key, core::Event<>& clicked, const ButtonStyle& style) {
    return &view.AddButton(name, key, clicked, style);
  };
  view._startUnlocking =
      add("StartUnlocking", "bag_start_unlocking_button", view.StartUnlockingClicked, ButtonStyle::Green);
  view._addToQueue = add("AddToQueue", "bag_add_to_queue_button", view.AddToQueueClicked, ButtonStyle::Green);
  view._speedUp = add("SpeedUp", "", view.SpeedUpClicked, ButtonStyle::Orange);
  view._startPass =
      add("StartPass", "bag_queue_pro_pass_banner_description", view.StartPassClicked, ButtonStyle::Violet);
  view._openNow = add("OpenNow", "", view.OpenNowClicked, ButtonStyle::Blue);
  view._buy = add("Buy", "", view.BuyClicked, ButtonStyle::Green);
  return view;
}

// Puts the view back to a common start, so it can be called again on a view in use. It returns the
// content panel because tickets have to be added after the panel's own Setup, which clears it. The
// tour is joined to the title only if it has a text, so that no dash is left dangling.
BagContentPanel& BagContentView::SetupCommon(const LocalizedString& bagName, const LocalizedString& tourName,
                                             const assets::SpritePromise& bagImage,
                                             const BagContentData& content, std::string_view descriptionKey) {
  SetTitle(tourName.Text.empty() ? bagName : LocalizedString(bagName.Text + " - " + tourName.Text));
  _bag->Setup(bagImage, descriptionKey);
  _content->Setup(content);
  for (core::Behaviour* part : std::initializer_list<core::Behaviour*>{
           _leagueBonus.Get(), _timeLabel.Get(), _message.Get(), _startUnlocking.Get(), _addToQueue.Get(),
           _speedUp.Get(), _startPass.Get(), _openNow.Get(), _buy.Get()})
    part->GetObject().SetActive(false);
  // Ticks stay off unless a setup for a locked or unlocking bag turns them on, so a bag for sale
  // or in a ranking never ticks.
  _shouldTick = false;
  return *_content;
}

void BagContentView::ShowTime(std::string_view key, const std::string& time, bool isPassing) {
  theme::IconOf(*_timeLabel).GetObject().SetActive(!isPassing);
  _turningClock->GetObject().SetActive(isPassing);
  theme::CaptionOf(*_timeLabel).SetText(Localizer::Localize(key).Text + ": " + time);
  _timeLabel->GetObject().SetActive(true);
}

void BagContentView::ShowPrice(int32_t gemCost) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*_openNow), "bag_open_now_button", {gemCost});
  _openNow->GetObject().SetActive(true);
}

// Also the base for the two setups below, which call it and then replace the start button. It
// ticks although its time stands still, since another slot may start or finish unlocking meanwhile
// and change what this bag can do.
void BagContentView::SetupLockedBag(int64_t totalTimeToOpen, int32_t gemCost) {
  ShowTime("bag_unlocking_takes_label", MetagameUtil::SimplePrettyStringFromSeconds(totalTimeToOpen).Text,
           false);
  ShowPrice(gemCost);
  _startUnlocking->GetObject().SetActive(true);
  _shouldTick = true;
}

void BagContentView::SetupLockedBagAnotherInProgress(int64_t totalTimeToOpen, int32_t gemCost,
                                                     bool offersPass) {
  SetupLockedBag(totalTimeToOpen, gemCost);
  _startUnlocking->GetObject().SetActive(false);
  Localizer::ApplyLocalization(_message.Get(), "bag_another_in_progress");
  _message->GetObject().SetActive(true);
  _startPass->GetObject().SetActive(offersPass);
}

void BagContentView::HidePassOffer() { _startPass->GetObject().SetActive(false); }

void BagContentView::SetupAddToQueue(int64_t totalTimeToOpen, int32_t gemCost) {
  SetupLockedBag(totalTimeToOpen, gemCost);
  _startUnlocking->GetObject().SetActive(false);
  _addToQueue->GetObject().SetActive(true);
}

// Runs on each tick too, so it just rewrites the time and price and leaves the speed-up button
// alone. The clock can pass the unlock time before the bag's state is read again: 3 seconds late
// gives -3, shown as 0.
void BagContentView::SetupUnlockingInProgress(int64_t secondsLeft, int32_t gemCost) {
  ShowTime("bag_opens_in_label", MetagameUtil::PrettyStringFromSeconds(std::max<int64_t>(0, secondsLeft)),
           true);
  ShowPrice(gemCost);
  _shouldTick = true;
}

void BagContentView::SetupForShop(int32_t price) {
  theme::CaptionOf(*_buy).SetText("<sprite name=\"gem\"> " + core::FormatNumber(price, "n0"));
  _buy->GetObject().SetActive(true);
}

// Judges by which button is active, so it has a meaning only after a setup for a locked or
// unlocking bag.
AnimatedButton& BagContentView::PrimaryButton() const {
  return _startUnlocking->GetObject().IsActive() ? *_startUnlocking : *_openNow;
}

// The text must be set before it is measured. A width of 312.4 is rounded up to 313, and 40 of
// padding makes the pill 353 wide.
void BagContentView::SetupLeagueBonus(const LocalizedString& bonus) {
  Text& words = theme::CaptionOf(*_leagueBonus);
  Localizer::ApplyLocalization(&words, bonus);
  _leagueBonus->GetRect().SetSize({std::ceil(words.Measure().x) + 40, 60});
  _leagueBonus->GetObject().SetActive(true);
}

// Shares the message with SetupLockedBagAnotherInProgress, so a later call replaces or hides that
// text.
void BagContentView::SetupPrizeCapped(bool capped) {
  if (capped) Localizer::ApplyLocalization(_message.Get(), "club_league_individual_capping");
  _message->GetObject().SetActive(capped);
}

void BagContentView::SetupSpeedUp(int32_t minutes) {
  _speedUp->GetObject().SetActive(minutes > 0);
  Localizer::ApplyLocalization(&theme::CaptionOf(*_speedUp), "label_speed_up_button", {minutes});
}
void BagContentView::SetSpeedUpButtonEnabled(bool enabled) { _speedUp->SetInteractable(enabled); }

// The timer isn't even asked while ticks are off.
void BagContentView::Update() {
  if (_shouldTick && _ticks.ShouldUpdate()) Ticked();
}

static constexpr const char* kLocation = "BagContentView";

BagContentViewController::BagContentViewController(const Services& services,
                                                   std::shared_ptr<IWalletViewController> wallet,
                                                   int32_t slotIndex)
    : PopupViewController(BagContentView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _slotIndex(slotIndex) {
  // Handlers are added here and not in Setup, which runs again when the bag's state changes and
  // would add them a second time. Setup comes last, as it needs the services and the slot.
  BagContentView& view = TView();
  view.OpenNowClicked.Add<&BagContentViewController::OnOpenNow>(this);
  view.StartUnlockingClicked.Add<&BagContentViewController::OnStartUnlocking>(this);
  view.AddToQueueClicked.Add<&BagContentViewController::OnAddToQueue>(this);
  view.SpeedUpClicked.Add<&BagContentViewController::OnSpeedUp>(this);
  view.StartPassClicked.Add<&BagContentViewController::OnStartPass>(this);
  view.Ticked.Add<&BagContentViewController::Tick>(this);
  Setup();
}

// Looks the bag up in the cache on each call, so that callers see its present state. An index
// outside the cached bags makes at() throw.
const metagame::MetagameMatchBag& BagContentViewController::Bag() const {
  return _services->Caches->BagCache->MatchBags().at(size_t(_slotIndex));
}

int32_t BagContentViewController::GemCost() const {
  return _services->Caches->BagCache->GetHardCurrencyAmountToForceOpen(_slotIndex);
}

// Rebuilds the whole popup for the bag's present state, at construction and again from Tick. A
// type without a configuration throws, but missing assets just leave the name, picture and
// description empty.
void BagContentViewController::Setup() {
  const metagame::MetagameMatchBag& bag = Bag();
  const metagame::MetagameBagsConfig& bags = *_services->Configs->BagsConfig;
  const metagame::MatchBagConfig* const config = bags.GetMatchBagConfigWithType(bag.Type);
  if (!config) throw core::OutOfRange("no bag is of the type " + bag.Type);
  const bool isTutorial = config->SubType == "tutorial";
  const auto& distribution = config->PrizePerTour.at(config->PrizeKeyOf(bag));

  const auto assets = _services->BagAssets->GetBagAssetsByType(bag.Type);
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  BagContentPanel& content = TView().SetupCommon(
      assets ? Localizer::Localize(assets->NameKey) : LocalizedString(),
      tours.TourExists(bag.TourId) ? assets::GetTourLabel(tours.GetTourById(bag.TourId)) : LocalizedString(),
      assets ? _services->BagAssets->GetBagSpritePromise(assets) : nullptr,
      isTutorial ? BagContentData::FromTutorialBag(distribution)
                 : BagContentData::FromRegularBag(distribution, *config),
      assets ? assets->BagDescriptionKey : "");
  if (!isTutorial)
    content.AddTickets(distribution.Tickets, *_services->ItemAssets, *_services->Caches->PlayerTokensCache);
  if (const auto perk = GetLeaguePerk(_services)) TView().SetupLeagueBonus(*perk);

  const metagame::MetagamePremiumCache& premium = *_services->Caches->PremiumCache;
  // Both values are kept for Tick, which calls Setup again when either differs.
  _state = bag.GetBagState(*_services->Clock);
  _isAnotherUnlocking = _services->Caches->BagCache->IsAnotherBagAlreadyUnlocking(_slotIndex);
  switch (_state) {
    // The two speed-up reports are sent once per Setup and not on every tick, as Tick refreshes
    // the countdown without coming through here.
    case MetagameBagState::BAG_OPENING: {
      TView().SetupUnlockingInProgress(bag.UnlockAt - _services->Clock->Now(), GemCost());
      liveops::IRudaraAds& ads = *_services->Ads;
      ads.ReportRewardedButtonAnalytics("bagSpeedUpVideoAds");
      if (!ads.CanSpeedUpBags(bag.BagIndex, true)) break;
      TView().SetupSpeedUp(ads.SpeedUpMinutes());
      _services->Analytics->ShowSpeedUpButton(kLocation);
      break;
    }
    case MetagameBagState::BAG_QUEUED:
      TView().SetupLockedBagAnotherInProgress(config->SecondsToOpen, GemCost(), false);
      break;
    // Unlocking hasn't begun in this state, so the full time is shown. Without another bag
    // unlocking, this one can start; otherwise it can join the queue if the player has one, or
    // else has to wait. OffersPass stays in the last branch because calling it records an offer as
    // shown.
    case MetagameBagState::BAG_READY_TO_OPEN:
      if (!_isAnotherUnlocking)
        TView().SetupLockedBag(config->SecondsToOpen, GemCost());
      else if (premium.IsBagQueueEnabled())
        TView().SetupAddToQueue(config->SecondsToOpen, GemCost());
      else
        TView().SetupLockedBagAnotherInProgress(config->SecondsToOpen, GemCost(), OffersPass());
      break;
    // In other states the popup keeps just the common content and doesn't tick.
    default: break;
  }
}

// Closes the popup once the bag can be collected or its slot is empty. A change in this bag's
// state, or in whether another bag is unlocking, calls for a full Setup; otherwise only a running
// countdown is refreshed, which keeps the other parts as they are.
void BagContentViewController::Tick() {
  if (IsLeaving()) return;
  const MetagameBagState state = Bag().GetBagState(*_services->Clock);
  if (state == MetagameBagState::BAG_COLLECT || state == MetagameBagState::BAG_EMPTY) return Close();
  if (state != _state ||
      _isAnotherUnlocking != _services->Caches->BagCache->IsAnotherBagAlreadyUnlocking(_slotIndex))
    return Setup();
  if (state == MetagameBagState::BAG_OPENING)
    TView().SetupUnlockingInProgress(Bag().UnlockAt - _services->Clock->Now(), GemCost());
}

// The wallet is required here, while the ranking popup below can do without one.
void BagContentViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
}

// Opening waits until the popup has closed. The controller may be gone by then, so the callback
// holds a ref and checks it.
void BagContentViewController::OnOpenNow() {
  Close([self = core::Ref<BagContentViewController>(this)] {
    if (self) self->OpenNow();
  });
}

// Closes without waiting for the answer to the unlock request.
void BagContentViewController::OnStartUnlocking() {
  _services->Analytics->StartOpeningBag(Bag().Type, Bag().TourId);
  CreateBagsClient(_services)->UnlockBag(_slotIndex).Forget();
  Close();
}

void BagContentViewController::OnAddToQueue() {
  _services->Analytics->AddBagToQueue(Bag().Type, Bag().TourId);
  CreateBagsClient(_services)->AddBagToQueue(_slotIndex).Forget();
  Close();
}

// Whether to offer the pro pass, which lets players queue bags. Operators may limit the offer to once a day.
bool BagContentViewController::OffersPass() const {
  constexpr const char* lastShown = "LastBagQueueConversionSeen";
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::MetagamePremiumCache& premium = *caches.PremiumCache;
  metagame::MetagameLifetimeEvents events([player = caches.PlayerCache] { return player->PublicId(); });
  const core::DateTime now = core::DateTime::LocalNow();
  const bool isOnceADay =
      _services->Configuration->RemoteConfiguration().TourMechanicConfiguration.ShowProPassBannerOncePerDay;
  // The daily limit goes by the local calendar day and not by 24 hours: an offer shown at 23:50
  // lies before the next midnight, so at 00:10 the pass may be offered again.
  if (!premium.IsEnabled() || premium.IsActive() || premium.IsPurchaseBlocked ||
      !premium.Perks().BagQueueEnabled || !caches.SeasonCache->CurrentSeason() ||
      (isOnceADay && events.GetLongData(lastShown) >= now.Date().UnixSeconds()))
    return false;
  // Returning true counts as showing the offer, so call this only when the result decides what is
  // displayed. With the daily limit on, a second call on the same day returns false, even from a
  // repeated Setup.
  events.SetLongData(lastShown, now.UnixSeconds());
  return true;
}

void BagContentViewController::OnStartPass() {
  constexpr const char* location = "BagQueue";
  const auto popup = CreateBattlePassConversionPopupViewController(_services, {.Location = location});
  popup->WithPeriodicity();
  // The handler uses `this`, so its connection is kept in a member of the controller. If the pass
  // is active once the offer closes, this popup closes too, since its choices were set up for a
  // player without the pass.
  _offeringPass = popup->Closed.Add([this] {
    _services->Analytics->SubscriptionPopupClose(
        location, BattlePassSubscriptionPopupType::BattlePassConversionPopupWithPeriodicity,
        /*isAutoShow=*/false);
    if (_services->Caches->PremiumCache->IsActive()) Close();
  });
  PresentViewController(popup);
  TView().HidePassOffer();
}

core::Task<> BagContentViewController::SpeedUp() {
  // The popup may be closed and destroyed while the video plays, so whatever is needed after
  // co_await is copied to locals first. From there on, members are used only after `self` has been
  // checked.
  const auto services = _services;
  const core::Ref<BagContentViewController> self = this;
  const int32_t index = _slotIndex;
  const std::string type = Bag().Type, tour = Bag().TourId;
  // A bag that hasn't started has its whole unlocking time left; one that has, the time until
  // UnlockAt. Unlocking at 5000 with the clock at 3200 leaves 1800 seconds.
  const int64_t left = Bag().GetBagState(*services->Clock) == MetagameBagState::BAG_READY_TO_OPEN
                           ? services->Configs->BagsConfig->GetTotalSecondsToOpen(type)
                           : Bag().UnlockAt - services->Clock->Now();
  // Stays disabled until the end of this method, so that a second tap can't ask for another video
  // meanwhile.
  TView().SetSpeedUpButtonEnabled(false);
  try {
    const liveops::IRudaraAds::SpeedUp given = co_await services->Ads->BagSpeedUp(index);
    services->Analytics->BagSpeedUp(type, tour, left, given.Minutes, given.RemainingForBag,
                                    given.RemainingToday);
  } catch (const liveops::AdFailure&) {
    services->Analytics->BagSpeedUpNoVideo(type, tour, left);
    if (self) ShowToast(services, "alert_no_video_available");
  }
  if (self && self->View()) Tick();
  // Checked again because Tick may have closed the popup, for instance when the speed-up finished
  // the unlocking.
  if (!self || !self->View()) co_return;
  // Comes after Tick, whose Setup may have shown the button again. When no further speed-up is
  // allowed, 0 minutes hides it.
  TView().SetupSpeedUp(services->Ads->CanSpeedUpBags(Bag().BagIndex, false) ? services->Ads->SpeedUpMinutes()
                                                                            : 0);
  TView().SetSpeedUpButtonEnabled(true);
}

// Sets the view up once and keeps no slot or state, as nothing here changes while the popup is
// open. The price and the buy button appear only for a bag that is for sale.
BagRankingContentViewController::BagRankingContentViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, const ShopBagsInfo& bag,
    bool isForSale)
    : PopupViewController(BagContentView::Create()), _wallet(std::move(wallet)) {
  TView()
      .SetupCommon(bag.CellTitle, bag.TourName, bag.BagSprite, bag.Content)
      .AddTickets(bag.Tickets, *services->ItemAssets, *services->Caches->PlayerTokensCache);
  if (const auto perk = GetLeaguePerk(services)) TView().SetupLeagueBonus(*perk);
  if (isForSale) TView().SetupForShop(bag.CellPrice);
  TView().BuyClicked.Add<&BagRankingContentViewController::BuyClicked>(this);
}

void BagRankingContentViewController::Present() {
  if (_wallet) _wallet->AddOnView(TView());
  PopupViewController::Present();
}

std::shared_ptr<BagContentViewController> CreateBagContentViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, int32_t slotIndex) {
  return core::Make<BagContentViewController>(services, std::move(wallet), slotIndex);
}

std::shared_ptr<BagRankingContentViewController> CreateRankingBagPopupController(
    const Services& services, const ShopBagsInfo& bag, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<BagRankingContentViewController>(services, std::move(wallet), bag, false);
}

// Returns nothing for an unknown type or a tour without prizes. The check has to come first, since
// FromBag and the tickets both look the tour up with at(). PackId and CellPrice keep their
// defaults, so the result describes a bag but not an offer to buy it.
std::optional<ShopBagsInfo> DescribeBag(const Services& services, const std::string& bagType,
                                        const std::string& tourId) {
  const auto* bag = services->Configs->BagsConfig->GetMatchBagConfigWithType(bagType);
  if (!bag || !bag->PrizePerTour.contains(tourId)) return std::nullopt;
  const assets::OfferTexts texts = OfferTextsOf(services);
  const assets::BagAssetsRepository& assets = *services->BagAssets;
  return ShopBagsInfo{.BagType = bagType,
                      .CellTitle = texts.FormatBagPrizeDescription(bagType),
                      .TourName = texts.FormatBagsTourDescription(tourId),
                      .BagSprite = assets.GetBagSpritePromise(assets.GetBagAssetsByType(bagType)),
                      .Content = BagContentData::FromBag(*bag, tourId),
                      .Tickets = bag->PrizePerTour.at(tourId).Tickets};
}

// Returns a card for any reward, but adds an info button only for a match bag that DescribeBag can
// describe. The category is tested first, so Bag() is read only on a bag reward.
SquareCardView& GetSquareRewardInfoCard(theme::Parent parent, const Services& services,
                                        const std::string& rewardId, int32_t quantity,
                                        std::function<void(const ShopBagsInfo&)> showBag) {
  SquareCardView& card = services->WidgetFactory->GetSquareRewardCard(parent, rewardId, quantity);
  const auto reward = services->RewardConfigs->GetRewardConfig(rewardId);
  if (reward->Category != metagame::RewardCategory::BagRewardCategory ||
      reward->Bag().Type != metagame::BagConfigType::MatchBag)
    return card;
  // The callback owns its copy of the description and of `showBag`, because it can be tapped long
  // after this function has returned.
  if (auto bag = DescribeBag(services, reward->Bag().Subtype, reward->Bag().TourId))
    card.SetInfoButtonCallback([bag = std::move(*bag), showBag = std::move(showBag)] { showBag(bag); });
  return card;
}

}  // namespace ui
