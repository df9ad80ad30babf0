/*
 * Takes the player out of a match by several ways that meet in Finish, which acts only once.
 * ExitMatch may show an ad before it leaves, PlayRematch notes the next match first, and Cancel
 * restarts the game instead of going back to the hub. The music is silent from the constructor
 * until Finish.
 */
#include "ui/screens/match/match_exits.h"

#include "engine/core/log.h"
#include "liveops/api/rudara_ads.h"
#include "match/model/match_type.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

// `kind` is kept by reference and has to outlive this object, as the static entries from
// MatchKind::Of do.
MatchExits::MatchExits(const Services& services, const MatchKind& kind)
    : _services(services), _kind(kind), _pause(services->MetagamePause) {
  _services->MetagameAudio->SetMusicVolume(0);
  // Requested this early so that the ad has the whole match to load.
  if (CanShowAd()) _services->Ads->LoadInterstitial();
}

bool MatchExits::CanShowAd() const { return _kind.EndsWithAd && _services->Ads->CanShowInterstitial(); }

void MatchExits::BeginPlay() { _pause.SetPlaying(true); }
void MatchExits::EndPlay() { _pause.SetPlaying(false); }

void MatchExits::PlayRematch(const MatchSearch& rematch) {
  // Noted before leaving, as whoever awaits Left() may ask for the rematch once the task
  // completes.
  _rematch = rematch;
  Leave();
}

void MatchExits::ExitMatch() {
  if (!CanShowAd()) return Leave();
  using enum liveops::InterstitialExitMode;
  const auto mode = match::MatchType::IsPopABarrel(_kind.Type)          ? PopABarrel
                    : _kind.Type == match::MatchType::MatchTypeFreeKick ? FreeKick
                    : _kind.Type == match::MatchType::MatchTypeBossMode ? BossMode
                    : _kind.Type == match::MatchType::MatchTypeBullseye ? Bullseye
                                                                        : NormalMatch;
  _services->Ads->GetInterstitial(mode).Then(this, [this, mode](const core::Task<>& shown) {
    // Get throws if the ad failed. That is only logged, so that the player gets out of the match
    // regardless.
    try {
      shown.Get();
    } catch (const core::Error& error) {
      logging::Error("[{mode}] {message}", {core::Name(mode), error.what()});
    }
    Leave();
  });
}

void MatchExits::Leave() {
  Finish([this] { GoBack(); });
}

void MatchExits::GoBack() const {
  const MainHubTab tab = _kind.Place.Tab;
  _services->MetagameAudio->SetMusicStateIfNeeded(tab == MainHubTab::Events   ? MusicState::Events
                                                  : tab == MainHubTab::Social ? MusicState::None
                                                                              : MusicState::MainMenu);
  if (_kind.Type != match::MatchType::MatchTypeClubSlam) return;
  _services->Caches->PlayerCache->EndedClubSlamMatch = true;
  if (!_services->Caches->ClubSlamCache->Cycle().EligibleToEarnPoints)
    ShowToast(_services, "club_slam_ineligible_cycle_points");
}

void MatchExits::Cancel() { Finish(_services->RestartGame); }

void MatchExits::Finish(const std::function<void()>& goBack) {
  // The exchange returns the old value: the first call sees false and goes on, while a later one,
  // such as Leave after Cancel, sees true and does nothing.
  if (std::exchange(_hasLeft, true)) return;
  _services->MetagameAudio->SetMusicVolume(1);
  _pause.End(goBack);
  // Comes last, as the match may be destroyed once this is known.
  _left.Complete();
}

void MatchExits::RequestPresentMatchWarning(std::string_view textKey) {
  MainHubPresentRequestPool::RequestPresentMatchWarning(_services, textKey);
}

}  // namespace ui
