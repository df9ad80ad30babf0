/*
 * Offers one reward at a time for watching a video, on a button that exists only while there is
 * something to offer. Present refreshes the prize configuration and observes the player cache;
 * Update asks Offered for the best kind and hands it to Show, which creates, relabels or destroys
 * the button. A click starts WatchVideo, which holds off updates through _isWatching, mutes the
 * music and runs the coroutine for the current kind. These coroutines copy what they need from the
 * hub before they first wait, since the home screen can be left during the video.
 */
#include "ui/screens/mainhub/home/free_rewards.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/sprite_promise_image_wrapper.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/theme/widgets.h"

namespace ui {

using metagame::WidgetFreeRewardKind;

constexpr int32_t kSmallWord = 30, kLargeWord = 52;  // text sizes on the button

// A button at the screen's left edge.
class FreeRewardButtonView : public AnimatedButton {
 public:
  // Views must be made here: Setup dereferences _picture and _title, which are filled in only by
  // this function.
  static FreeRewardButtonView& Create(RectTransform& place) {
    Image& ground = theme::CreatePanel(place, {}, theme::ButtonSurface(theme::ButtonStyle::Blue, 32));
    ground.GetObject().name = "FreeReward";
    ground.surface.radii[0] = ground.surface.radii[2] = 0;
    ground.GetRect().Fill();
    auto& view = ground.GetObject().Add<FreeRewardButtonView>();
    Image& picture = theme::Pin(theme::CreateIcon(ground, ""), {0.5f, 1}, {-14, -54}, {88, 88});
    view._picture.emplace(picture);
    theme::Pin(theme::CreateIcon(ground, "play"), {0.5f, 1}, {52, -54}, {46, 46});
    view._title =
        &theme::CreateText(ground, "", theme::Caption(theme::ButtonStyle::Blue, kLargeWord).Wrapped());
    view._title->GetRect().Fill(6, 8, 6, 98);
    return view;
  }

  void Setup(const LocalizedString& title, const theme::Tone& tone, assets::SpritePromise picture) {
    GetObject().Get<Image>()->surface.fill = tone.Fill();
    Localizer::ApplyLocalization(_title.Get(), title);
    _picture->SetSprite(std::move(picture));
  }

 private:
  std::optional<assets::SpritePromiseImageWrapper> _picture;
  core::Ref<Text> _title;
};

// Unlike the usual home part, this one builds no view yet, because it isn't known whether there is
// an offer. Show creates the button when it is needed.
FreeRewards::FreeRewards(const HubRef& hub, MainMenuView& home) : HomePart(hub), _home(&home) {}

void FreeRewards::Present() {
  const auto update = [this](const auto&) { Update(); };
  Observe(_hub->Services->Caches->PlayerCache->AddCacheObserverCallback(update));
  UpdateAdsPrizeConfig().Forget();
}

// Removes the button but leaves _reported as it is, so the same offer is not reported as shown
// again when the player returns to home.
void FreeRewards::Dismiss() { Show(FreeRewardKind::None); }

core::Task<> FreeRewards::UpdateAdsPrizeConfig() {
  const Services services = _hub->Services;
  const core::Ref<FreeRewards> self = this;
  try {
    // While this waits the part may go away. Code after it uses the local services, and touches
    // members only through self once that has been checked.
    co_await services->Ads->UpdateAdsPrizeConfigAsync(_hub->Home->Token());
  } catch (const liveops::AdFailure& failure) {
    services->Analytics->AdPrizesUpdateFailed("MainScreen", failure.Code, failure.what());
    if (!self) co_return;
    // With the flag set, Offered returns None until a later refresh succeeds, so no outdated prize
    // is offered. The failure is reported even if the part is gone.
    self->_arePrizesUnknown = true;
    co_return self->Show(FreeRewardKind::None);
  }
  for (const char* placement : {"freeCoinsVideoAds", "widgetFreeReward", "freeStringsVideoAds"})
    services->Ads->ReportRewardedButtonAnalytics(placement);
  if (!self) co_return;
  // Clear the flag before updating, or Offered would still answer None.
  self->_arePrizesUnknown = false;
  self->Update();
}

FreeRewardKind FreeRewards::Offered() const {
  const liveops::IRudaraAds& ads = *_hub->Services->Ads;
  if (_arePrizesUnknown) return FreeRewardKind::None;
  // The order is the priority: if coins and strings are both available, coins are offered, and
  // strings come up only once neither of the others is.
  return ads.CanGetFreeCoins()          ? FreeRewardKind::Coins
         : ads.CanGetWidgetFreeReward() ? FreeRewardKind::Widget
         : ads.CanGetFreeStrings()      ? FreeRewardKind::Strings
                                        : FreeRewardKind::None;
}

void FreeRewards::Update() {
  // Keeps the offer, and with it the button, unchanged while a video runs. WatchVideo updates once
  // it has finished.
  if (_isWatching) return;
  Show(Offered());
  // Must follow Show, which compares the new kind with the old _reported. When nothing is offered
  // this becomes None, so coins that come back later are reported anew; while prizes are unknown
  // it is kept, so a failed refresh doesn't cause a second report.
  if (!_arePrizesUnknown) _reported = _kind;
}

void FreeRewards::Show(FreeRewardKind kind) {
  const std::string prize =
      kind == FreeRewardKind::Widget ? _hub->Services->Ads->WidgetFreeRewardPrize().Id : "";
  // The prize's id is compared too: if the widget reward changes from one bag to another, the kind
  // stays the same but the button needs a new picture.
  if (_kind == kind && _prizeId == prize) return;
  _kind = kind;
  _prizeId = prize;
  if (kind == FreeRewardKind::None) {
    if (_button) _button->GetObject().Destroy();
    return;
  }
  // Relies on a Ref testing false once its object has been destroyed. A change from one kind to
  // another reuses the existing button and its click handler.
  if (!_button) {
    _button = &FreeRewardButtonView::Create(_home->Place(HomePlace::LeftOffer));
    _button->Clicked.Add<&FreeRewards::Watch>(this);
    _home->AddDrawer(HomePlace::LeftOffer, theme::RectOf(*_button),
                     MainMenuViewController::State() == LifecycleState::TabTransition);
  }
  Setup();
  // A new prize of the same kind updates the button without another report.
  if (kind != _reported) ReportShown();
}

void FreeRewards::Setup() {
  const Services& services = _hub->Services;
  const auto words = [](std::string_view key) { return Localizer::Localize(key, {kSmallWord, kLargeWord}); };
  if (_kind == FreeRewardKind::Coins)
    return _button->Setup(words("free_coins_main_menu_label"), theme::Tone::Blue,
                          assets::Ready(Sprites::Find("coin")));
  if (_kind == FreeRewardKind::Strings)
    return _button->Setup(
        words("free_strings_main_menu_label"), theme::Tone::Blue,
        services->ItemAssets->GetStringIconSpritePromise(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
  const metagame::WidgetFreeRewardPrizeDesc prize = services->Ads->WidgetFreeRewardPrize();
  // What prize.Id means depends on the kind: a booster for wildcards, otherwise a bag type. Any
  // kind other than Wildcards is treated as a bag.
  if (prize.Kind == WidgetFreeRewardKind::Wildcards)
    _button->Setup(words("free_wildcards_main_menu_label"), theme::Tone::Violet,
                   services->ItemAssets->GetBoosterSprite(prize.Id, false));
  else
    _button->Setup(
        words("free_bag_main_menu_label"), theme::Tone::Orange,
        services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(prize.Id)));
}

void FreeRewards::ReportShown() const {
  const Services& services = _hub->Services;
  analytics::RudaraAnalytics& analytics = *services->Analytics;
  // The banner events and the button events spell the place differently, so the two constants
  // can't be swapped or merged without changing the reported data.
  constexpr const char *banner = "Main Screen", *button = "MainScreen";
  if (_kind == FreeRewardKind::Coins) return analytics.AdButtonImpression(button, "FreeCoins");
  if (_kind == FreeRewardKind::Strings) {
    analytics.SendFreeStringsBannerShow(banner, metagame::ItemConfigCollection::ROOKIE_STRING_ID, 10);
    return analytics.AdButtonImpression(button, "FreeStrings");
  }
  const metagame::WidgetFreeRewardPrizeDesc prize = services->Ads->WidgetFreeRewardPrize();
  analytics.SendWidgetFreeRewardBannerShow(banner, prize.LootType(),
                                           prize.LootId(*services->Configs->BoostersConfig), prize.Quantity);
  analytics.AdButtonImpression(button, "WidgetFreeReward");
}

// Players who leave the home screen meanwhile still get their reward.
core::Task<> FreeRewards::WatchVideo() {
  // Sets the flag and tests its old value in one step, so a second call while a video is running
  // ends here.
  if (std::exchange(_isWatching, true)) co_return;
  const Services services = _hub->Services;
  const core::Ref<FreeRewards> self = this;
  // Read before the video, as the button may be gone by the time the gains fly out from this
  // point.
  const core::Vector3 place = _button->GetTransform().Position();
  const core::Vector2 origin{place.x, place.y};
  _button->SetInteractable(false);
  // The next video can't be chosen until the player has seen what this one gave.
  const core::Completion shown([button = _button] {
    // The button may have been destroyed in the meantime, for example by Dismiss.
    if (button) button->SetInteractable(true);
  });
  services->MetagameAudio->SetMusicVolume(0);
  const core::Task<> video = _kind == FreeRewardKind::Coins     ? WatchCoinsVideo(origin, shown)
                             : _kind == FreeRewardKind::Strings ? WatchStringsVideo(shown)
                                                                : WatchWidgetFreeRewardVideo(origin);
  // Ended doesn't rethrow, so the music is turned back on after a failure too; Get below then
  // raises the stored exception.
  co_await video.Ended();
  services->MetagameAudio->SetMusicVolume(1);
  try {
    video.Get();
  } catch (const liveops::AdFailure& failure) {
    // After a failure the button becomes usable again only when the toast has finished.
    ShowToast(services, failure.what(), {}, [shown] { shown.Finish(); });
  }
  if (!self) co_return;
  // Clear the flag first, or Update would return at once and the old offer would stay.
  self->_isWatching = false;
  self->Update();
}

core::Task<> FreeRewards::WatchCoinsVideo(core::Vector2 origin, core::Completion shown) {
  const Services services = _hub->Services;
  const auto wallet = _hub->Wallet;
  // Sent before the video starts, so it counts clicks, including those whose video fails. A
  // failure throws at the co_await, which skips the toast, the report and the gains.
  services->Analytics->ClickedGetFreeCoins();
  const core::Task<liveops::IRudaraAds::Coins> video = services->Ads->GetFreeCoins();
  const int32_t coins = (co_await video).Amount;
  ShowToast(services, "popup_coins_description", {coins});
  services->Analytics->CoinsVariation(coins, "Ads");
  wallet->ShowGains(coins, 0, origin, shown);
}

core::Task<> FreeRewards::WatchStringsVideo(core::Completion shown) {
  const Services services = _hub->Services;
  services->Analytics->ClickedGetFreeStrings();
  const core::Task<liveops::IRudaraAds::Strings> video = services->Ads->GetFreeStrings();
  const liveops::IRudaraAds::Strings strings = co_await video;
  // The toast is the only display of this reward, so its end is what completes shown.
  ShowToast(services, "popup_strings_description", {strings.Quantity}, [shown] { shown.Finish(); });
  services->Analytics->SendFreeStringsBannerClick("Ads", strings.Id, strings.Quantity);
  services->Analytics->SendCardVar(strings.Id, strings.Quantity, "Ads");
}

core::Task<> FreeRewards::WatchWidgetFreeRewardVideo(core::Vector2 origin) {
  const Services services = _hub->Services;
  const HubRef hub = _hub;
  // Read before the video, so that the report afterwards describes the prize the player was
  // offered even if the next one is already set.
  const metagame::WidgetFreeRewardPrizeDesc prize = services->Ads->WidgetFreeRewardPrize();
  services->Analytics->ClickedGetWidgetFreeReward();
  const core::Task<liveops::IRudaraAds::Rewards> video = services->Ads->GetWidgetFreeReward();
  const metagame::RewardList rewards = (co_await video).Given;
  services->MetagameAudio->SetMusicVolume(1);  // before the player opens a bag
  services->Analytics->SendWidgetFreeRewardBannerClick(
      "Ads", prize.LootType(), prize.LootId(*services->Configs->BoostersConfig), prize.Quantity);
  // Without the hub there is nowhere to show the rewards. The report above has been sent by then.
  if (!hub) co_return;
  const auto handler = core::Make<RewardHandler>(services);
  handler->Bind(*hub->Hub, hub->Wallet, origin);
  const auto shown = handler->ShowRewardsAsync(rewards, metagame::RewardOrigin::WidgetFreeReward);
  // Waiting here keeps handler alive while the rewards are on screen, and keeps WatchVideo from
  // offering the next video before the player has seen them.
  co_await shown.Ended();
}

}  // namespace ui
