/*
 * Builds the tower's entry popup and starts a run from it. The controller fills the view from the
 * provider's cached state, asks the provider to update, and fills it again; each frame it also
 * refreshes the countdown to the next free entry. Play starts a run with a charger that takes
 * coins or gems, while the other button shows a video first. Both paths share one busy flag, which
 * blocks a second start and the back key, and a successful start closes the popup through the same
 * handler.
 */
#include "ui/screens/tower/entry_popup.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/events/metagame_providers_collection.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/tower/charger.h"
#include "ui/screens/tower/reward_view.h"
#include "ui/screens/tower/tower_assets.h"
#include "ui/theme/widgets.h"

namespace ui {

using metagame::StartTowerOfFortuneStatus;
using metagame::TowerOfFortuneCurrency;
using metagame::TowerOfFortuneProvider;
using theme::ButtonStyle;

TowerOfFortunePopupView& TowerOfFortunePopupView::Create(bool isUnlocked) {
  constexpr core::Vector2 stageSize{873, 560};
  auto& view = PopupView::Create<TowerOfFortunePopupView>("TowerOfFortunePopupView", "feature_tower");
  view._isUnlocked = isUnlocked;
  Image& stage = theme::CreateStage(view.Panel(), stageSize, theme::CardSurface(theme::Tone::Violet));
  theme::Place(theme::CreateIcon(stage, "rays"), {}, {1300, 1300}).color = core::Color::White.WithAlpha(0.2f);
  view._rewards = &RectTransform::Create("Rewards", &stage.GetTransform());
  view._rewards->Fill();
  view._rewards->GetObject().Add<Row>(StackStyle{.spacing = 40});
  // The machine stands beside the title, and is larger than the title's band.
  view._machine = &theme::Pin(theme::CreateIcon(*view.Title().GetTransform().Parent(), ""), {0, 0.5f},
                              {76, 22}, {160, 178});
  view._info = &view.AddText("");
  view._timer = &view.AddText("", theme::Strong(theme::Ink, 42));
  view._play = &view.AddButton("Play", "", view.PlayClicked, ButtonStyle::Green);
  view._ads = &view.AddButton("EnterWithAds", "tower_of_fortune_enter_video", view.AdsClicked);
  view._loading = &PurchaseLoadingModal::Create(view.GetTransform());
  return view;
}

void TowerOfFortunePopupView::ShowLoading() { _loading->ShowLoading(); }
void TowerOfFortunePopupView::HideLoading() { _loading->HideLoading(); }

static LocalizedString DescribePremium(const TowerOfFortuneProvider& provider) {
  LocalizedString text =
      Localizer::Localize("tower_of_fortune_premium_description", {provider.GetEntryMultiplier()});
  // The second line appears only when there are extra jackpots, so a count of 0 isn't shown to the
  // player.
  if (const int32_t jackpots = provider.GetAdditionalJackpots(); jackpots > 0)
    text.Text += "\n" + Localizer::Localize("tower_of_fortune_additional_jackpots", {jackpots}).Text;
  return text;
}

// Runs again after an update of the provider, so the title, machine and buttons are set on each
// pass, whatever the last one left.
void TowerOfFortunePopupView::Setup(const Services& services, TowerOfFortuneProvider& provider, int64_t now) {
  const bool isOpen = provider.HasActiveInstance(now);
  const bool isPremium = isOpen && provider.IsPremiumEntry();
  using enum metagame::TowerOfFortuneFloorKind;
  const auto art = core::Make<TowerOfFortuneAssetsFactory>(services->AssetBundleLibrary);
  _machine->sprite = art->LoadFloorLook(isPremium ? Lucky : Normal).DrawCan(300, /*isOpen=*/false);
  theme::Dress(Title(), isPremium ? theme::GoldTitle(72) : theme::Title(72));
  _play->GetObject().SetActive(isOpen);
  // Hidden first, so that the early return below leaves no way in once the event is over; the last
  // line brings it back if a video is on offer.
  _ads->GetObject().SetActive(false);
  if (!isOpen) return Localizer::ApplyLocalization(_info.Get(), "event_ended");
  const int32_t jackpot = provider.CalculateFirstJackpotLevel();
  if (isPremium)
    Localizer::ApplyLocalization(_info.Get(), DescribePremium(provider));
  else if (_isUnlocked)
    Localizer::ApplyLocalization(_info.Get(), "tower_of_fortune_unlocked");
  else if (jackpot > 0)
    Localizer::ApplyLocalization(_info.Get(), "lucky_can_machine_lets_play_description", {jackpot});
  else
    Localizer::ApplyLocalization(_info.Get(), "tower_of_fortune_info_cards");
  SetupRewards(services, provider);
  SetupEntryCost(provider, now);
  const bool costsGems = provider.GetEntryCost(now)->Type == TowerOfFortuneCurrency::kHardCurrency;
  _ads->GetObject().SetActive(costsGems && services->Ads->CanEnterTowerOfFortune());
}

void TowerOfFortunePopupView::SetupEntryCost(TowerOfFortuneProvider& provider, int64_t now) {
  Text& caption = theme::CaptionOf(*_play);
  const TowerOfFortuneCurrency cost = *provider.GetEntryCost(now);
  // Free entries and tickets are shown as one number: 1 free entry and 2 tickets read as 3. The
  // sum is used only if the provider says that this entry is free.
  const int64_t free = provider.GetRemainingFreeEntries(now) + provider.GetPlayerRemainingTickets();
  if (provider.IsFreeEntry(now))
    Localizer::ApplyLocalization(&caption, "free_entry_amount", {free});
  else
    Localizer::ApplyLocalization(&caption,
                                 cost.Type == TowerOfFortuneCurrency::kHardCurrency
                                     ? "tower_of_fortune_enter_for"
                                     : "tower_of_fortune_enter_for_coins",
                                 {core::FormatNumber(cost.Amount, "N0")});
}

void TowerOfFortunePopupView::SetupRewards(const Services& services, const TowerOfFortuneProvider& provider) {
  constexpr core::Vector2 usual{230, 300}, highlighted{300, 390};
  const bool isPremium = provider.IsPremiumEntry();
  int others = 0;  // prizes that aren't exclusive
  // Setup may run more than once, so the prizes of the previous pass go first.
  for (core::Transform& prize : _rewards->Children()) prize.GetObject().Destroy();
  for (const metagame::TowerOfFortuneAnnouncedPrize& prize : provider.GetAnnouncedPrizes()) {
    RectTransform& place = RectTransform::Create("Prize", _rewards.Get());
    place.SetSize(prize.Highlight ? highlighted : usual);
    auto& view = TowerOfFortuneRewardView::Create(place);
    view.Setup(services, prize.Id, 0);
    // Exclusive prizes get the brighter gilding, and so do the first two others. The counter moves
    // only for a prize that isn't exclusive, because || stops early: for an exclusive prize, then
    // A, B and C, the results are true, true, true, false.
    if (isPremium) view.Gild(prize.Exclusive || others++ < 2);
    if (!prize.Exclusive) continue;
    const theme::Tone& tone = isPremium ? theme::Tone::Violet : theme::Tone::Gold;
    Image& tag = theme::Pin(theme::CreatePill(place, "", tone), {0.5f, 0}, {}, {290, 60});
    Localizer::ApplyLocalization(&theme::CaptionOf(tag), "exclusive_title");
  }
}

void TowerOfFortunePopupView::SetTimeToFreeEntry(int64_t seconds) {
  // Called each frame, so the text is rebuilt only when the second changes. The field starts at
  // -1, which lets a first call with 0 through to hide the timer.
  if (std::exchange(_shownTime, seconds) == seconds) return;
  _timer->GetObject().SetActive(seconds > 0);
  if (seconds > 0)
    Localizer::ApplyLocalization(_timer.Get(), "tower_of_fortune_next_free_entry",
                                 {MetagameUtil::PrettyStringFromSeconds(seconds)});
}

// The popup

TowerOfFortunePopupViewController::TowerOfFortunePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, bool isUnlocked)
    : PopupViewController(TowerOfFortunePopupView::Create(isUnlocked)),
      _services(services),
      _wallet(std::move(wallet)) {
  TView().PlayClicked.Add<&TowerOfFortunePopupViewController::OnPlay>(this);
  TView().AdsClicked.Add<&TowerOfFortunePopupViewController::OnAds>(this);
  TView().Updated.Add<&TowerOfFortunePopupViewController::OnUpdate>(this);
  UpdateCacheAndView().Forget();
}

TowerOfFortuneProvider& TowerOfFortunePopupViewController::Tower() const {
  return *_services->Providers->TowerOfFortune;
}

void TowerOfFortunePopupViewController::Present() {
  PopupViewController::Present();
  _wallet->AddOnView(TView());
  _services->Analytics->LuckyCanMachinePopupSeen(Tower());
}

void TowerOfFortunePopupViewController::Back() {
  if (!_isBusy) Close();
}

void TowerOfFortunePopupViewController::SetupView() {
  const int64_t now = _services->Clock->Now();
  _isFree = Tower().IsFreeEntry(now);
  TView().Setup(_services, Tower(), now);
  OnUpdate();
}

// Shows what is known at once, and updates it later.
core::Task<> TowerOfFortunePopupViewController::UpdateCacheAndView() {
  SetupView();
  const core::Task<> updating = Tower().Update(false);
  // Ended returns on failure too, so the popup is filled again either way.
  co_await updating.Ended();
  updating.Forget();
  // The popup may have closed during the wait.
  if (View()) SetupView();
}

void TowerOfFortunePopupViewController::OnUpdate() {
  const int64_t left = Tower().GetNextEntryIntervalResetTime() - _services->Clock->Now();
  // With 12 seconds left the timer shows 12; at -3, or while an entry is free already, it gets 0
  // and hides.
  TView().SetTimeToFreeEntry(_isFree ? 0 : std::max<int64_t>(left, 0));
  // When the wait is over and the provider grants a free entry, the popup updates itself.
  // SetupView then sets _isFree, which keeps the next frame from starting another update.
  if (left <= 0 && !_isFree && Tower().IsFreeEntry(_services->Clock->Now())) UpdateCacheAndView().Forget();
}

void TowerOfFortunePopupViewController::OnPlay() {
  // exchange sets the flag and returns its old value, so a second tap on this button or on the
  // video button does nothing until the flag is cleared.
  if (!std::exchange(_isBusy, true)) Play().Forget();
}
void TowerOfFortunePopupViewController::OnAds() {
  if (!std::exchange(_isBusy, true)) EnterWithAds().Forget();
}

bool TowerOfFortunePopupViewController::OnStarted(StartTowerOfFortuneStatus status) {
  _isBusy = false;
  if (status == StartTowerOfFortuneStatus::TowerOfFortuneStartedWithSuccess) {
    // Set before closing, because the popup's owner reads it through HasEntered to learn whether
    // to open the tower.
    _hasEntered = true;
    Close();
    return true;
  }
  const bool isOver = status == StartTowerOfFortuneStatus::NoActiveInstance;
  ShowToast(_services, isOver ? "event_ended" : "unknown_error");
  return false;
}

core::Task<> TowerOfFortunePopupViewController::Play() {
  const int64_t now = _services->Clock->Now();
  // The count and the cost are read before the start, so that analytics reports what this entry
  // was made with and not the state after it.
  const int32_t count = Tower().GetEntryCount(now);
  const std::optional<TowerOfFortuneCurrency> cost = Tower().GetEntryCost(now);
  TView().ShowLoading();
  const auto starting = Tower().StartTowerOfFortune(CreateTowerOfFortuneCharger(_services), now);
  co_await starting.Ended();
  // Once the popup is gone, its view must not be touched.
  if (!View()) co_return starting.Forget();
  TView().HideLoading();
  if (!starting.HasSucceeded()) co_return starting.Forget();  // the failed request restarts the game
  const metagame::StartTowerOfFortuneResult started = starting.Get();
  if (started.Status == StartTowerOfFortuneStatus::CannotPayEntryCost) {
    // The flag stays set while the gem offer is open. Whatever the player does there, the run
    // isn't started again from here; it takes another press of a button.
    const core::Task<bool> offering = OfferGems(this, _services, OfferFor(started.Payment), _wallet);
    co_await offering;
    _isBusy = false;
  } else if (OnStarted(started.Status)) {
    _services->Analytics->LuckyCanMachineEntered(Tower(), *cost, count);
  }
}

core::Task<> TowerOfFortunePopupViewController::EnterWithAds() {
  try {
    const core::Task<> watching = _services->Ads->EnterTowerOfFortune();
    co_await watching;
    TView().ShowLoading();
    // The clock is read after the video, since watching it takes time.
    const auto starting = Tower().StartTowerOfFortuneWithAds(_services->Clock->Now());
    // Waiting for the end first hides the loading cover whether or not the start succeeded; the
    // status is taken only afterwards.
    co_await starting.Ended();
    if (View()) TView().HideLoading();
    const StartTowerOfFortuneStatus status = co_await starting;
    if (OnStarted(status)) _services->Analytics->LuckyCanMachineEntryWithAds(Tower());
  } catch (const liveops::AdFailure& error) {
    // This path doesn't pass through OnStarted, so without this line both buttons and the back key
    // would stay blocked.
    _isBusy = false;
    ShowToast(_services, error.what());
  }
}

std::shared_ptr<TowerOfFortunePopupViewController> CreateTowerOfFortunePopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, bool isUnlocked) {
  return core::Make<TowerOfFortunePopupViewController>(services, std::move(wallet), isUnlocked);
}

}  // namespace ui
