/*
 * Decides when the hub's notices are due and shows them: the request for a name or a rating, news
 * of an update, the free game day, operators' own popups, the welcome back and the promotional
 * video. The rules combine remote configuration, the player's state and requests or events that
 * record what has been seen. Each Show or Ask function expects that its rule has just said yes,
 * and returns a task that the table of popups turns into a completion. Where a function here marks
 * its popup as seen or resets its request, it does so before it presents the popup.
 */
#include "ui/screens/mainhub/popups/notice_popups.h"

#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/device/address_opener.h"
#include "foundation/device/build_info.h"
#include "liveops/api/liveops_tools.h"
#include "liveops/api/promotional_video_cache.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/common/change_player_name.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/rating.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/screens/mainhub/home/play_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/popups/welcome_back_popup.h"
#include "ui/screens/tutorial/newcomer_guide.h"

namespace ui {

static const configuration::RemoteConfiguration& Remote(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration();
}
static const metagame::MetagamePlayerCache& Player(const HubContext& hub) {
  return *hub.Services->Caches->PlayerCache;
}

bool IsNameMissing(const HubContext& hub) {
  using enum metagame::MetagamePlayerCache::Seen;
  // Having seen the popup is enough to end this, even if the player closed it without choosing a
  // name.
  return !Player(hub).HasSetName() && !Player(hub).HasSeen(AfterSkipTutorialChangeNamePopup) &&
         Remote(hub).TutorialConfiguration.SkipOnboardingTutorialEnabled;
}
core::Task<> AskForName(const HubContext& hub) {
  return PresentUntilClosed(hub.Hub, CreateChangePlayerNameViewController(
                                         hub.Services, hub.Wallet, NameChangeOccasion::SkippedTutorial));
}

bool IsRatingRequested(const HubContext& hub) {
  return hub.Popups->Requested.Rating && Remote(hub).IsRatingPopupEnabled();
}
core::Task<> AskForRating(const HubContext& hub) {
  // The request is used up before the question opens, so one request leads to one attempt, however
  // it ends.
  hub.Popups->Requested.Rating = false;
  return Rating(hub.Services).PresentRating(hub.Hub);
}

// Updates

static std::string UpdateEvent() { return "gameUpdateAvailable$" + foundation::BuildInfo::AppVersion(); }

// The installed version is part of the key. A player on 1.2 who has seen the notice isn't told
// again until the app is updated; on 1.3 the key is a new one, and the next update is announced
// again.
bool IsGameUpdateAvailable(const HubContext& hub) {
  return Remote(hub).SoftUpdatePopupConfiguration.Enable && Player(hub).GameUpdateAvailable() &&
         !hub.LifetimeEvents->HasSeen(UpdateEvent());
}
core::Task<> ShowGameUpdate(const HubContext& hub) {
  hub.LifetimeEvents->MarkSeen(UpdateEvent());
  return PresentUntilClosed(
      hub.Hub, core::Make<UpdateVersionPopupViewController>(UpdateVersionPopupViewController::Options{
                   .IsOptional = true,
                   .Analytics = hub.Services->Analytics,
                   .AddressOpener = device::MakeAddressOpener(),
                   .MetagameClient = hub.Services->MetagameClient}));
}

// Free tours

bool IsFreeGameDay(const HubContext& hub) {
  constexpr int32_t firstOfExperts = 4;  // from this tour on, players would gain nothing
  // Despite its name, this entry belongs to the free game day. Operators' own popups come from
  // CustomOneTimePopupConfigurations.
  const configuration::FreeGameDayPopupConfiguration& day = Remote(hub).CustomPopupConfig;
  // Players whose highest tour is 1 to 3 see the popup, those at 4 or above don't. The key of the
  // event comes from the configuration, so another key lets the popup appear once more.
  return Player(hub).IsShopUnlocked() && day.Enabled &&
         Player(hub).HighestUnlockedTour().TourNumber < firstOfExperts &&
         !hub.LifetimeEvents->HasSeen(day.LifeTimeEventKey);
}
core::Task<> ShowFreeGameDay(const HubContext& hub) {
  hub.LifetimeEvents->MarkSeen(Remote(hub).CustomPopupConfig.LifeTimeEventKey);
  // The button may be pressed long after this function has returned, so the callback keeps its own
  // reference to the home screen and tests it first.
  const auto play = [home = hub.Home] {
    if (home) home->Part<PlayButton>().PlayCallback();
  };
  return PresentUntilClosed(hub.Hub, CreateSingleActionPopupViewController("FreeGameDayPopupView", play));
}

// Operators' own popups

static const configuration::CustomOneTimePopupConfiguration* FindCustomPopup(const HubContext& hub) {
  const auto& bundles = hub.Services->AssetBundleLibrary;
  const int32_t tour = Player(hub).HighestUnlockedTour().TourNumber;
  // Returns the first popup that passes every test. One that fails is skipped, so a wrong entry or
  // a bundle still loading doesn't hold up those after it. Assets are checked before the shop and
  // the tour, so a bundle is loaded even for a player outside the range. Both ends of the range
  // count: with MinTour 2 and MaxTour 5, tours 2 and 5 match and 6 doesn't. Errors are logged each
  // time the rule is asked.
  for (const auto& [name, popup] : Remote(hub).CustomOneTimePopupConfigurations) {
    if (hub.LifetimeEvents->HasSeen(popup.LifeTimeEventKey)) continue;
    if (!bundles->HasBundleDefinition(popup.AssetBundleName))
      logging::Error("The popup {name} needs a bundle that there isn't: {bundle}",
                     {name, popup.AssetBundleName});
    else if (bundles->WillNeedLoad(popup.AssetBundleName).NeedsLoad)
      bundles->LoadAssetBundle(popup.AssetBundleName, assets::BundleLoadIntent::ByDemand).Forget();
    else if (!CanCreateNoActionPopup(popup.PrefabName,
                                     *bundles->GetLoadedAssetBundleWrapper(popup.AssetBundleName)))
      logging::Error("The popup {name} needs a record without a button, which there isn't: {record}",
                     {name, popup.PrefabName});
    else if ((!popup.RequiresShopUnlocked || Player(hub).IsShopUnlocked()) && popup.MinTour <= tour &&
             tour <= popup.MaxTour)
      return &popup;
  }
  return nullptr;
}

bool IsCustomPopupDue(const HubContext& hub) { return FindCustomPopup(hub) != nullptr; }
core::Task<> ShowCustomPopup(const HubContext& hub) {
  // The search is repeated and its result used without a test, so call this only right after
  // IsCustomPopupDue has returned true, as the pool does. That also ensures that the bundle is
  // loaded and has the record.
  const configuration::CustomOneTimePopupConfiguration& popup = *FindCustomPopup(hub);
  const auto bundle = hub.Services->AssetBundleLibrary->GetLoadedAssetBundleWrapper(popup.AssetBundleName);
  const auto shown = CreateNoActionPopupViewController(popup.PrefabName, *bundle);
  // Marked only now: if operators have to correct the popup, players still see it afterwards.
  hub.LifetimeEvents->MarkSeen(popup.LifeTimeEventKey);
  return PresentUntilClosed(hub.Hub, shown);
}

bool IsWelcomeBackDue(const HubContext& hub) {
  // Nothing here marks the popup as seen: it is due for as long as the player cache says so.
  return Player(hub).IsReengagementWelcomeBackCharacter() && !NewcomerGuide::IsNeeded(hub.Services);
}
core::Task<> ShowWelcomeBack(const HubContext& hub) {
  return PresentUntilClosed(hub.Hub, CreateReengagementWelcomeBackCharacterPopupViewController(&hub));
}

bool IsPromotionalVideoDue(const HubContext& hub) {
  const liveops::IPromotionalVideoCache& video = *hub.Services->PromotionalVideoCache;
  // A video must exist, suit this player and be ready to play. If it isn't ready, the popup is
  // simply not due yet and can come on a later return home.
  return video.HasVideoAvailable() && video.IsPlayerEligible() && video.IsVideoReadyToBePlayed();
}
core::Task<> ShowPromotionalVideo(const HubContext& hub) {
  // Called before the video is presented, so the block is in place when it opens. Nothing in this
  // function lifts it again.
  hub.Services->LiveopsTools->BlockPopups();
  return PresentUntilClosed(hub.Hub, CreatePromotionalVideoViewController(hub.Services));
}

}  // namespace ui
