/*
 * Decides which ads a player may be offered, shows them and collects the rewards. The Can methods
 * combine remote settings, the player's data and the mediation's stock of videos. An earning
 * method starts with Watch or WatchIfEnabled, passes that task to Earn, which asks the back end
 * once the video is over, and then books the reward in the local caches. The shared flag
 * _isEarning blocks a new video while such a request runs. Coroutines copy what they need before
 * they wait, so that they don't depend on the handler afterwards.
 */
#include "liveops/ads/rudara_ads_handler.h"

#include "analytics/rudara_analytics.h"
#include "configuration/client_config.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/completion.h"
#include "engine/core/date_time.h"
#include "engine/core/log.h"
#include "engine/core/shared_random.h"
#include "foundation/values/generators.h"
#include "liveops/deviceads/orvane_ads_manager.h"
#include "liveops/tapjoy.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/ads_audience.h"
#include "metagame/model/shop/metagame_ads_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/remaining_ad_videos.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "platform/orvane_platform.h"
#include "ui/screens/common/rating.h"

namespace liveops {

using namespace placements;
using metagame::MetagameAdPlacement;
using net::MetagameClientResponseException;

static std::shared_ptr<metagame::IMetagameLifetimeEvents> LifetimeEventsOf(
    std::shared_ptr<const metagame::MetagamePlayerCache> player) {
  // The callback reads the id when it is called, not now, and its copy of the pointer keeps the
  // cache alive.
  return std::make_shared<metagame::MetagameLifetimeEvents>([player] { return player->PublicId(); });
}

// Called inside the requests to the back end, so an id is made only after the video has ended.
static std::string NewImpression() { return foundation::GuidGenerator().GenerateId(); }

RudaraAdsHandler::RudaraAdsHandler(const ui::Services& services,
                                   std::shared_ptr<IRudaraAdsMediation> mediation)
    : _services(services),
      _mediation(std::move(mediation)),
      _analytics(services->Analytics),
      _client(services->ClientQueue, services->Caches->PlayerCache) {}

const configuration::RemoteConfiguration& RudaraAdsHandler::Remote() const {
  return _services->Configuration->RemoteConfiguration();
}

bool RudaraAdsHandler::IsEnabled() const { return _services->ClientConfig->Config().QelAds.Enable; }

// Which players see ads

bool RudaraAdsHandler::ShouldShowAdsForPlayer(const AdsPlacement& placement) const {
  // Three things about the player and place decide: whether they pay, whether they have any active
  // tag, and the placement's own flag for payers, passed as a pointer to the member.
  const metagame::PlayerProfile& player = _services->Caches->PlayerCache->Profile();
  return metagame::SeesAds(Remote(), player.IsPayer, !player.ActivePlayerTags.empty(),
                           placement.ContextFlagForPayingPlayer);
}

bool RudaraAdsHandler::DoesPlayerFulfillMatchesCriteria() const {
  // A negative setting turns ads off for everyone, and 0 lets new players see them. With 5, a
  // player needs five matches.
  const int32_t least = Remote().MinMatchesToShowAds;
  return least >= 0 && _services->Caches->PlayerCache->TotalMatches() >= least;
}

bool RudaraAdsHandler::HasVideosLeft(const AdsPlacement& placement) const {
  // While the daily limit is switched off, the count isn't looked at, so a player with 0 left
  // still passes.
  return !Remote().AdsConfiguration.EnableRewardedDailyLimit ||
         metagame::RemainingAdVideos(*_services->Caches->PlayerCache, placement.Id) > 0;
}

bool RudaraAdsHandler::CanBeRewarded(const AdsPlacement& placement) const {
  // Covers the player's side only. Whether ads are enabled and a video is ready is left to the
  // callers, which lets IsQuestRerollMissingVideo tell a missing video from a player who may not
  // have one.
  return DoesPlayerFulfillMatchesCriteria() && HasVideosLeft(placement) && ShouldShowAdsForPlayer(placement);
}

bool RudaraAdsHandler::CanOffer(const AdsPlacement& placement, bool isWanted) const {
  // The mediation is asked last, and only if all the other tests pass. The caller has worked out
  // isWanted before, so whatever that costs is spent even when ads are disabled.
  return isWanted && IsEnabled() && CanBeRewarded(placement) && _mediation->HasVideoAvailable(placement);
}

bool RudaraAdsHandler::IsBelowCoinsBalanceThreshold() const {
  return _services->Caches->PlayerCache->SoftCurrency() <
         _services->Configs->AdsConfig->CoinsLimitForAdsForGold();
}

bool RudaraAdsHandler::CanGetFreeCoins() const {
  // Free coins need a balance below the threshold and the widget's reward one at or above it, so
  // the same balance never allows both.
  return CanOffer(kFreeCoins, Remote().EnableFreeCoinsVideoReward && IsBelowCoinsBalanceThreshold());
}

bool RudaraAdsHandler::CanGetFreeStrings() const {
  const metagame::PlayerInventoryCache& has = *_services->Caches->PlayerInventoryCache;
  // Offers strings only to players who are running low, and not to those whose rookie string is
  // unlimited, as that one never runs out.
  return CanOffer(kFreeStrings, Remote().EnableFreeStringsVideoReward &&
                                    has.StringsCount() < Remote().TotalStringsThreshold &&
                                    !has.IsUnlimited(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
}

metagame::WidgetFreeRewardPrizeDesc RudaraAdsHandler::WidgetFreeRewardPrize() const {
  // The prize depends on the highest tour the player has unlocked, not on the one they last
  // played.
  return _services->Configs->AdsConfig->GetWidgetFreeRewardPrize(
      _services->Caches->PlayerCache->HighestUnlockedTour().TourId);
}

bool RudaraAdsHandler::CanGetWidgetFreeReward() const {
  return CanOffer(kWidgetFreeReward, Remote().EnableWidgetFreeReward && WidgetFreeRewardPrize().IsValid() &&
                                         !IsBelowCoinsBalanceThreshold());
}

int32_t RudaraAdsHandler::GetEndMatchAdsPrize(const metagame::TourConfig& tourInfo, bool wonMatch) const {
  return _services->Configs->AdsConfig->GetEndMatchAdsConfig(tourInfo.TourId, wonMatch).value;
}

// Draws a random number, so two calls for the same match can disagree: ask once and keep the
// answer. A chance of 0.3 lets through draws up to 0.3.
bool RudaraAdsHandler::CanEndMatchAds(const metagame::TourConfig& tourInfo, bool isWinner) {
  const configuration::EndMatchAdsRemoteConfiguration& settings = Remote().EndMatchAdsConfigs;
  const metagame::TourConfig& last = _services->Configs->TourConfig->GetTourById(settings.MaxTour);
  const float chance = _services->Configs->AdsConfig->GetEndMatchAdsConfig(tourInfo.TourId, isWinner).chance;
  // The tests in this argument run from left to right, so nothing is drawn when the offer is
  // disabled, when the last tour has no id or when this tour lies beyond it.
  return CanOffer(isWinner ? kWonMatch : kLostMatch, settings.Enabled && !last.TourId.empty() &&
                                                         tourInfo <= last &&
                                                         core::SharedRandom::Range(0.0f, 1.0f) <= chance);
}

// Bags have their own limits, per day and per bag, kept in the bag cache, so HasVideosLeft isn't
// asked. The bag is looked up last, after the tests that don't need it.
bool RudaraAdsHandler::CanSpeedUp(int32_t bagIndex) const {
  const metagame::MetagameBagCache& bags = *_services->Caches->BagCache;
  return DoesPlayerFulfillMatchesCriteria() && Remote().BagsSpeedUp.Enable &&
         ShouldShowAdsForPlayer(kBagSpeedUp) && !bags.SpeedUpDailyLimitReached() &&
         !bags.SpeedUpPerBagLimitReached(bags.MatchBags().at(size_t(bagIndex)));
}

bool RudaraAdsHandler::CanSpeedUpBags(int32_t bagIndex, bool triggerAnalytics) {
  if (!CanSpeedUp(bagIndex)) return false;
  // Sent before the video is looked for. A start without a success in the analytics therefore
  // means that ads were disabled or no video was ready.
  if (triggerAnalytics) _analytics->AdRewardedPlacementCreationStart(kBagSpeedUp.Id);
  if (!IsEnabled() || !_mediation->HasVideoAvailable(kBagSpeedUp)) return false;
  if (triggerAnalytics) _analytics->AdRewardedPlacementCreationSuccess(kBagSpeedUp.Id);
  return true;
}

int32_t RudaraAdsHandler::SpeedUpMinutes() const { return Remote().BagsSpeedUp.SpeedUpInMinutes; }

bool RudaraAdsHandler::CanContinueTowerOfFortuneWithAds() const {
  return CanOffer(kTowerOfFortune, Remote().TowerOfFortuneConfiguration.ContinueWithAds);
}
bool RudaraAdsHandler::CanEnterTowerOfFortune() const {
  return CanOffer(kTowerOfFortuneEntry, Remote().TowerOfFortuneConfiguration.EntryWithAds);
}
bool RudaraAdsHandler::CanClaimDailyAdPack() const {
  return CanOffer(kDailyAdPack, Remote().AdsPackConfiguration.Enabled);
}

// Back ends that don't support these videos don't list their placement.
bool RudaraAdsHandler::SupportsQuestReroll() const {
  return IsEnabled() &&
         _services->Caches->PlayerCache->Profile().RemainingAdsVideosByPlacement.contains(kQuestReroll.Id);
}
bool RudaraAdsHandler::IsQuestRerollWithAdsEnabled() const {
  // Stays true when the views are used up or no video is ready. The methods below tell these cases
  // apart.
  return SupportsQuestReroll() && DoesPlayerFulfillMatchesCriteria() && ShouldShowAdsForPlayer(kQuestReroll);
}
bool RudaraAdsHandler::CanRerollQuestWithAds() const { return CanOffer(kQuestReroll, SupportsQuestReroll()); }
bool RudaraAdsHandler::IsQuestRerollOutOfAdViews() const {
  return SupportsQuestReroll() &&
         metagame::RemainingAdVideos(*_services->Caches->PlayerCache, kQuestReroll.Id) < 1;
}
bool RudaraAdsHandler::IsQuestRerollMissingVideo() const {
  // Everything but the video is in place, so a later call may find one.
  return SupportsQuestReroll() && CanBeRewarded(kQuestReroll) && !_mediation->HasVideoAvailable(kQuestReroll);
}

// Between matches

bool RudaraAdsHandler::HasForcedAdsEnabled() const {
  return Remote().InterstitialAds.Enabled && ShouldShowAdsForPlayer(kInterstitial);
}

// Checks the settings, the cooldown and the rating popup, but not whether this player sees ads at
// all; HasForcedAdsEnabled and Watch do that.
bool RudaraAdsHandler::CanShowInterstitial() const {
  const configuration::InterstitialAdsConfiguration& settings = Remote().InterstitialAds;
  if (!settings.Enabled) return false;
  if (Remote().AdsConfiguration.EnableInterstitialCooldown) {
    // The stored value is compared with local time, so it must be written as local time too. With
    // a cooldown of 60 seconds, an ad 59 seconds ago still blocks and one 60 seconds ago doesn't.
    const core::DateTime last{LifetimeEventsOf(_services->Caches->PlayerCache)
                                  ->GetLongData(OrvAdsMediation::kInterstitialCooldownKey)};
    if (core::DateTime::LocalNow() - last < std::chrono::seconds(settings.CooldownInSeconds)) return false;
  }
  // With this setting, the ad gives way when the rating popup is due, so that the player doesn't
  // get both.
  return !settings.AfterRatingPopup || !ui::Rating(_services).ShouldPresentRating();
}

core::Task<> RudaraAdsHandler::GetInterstitial(InterstitialExitMode exitMode) {
  // Changes a copy, and only the context for the ads library. The id and the payers' flag stay
  // those of kInterstitial, and modes not listed keep its context as well.
  AdsPlacement placement = kInterstitial;
  switch (exitMode) {
    case InterstitialExitMode::BossMode: placement.AdsContext = "interstitialBossMode"; break;
    case InterstitialExitMode::FreeKick: placement.AdsContext = "interstitialFreeKick"; break;
    case InterstitialExitMode::PopABarrel: placement.AdsContext = "interstitialPopABarrel"; break;
    case InterstitialExitMode::Bullseye: placement.AdsContext = "interstitialBullseye"; break;
    default: break;
  }
  return Watch(placement);
}

// Videos and their rewards

// Paying players see no video, but get the reward all the same.
core::Task<> RudaraAdsHandler::Watch(AdsPlacement placement) {
  // The reward of an earlier video is still on its way. A second one now would have two requests
  // running over one flag.
  if (*_isEarning) {
    _mediation->ReportOpportunityFailed(placement, kWaitingVideoResponse);
    throw AdFailure(kWaitingVideoResponse);
  }
  if (!ShouldShowAdsForPlayer(placement)) {
    _mediation->ReportOpportunityFailed(placement, "paying_player_ad_free");
    // Ends as a success, so Earn goes on to ask for the reward just as after a real video.
    co_return;
  }
  // Copied because the handler may be gone when the video ends; nothing after the wait uses its
  // members.
  const auto analytics = _analytics;
  const core::Task<> video = _mediation->Show(placement);
  // Waits for the end without looking at the result. Get then raises the failure inside the try,
  // where it can be reported before it is passed on.
  co_await video.Ended();
  try {
    video.Get();
  } catch (const AdFailure& failure) {
    if (failure.what() != std::string_view(kWaitingVideoResponse))  // otherwise the video never started
      analytics->AdsViewingError(placement.AdsContext, "", "ad_display_has_failed_after_start");
    throw;
  }
}

core::Task<> RudaraAdsHandler::WatchIfEnabled(AdsPlacement placement) {
  if (IsEnabled()) return Watch(placement);
  _mediation->ReportOpportunityFailed(placement, "ads_disabled_by_config");
  // Returns a task that has already failed instead of throwing here, so callers meet a disabled ad
  // in the same place as a failed video.
  core::CompletionSource<> none;
  none.Fail(AdFailure(kVideoFailed));
  return none.GetTask();
}

// Waits for the video, then for its reward from the back end. `isEarning` is true while the
// back end is asked.
template <class Ask, class Asked = std::invoke_result_t<Ask>>
static Asked Earn(std::shared_ptr<analytics::RudaraAnalytics> analytics, std::shared_ptr<bool> isEarning,
                  AdsPlacement placement, core::Task<> video, Ask ask) {
  // A failed video throws here, before the flag is set, so the back end is never asked for its
  // reward.
  co_await video;
  *isEarning = true;
  // Clears the flag when the coroutine is left, by a result or by an exception. Without it, one
  // failed request would block all later videos. The flag is shared, so this works even after the
  // handler is gone.
  const core::Completion answered([isEarning] { *isEarning = false; });
  const Asked asked = ask();
  co_await asked.Ended();
  try {
    // Only errors that the back end answered with become an AdFailure, which keeps their code.
    // Others pass through unchanged.
    co_return asked.Get();
  } catch (const MetagameClientResponseException& error) {
    analytics->AdsViewingError(placement.AdsContext, "", "ad_metagame_failed_to_give_rewards");
    throw AdFailure(kVideoFailed, error.Code());
  }
}

core::Task<IRudaraAds::Coins> RudaraAdsHandler::EarnCoins(AdsPlacement placement, core::Task<> video) {
  const auto player = _services->Caches->PlayerCache;
  // Holds copies of the client and the placement, because it runs only after the video, when the
  // handler may no longer exist.
  const auto ask = [client = _client, placement] {
    return client.GiveCoinsRewards(std::string(placement.Id), NewImpression());
  };
  const core::Task<Coins> earning = Earn(_analytics, _isEarning, placement, video, ask);
  const Coins coins = co_await earning;
  // Reached only after the back end has confirmed the amount, so a failed video or request leaves
  // the cached balance alone.
  player->AddSoftCurrency(coins.Amount);
  co_return coins;
}

core::Task<IRudaraAds::Coins> RudaraAdsHandler::GetFreeCoins() {
  // Doesn't test IsEnabled itself; CanGetFreeCoins does so through CanOffer.
  return EarnCoins(kFreeCoins, Watch(kFreeCoins));
}
core::Task<IRudaraAds::Coins> RudaraAdsHandler::EndMatchFreeCoins(bool wonMatch) {
  // Both placements share one id for the back end and differ in the context for the ads library.
  const AdsPlacement& placement = wonMatch ? kWonMatch : kLostMatch;
  return EarnCoins(placement, WatchIfEnabled(placement));
}

core::Task<IRudaraAds::Strings> RudaraAdsHandler::GetFreeStrings() {
  const auto inventory = _services->Caches->PlayerInventoryCache;
  const auto ask = [client = _client] {
    return client.GiveStringsRewards(std::string(kFreeStrings.Id), NewImpression());
  };
  const core::Task<Strings> earning = Earn(_analytics, _isEarning, kFreeStrings, Watch(kFreeStrings), ask);
  const Strings strings = co_await earning;
  // Books the string and quantity that the back end named, after its answer, so the cached
  // inventory follows what was really given.
  inventory->EarnItem(strings.Id, strings.Quantity);
  co_return strings;
}

core::Task<IRudaraAds::Rewards> RudaraAdsHandler::EarnRewards(AdsPlacement placement) {
  const auto claimer = _services->RewardClaimer;
  const auto ask = [client = _client, placement] {
    return client.GiveVideoAdsRewards(std::string(placement.Id), NewImpression());
  };
  const core::Task<Rewards> earning = Earn(_analytics, _isEarning, placement, Watch(placement), ask);
  const Rewards rewards = co_await earning;
  // If the answer's rewards couldn't be read, the list is empty and nothing is claimed here,
  // though the call still succeeds with the remaining count.
  claimer->ClaimRewards(rewards.Given);
  co_return rewards;
}
core::Task<IRudaraAds::Rewards> RudaraAdsHandler::GetWidgetFreeReward() {
  return EarnRewards(kWidgetFreeReward);
}

core::Task<IRudaraAds::SpeedUp> RudaraAdsHandler::BagSpeedUp(int32_t chestIndex) {
  const auto bags = _services->Caches->BagCache;
  const auto ask = [client = _client, chestIndex] {
    return client.GiveBagSpeedUpRewards(std::string(kBagSpeedUp.Id), NewImpression(), chestIndex);
  };
  const core::Task<SpeedUp> earning =
      Earn(_analytics, _isEarning, kBagSpeedUp, WatchIfEnabled(kBagSpeedUp), ask);
  const SpeedUp given = co_await earning;
  // Uses the seconds that the back end applied, not SpeedUpMinutes, so the bag's timer agrees with
  // the back end even if the two differ.
  bags->SpeedUpBag(chestIndex, given.SecondsApplied);
  co_return given;
}

// Tells the back end about the video only. The caller requests the reward.
core::Task<> RudaraAdsHandler::EarnElsewhere(AdsPlacement placement) {
  const auto ask = [client = _client, placement] {
    return client.ReportWatchedAd(std::string(placement.Id), NewImpression());
  };
  // The number of remaining videos is dropped from the result. The player cache already has it,
  // because ReportWatchedAd updates it.
  return Earn(_analytics, _isEarning, placement, WatchIfEnabled(placement), ask).WithoutValue();
}
core::Task<> RudaraAdsHandler::ContinueTowerOfFortune() { return EarnElsewhere(kTowerOfFortune); }
core::Task<> RudaraAdsHandler::EnterTowerOfFortune() { return EarnElsewhere(kTowerOfFortuneEntry); }
core::Task<> RudaraAdsHandler::ClaimDailyPack() { return EarnElsewhere(kDailyAdPack); }

// Sends nothing to the back end and never sets the flag. The new id stands for the watched video,
// and the caller passes it on with its own request.
core::Task<std::string> RudaraAdsHandler::RerollQuest() {
  co_await WatchIfEnabled(kQuestReroll);
  co_return NewImpression();
}

core::Task<> RudaraAdsHandler::UpdateAdsPrizeConfigAsync(core::CancelToken cancellationToken) {
  const auto ads = _services->Configs->AdsConfig;
  // The id of kWonMatch is also that of kLostMatch, so one request covers both results of a match.
  const core::Task<json::Value> asked = _client.GetAdsPrizeConfig(std::string(kWonMatch.Id));
  co_await asked.Ended();
  try {  // also if the caller has left: the next match promises what the back end pays
    // Anything but an object, such as null when there is no configuration, leaves the present
    // prizes in place.
    if (const json::Value& prizes = asked.Get(); prizes.IsObject())
      ads->UpdatePrizeConfig(prizes, MetagameAdPlacement::EndMatch);
  } catch (const MetagameClientResponseException& error) {
    // A cancelled caller gets the cancellation rather than the failure, as it no longer waits for
    // prizes.
    cancellationToken.ThrowIfCancelled();
    throw AdFailure("failed_to_retrieve_ads_prize_config", error.Code());
  }
  // Comes after the update on purpose: cancelling ends the caller's wait but doesn't throw away
  // prizes that have arrived.
  cancellationToken.ThrowIfCancelled();
}

std::shared_ptr<IOfferwallPlacement> RudaraAdsHandler::CreateOfferwallPlacement(const std::string& name) {
  return core::Make<OfferwallPlacement>(name);
}

// Builds the handler with the real mediation, or with one that does nothing when the settings have
// no videos. The handler then needs no special case, and the ads library isn't started.
std::shared_ptr<IRudaraAds> CreateRudaraAds(const ui::Services& services) {
  const configuration::AdsConfiguration& settings =
      services->Configuration->RemoteConfiguration().AdsConfiguration;
  if (!settings.HasVideos())
    return std::make_shared<RudaraAdsHandler>(services, std::make_shared<NullAdsMediation>());
  const auto player = services->Caches->PlayerCache;
  const auto platform = services->OrvanePlatform;
  // The platform may be absent. Ads then run as in production, and without attribution.
  const auto environment = platform ? platform->Environment : platform::PlatformEnvironment::Production;
  const auto mediation = core::Make<OrvAdsMediation>(
      OrvaneAdsManager::Instance(),
      OrvAdsMediation::Dependencies{.PlayerId = player->PublicId(),
                                    .Environment = std::string(platform::ToLowercaseString(environment)),
                                    .IsPayer = player->Profile().IsPayer,
                                    .RewardOnFailurePlacements = settings.RewardOnFailurePlacements,
                                    .Attribution = platform ? platform->Singular : nullptr,
                                    .ClientHandler = services->MetagameClient->Handler(),
                                    .LifetimeEvents = LifetimeEventsOf(player)});
  // Started before the handler gets it, so that the handler never works with a mediation whose
  // library hasn't been told to start.
  mediation->InitializeSDK();
  return std::make_shared<RudaraAdsHandler>(services, mediation);
}

}  // namespace liveops
