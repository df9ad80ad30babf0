/*
 * Takes the player from home into the tower and back: art download, entry popup, the run, a
 * closing video and the prizes. OpenTowerOfFortune chooses where to join this path from the
 * provider's state, and ShowTowerUnlocked joins it at the entry popup. Towers are ended through
 * FinishTower, and what it returns goes to ShowWon where there are prizes to present. The steps
 * are coroutines that hold the hub context by reference, so it must live until the outermost task
 * ends.
 */
#include "ui/screens/mainhub/popups/tower_popups.h"

#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/model/events/token_events.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/remote_download_popup.h"
#include "ui/screens/common/video_player_view.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/tower/entry_popup.h"
#include "ui/screens/tower/tower.h"

namespace ui {

constexpr std::string_view kUnlockedPopup = "towerOfFortuneUnlockedPopup";

static metagame::TowerOfFortuneProvider& TowerOf(const HubContext& hub) {
  return *hub.Services->Providers->TowerOfFortune;
}
static const configuration::TowerOfFortuneConfiguration& SettingsOf(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration().TowerOfFortuneConfiguration;
}

bool IsTowerOpenForPlayer(const HubContext& hub) {
  // IsTowerOpen gets the configuration and this callback, so it can ask about tours without
  // knowing the player cache.
  const auto hasReached = [&](std::string_view tourId) {
    return hub.Services->Caches->PlayerCache->HasUnlockedTour(tourId);
  };
  return metagame::IsTowerOpen(hub.Services->Configuration->RemoteConfiguration(), hasReached);
}

// Downloads the tower's art if necessary. Shows a popup meanwhile, unless `inBackground`.
static core::Task<bool> PrepareTower(const HubContext& hub, bool inBackground = false) {
  const auto assets = core::Make<TowerOfFortuneAssetsFactory>(hub.Services->AssetBundleLibrary);
  // The result tells whether the art is loaded. Both callers stop on false.
  if (inBackground) co_return co_await assets->LoadBundleAsync(hub.Token);
  const RemoteDownloadTexts texts{.Title = "download_extra_assets_title",
                                  .Headline = {"feature_tower", {}},
                                  .Description = "download_extra_assets_description"};
  // Awaited here instead of being returned, because the download uses `assets` by reference and
  // this coroutine's frame keeps it alive.
  const core::Task<bool> loading = DownloadBehindPopup(core::Ref<ViewController>(hub.Hub), *assets, texts);
  co_return co_await loading;
}

static core::Task<metagame::ClaimedReward> FinishTower(const HubContext& hub) {
  return hub.Services->Providers->FinishTowerOfFortune(hub.Services->RewardClaimer);
}

static core::Task<> ShowWon(const HubContext& hub, metagame::ClaimedReward won) {
  // A tower can end without prizes. Then no handler is created and nothing is shown.
  if (!won.HasRewards()) co_return;
  const auto rewards = core::Make<RewardHandler>(hub.Services);
  rewards->Bind(*hub.Hub, hub.Wallet, OriginOfGains(hub));
  const core::Task<> showing =
      rewards->ShowRewards(std::move(won), metagame::RewardOrigin::TowerOfFortune, {.Cancel = hub.Token});
  co_await showing;
}

static core::Task<> PlayTower(const HubContext& hub) {
  // Held past its closing, because Won() is read from it for the video and the prizes.
  const auto screen = CreateTowerOfFortuneViewController(hub.Services);
  const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(hub.Hub), screen);
  co_await closed;
  // Throws on cancellation, so neither the video nor the prizes start on a hub whose session is
  // over.
  hub.Token.ThrowIfCancelled();  // the screen also closes when the session ends
  metagame::MetagameLifetimeEvents memory = TowerOfFortuneMemory(hub.Services);
  // One mark covers both films. A player who left empty-handed the first time has used up the
  // video and won't see the other film after a later win.
  if (!memory.HasSeen(kTowerOfFortuneOutroVideo)) {
    const std::string film = screen->Won().HasRewards() ? "outro.mp4" : "outro_empty.mp4";
    const auto outro = CreateVideoPlayerViewController(hub.Services, {.FilePath = "tower", .FileName = film});
    const core::Task<> shown = PresentUntilClosed(core::Ref<ViewController>(hub.Hub), outro, hub.Token);
    co_await shown;
    // Set after the video has closed. If waiting for it throws, the video stays unseen and plays
    // after the next run.
    memory.MarkSeen(kTowerOfFortuneOutroVideo);
  }
  const core::Task<> showing = ShowWon(hub, screen->Won());
  co_await showing;
}

static core::Task<> EnterTower(const HubContext& hub, bool isUnlocked) {
  // Both ways into the tower pass here, so a player who opens it from home before being greeted no
  // longer gets the popup of ShowTowerUnlocked.
  MarkTowerSeen(hub);
  const auto popup = CreateTowerOfFortunePopupViewController(hub.Services, hub.Wallet, isUnlocked);
  const core::Task<> closed = PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
  co_await closed;
  // Closing the popup without entering starts no run, so the tower can be opened again later.
  if (!popup->HasEntered()) co_return;
  const core::Task<> playing = PlayTower(hub);
  co_await playing;
}

core::Task<> OpenTowerOfFortune(const HubContext& hub) {
  const core::Task<bool> preparing = PrepareTower(hub);
  if (!co_await preparing) co_return;
  // Comes before the clean-up below, which would end the tower without showing its prizes. After
  // the prizes the function stops, and the player has to open the tower again to play.
  if (IsTowerRewardPending(hub)) co_return co_await ShowTowerRewards(hub);
  // An old tower for which the check above reports no prizes is ended quietly, and its result is
  // dropped.
  if (TowerOf(hub).CheckUnfinishedTowerOfFortune()) {
    const core::Task<metagame::ClaimedReward> ending = FinishTower(hub);
    co_await ending;
  }
  // Asked after an old tower has been ended, so the answer reflects that. A run in progress goes
  // straight to the screen, and otherwise the entry popup comes first.
  const core::Task<> playing = TowerOf(hub).HasStartedPlaying() ? PlayTower(hub) : EnterTower(hub, false);
  co_await playing;
}

// Greetings

bool IsTowerRewardPending(const HubContext& hub) {
  return SettingsOf(hub).Enabled && TowerOf(hub).CheckUnfinishedTowerOfFortune() &&
         TowerOf(hub).CheckPendingRewards();
}

core::Task<> ShowTowerRewards(const HubContext& hub) {
  const auto text = [](std::string_view key) { return Localizer::Localize(key); };
  const auto popup = core::Make<GenericPopupViewController>();
  using Make = GenericPopupFactory;
  popup->SetupSingleButton(
      {text("tower_of_fortune_pending_rewards_title"), text("tower_of_fortune_pending_rewards_content")},
      Make::CreateConfirmButton(text("tournaments_claim"), nullptr), Make::CreateCloseButton());
  // The popup's outcome isn't read: the prizes are claimed whether the player confirms or just
  // closes it.
  co_await PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
  const core::Task<metagame::ClaimedReward> claiming = FinishTower(hub);
  const metagame::ClaimedReward won = co_await claiming;
  const core::Task<> showing = ShowWon(hub, won);
  co_await showing;
}

// Concerns a tower that is still active, whereas IsTowerRewardPending requires an unfinished one,
// so the two are never both true for the same state. The art must be ready already, because
// ShowTowerFinalLevel doesn't download it.
bool IsTowerFinalLevelReached(const HubContext& hub) {
  return SettingsOf(hub).Enabled && TowerOf(hub).HasActiveInstance(hub.Services->Clock->Now()) &&
         !TowerOf(hub).CheckUnfinishedTowerOfFortune() && TowerOf(hub).ReadyToEndTowerOfFortune() &&
         IsBundleReady(hub, TowerOfFortuneAssetsFactory::kTowerOfFortuneBundleName);
}

core::Task<> ShowTowerFinalLevel(const HubContext& hub) {
  using View = TowerOfFortuneFinalLevelReachedPopupView;
  const auto popup =
      core::Make<TowerOfFortuneChoicePopupViewController<View>>(View::Create(hub.Services, TowerOf(hub)));
  co_await PresentUntilClosed(core::Ref<ViewController>(hub.Hub), popup);
  // Closing without a choice leaves the tower as it is, so this popup can become due again. Any
  // other choice ends the tower and shows what was won.
  if (popup->Choice() == TowerOfFortuneChoice::None) co_return;
  const core::Task<metagame::ClaimedReward> claiming = FinishTower(hub);
  const metagame::ClaimedReward won = co_await claiming;
  const core::Task<> showing = ShowWon(hub, won);
  co_await showing;
}

// Stays true until the greeting is marked as seen or a run starts, provided that the tower is
// open, active and the tutorial is done.
bool IsTowerNew(const HubContext& hub) {
  return IsTowerOpenForPlayer(hub) && TowerOf(hub).HasActiveInstance(hub.Services->Clock->Now()) &&
         !TowerOf(hub).HasStartedPlaying() &&
         hub.Services->Caches->TutorialCache->IsTutorialDone(metagame::Tutorials::ChampionBadgeTutorial) &&
         !hub.LifetimeEvents->HasSeen(kUnlockedPopup);
}

void MarkTowerSeen(const HubContext& hub) { hub.LifetimeEvents->MarkSeen(kUnlockedPopup); }

core::Task<> ShowTowerUnlocked(const HubContext& hub) {
  const bool inBackground =
      hub.Services->Configuration->RemoteConfiguration().BackgroundDownloadQueue.TowerOfFortuneFallback;
  if (!inBackground) MarkTowerSeen(hub);  // so that a player who cancels the download isn't asked again
  // A background load shows no popup that could be cancelled, so the mark is left to EnterTower.
  // If that load fails, the tower still counts as new and the greeting can be tried again.
  const core::Task<bool> preparing = PrepareTower(hub, inBackground);
  if (!co_await preparing) co_return;
  const core::Task<> entering = EnterTower(hub, true);
  co_await entering;
}

}  // namespace ui
