#include "app/client/hub_matches.h"

#include "app/client/find_match.h"
#include "app/client/match_screens.h"
#include "app/client/replay_player.h"
#include "engine/core/delay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_caches.h"
#include "net/metagame/metagame_async_client.h"

namespace app {

HubMatches::HubMatches(const ui::Services& services, PlayedMatchOptions match,
                       std::shared_ptr<const ui::MetagameAudioCollection> sounds)
    : _services(services),
      _options(std::move(match)),
      _sounds(std::move(sounds)),
      _requests(services->ExternalRequestHandler) {}

HubMatches::~HubMatches() {
  if (_replay) _requests->ReplayRequestHandler->SetReplayHandler(nullptr);
}

core::Task<> HubMatches::Play(std::string tourId) {
  const FindMatch find = [services = _services, tourId] { return app::FindMatch(services, tourId); };
  while (co_await PlayOnce(tourId, find)) UpdatePlayer().Forget();
  UpdatePlayer().Forget();
}

core::Task<> HubMatches::Rejoin(json::Value match) {
  const std::string tourId =
      metagame::RejoinMatchInfo::Read(match, _services->Caches->PlayerCache->PublicId()).TourId;
  const FindMatch find = [services = _services, match] { return RejoinMatch(services, match); };
  const bool wantsAnother = co_await PlayOnce(tourId, find);
  if (wantsAnother) co_await Play(tourId);
  co_await UpdatePlayer();
}

// With whether he wants another one.
core::Task<bool> HubMatches::PlayOnce(std::string tourId, FindMatch find) {
  const auto caches = _services->Caches;
  PlayedMatchOptions options = _options;
  options.TourId = tourId;
  options.PlayerCache = caches->PlayerCache;
  options.TutorialCache = caches->TutorialCache;
  options.Analytics = _services->Analytics;
  options.FindMatch = std::move(find);
  _match = core::Make<PlayedMatch>(std::move(options));
  _match->Screens().Sounds = _sounds;
  const core::CompletionSource<bool> ended;
  const core::Connection playsAgain = _match->Screens().PlayAgain.Add([ended] { ended.Complete(true); });
  const core::Connection left = _match->Screens().Left.Add([ended] { ended.Complete(false); });
  const bool wantsAnother = co_await ended.GetTask();
  co_await core::RealDelay(0);  // the match's own screens say so: they must not end under their feet
  _match = nullptr;
  co_return wantsAnother;
}

// With what the match has brought him.
core::Task<> HubMatches::UpdatePlayer() {
  const auto caches = _services->Caches;
  const json::Value answer =
      co_await _services->ClientQueue->RequestAsync("metagame.playerHandler.getPlayer");
  metagame::UpdatePlayerCache(*caches, answer["player"]);
  caches->PlayerCache->NotifyObservers();
}

bool HubMatches::HasPendingReplay() const { return _requests->ReplayRequestHandler->HasPendingReplay(); }

core::Task<> HubMatches::PlayPendingReplay() {
  const auto replays = _requests->ReplayRequestHandler;
  _replay = core::Make<ReplayPlayer>(ReplayPlayer::Surroundings{.Sounds = _sounds, .Art = _options.Art});
  const core::CompletionSource<> ended;
  const core::Connection left = _replay->Left.Add([ended](auto) { ended.Complete(); });
  replays->SetReplayHandler(_replay);
  replays->PlayPendingReplay([ended] { ended.Complete(); });
  co_await ended.GetTask();
  co_await core::RealDelay(0);
  replays->SetReplayHandler(nullptr);
  _replay = nullptr;
}

}  // namespace app
