#include "app/client/hub_matches.h"

#include "analytics/rudara_analytics.h"
#include "app/client/auto_player.h"
#include "app/client/find_match.h"
#include "app/client/replay_player.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "match/model/contexts.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/match/online_match.h"

namespace app {

HubMatches::HubMatches(const ui::Services& services, bool playsItself)
    : _services(services), _requests(services->ExternalRequestHandler), _playsItself(playsItself) {}

HubMatches::~HubMatches() {
  if (_replay) _requests->ReplayRequestHandler->SetReplayHandler(nullptr);
}

core::Task<> HubMatches::Play(std::string tourId) {
  const json::Value running = co_await FindRunningMatch();
  const char* const failure = running.IsNull() ? "match_not_found" : "match_connection_error";
  core::Task<bool> played = PlayOnce(tourId, running);
  co_await played.Ended();
  while (!played.HasFailed() && played.Get()) {
    played = PlayOnce(tourId, {});
    co_await played.Ended();
  }
  if (!played.HasFailed() || !_services) co_return;
  played.Forget();  // the log says why
  _services->Wireframe->ShowMessage(ui::Localizer::Localize(failure).Text);
}

core::Task<> HubMatches::Rejoin(json::Value match) {
  const std::string tourId =
      metagame::RejoinMatchInfo::Read(match, _services->Caches->PlayerCache->PublicId()).TourId;
  const bool wantsAnother = co_await PlayOnce(tourId, match);
  if (wantsAnother) co_await Play(tourId);
}

// Null: there is none, or nobody knows.
core::Task<json::Value> HubMatches::FindRunningMatch() const {
  metagame::MetagameMatchInfoClient client(_services->ClientQueue);
  const auto asked = client.GetMatchInfo(_services->Caches->PlayerCache->PublicId());
  co_await asked.Ended();
  co_return !asked.HasFailed() && asked.Get() ? asked.Get()->MatchmakingData : json::Value();
}

// A new match, or the running one. Ends with whether he wants another one.
core::Task<bool> HubMatches::PlayOnce(std::string tourId, json::Value running) {
  const ui::Services services = _services;
  const auto frame = core::Make<ui::MatchFrame>(services->Configuration);
  struct Closing {
    std::shared_ptr<ui::MatchFrame> Frame;
    ~Closing() {
      if (Frame) Frame->Close();
    }
  } closing{frame};
  frame->PresentLoading(running.IsNull() ? ui::MatchFrame::Search : ui::MatchFrame::Build);
  co_await services->AssetBundleLibrary
      ->LoadAssetBundles(services->MatchArt->Tours->GetSceneAssetBundleById(tourId),
                         assets::BundleLoadIntent::ByDemand)
      .Ended();

  const core::Task<match::ClientMatch::Settings> entered =
      running.IsNull() ? FindMatch(services, tourId) : RejoinMatch(services, running);
  co_await entered.Ended();
  const core::CompletionSource<> left;
  try {
    match::ClientMatch::Settings settings = entered.Get();
    const auto client = settings.Client;
    try {
      _match = ui::StartMatch(services, frame, std::move(settings), [left] { left.Complete(); });
    } catch (const core::Error&) {
      client->Disconnect();
      throw;
    }
  } catch (const core::Error& error) {
    services->Analytics->MatchmakingError(error.what(),
                                          services->Configs->TourConfig->GetTourById(tourId).TourNumber);
    throw;
  }
  closing.Frame = nullptr;  // the match closes it
  frame->DismissLoading(ui::MatchFrame::Search);
  if (_playsItself) _autoPlayer = std::make_unique<AutoPlayer>(_match->Match().Contexts());
  co_await left.GetTask();
  co_await core::RealDelay(0);  // the match's own screens say so: they must not end under their feet
  const bool wantsAnother = _match->WantsAnother();
  _autoPlayer = nullptr;
  _match = nullptr;
  co_return wantsAnother;
}

// Replays

bool HubMatches::HasPendingReplay() const { return _requests->ReplayRequestHandler->HasPendingReplay(); }

core::Task<> HubMatches::PlayPendingReplay() {
  const auto replays = _requests->ReplayRequestHandler;
  _replay = core::Make<ReplayPlayer>(
      ReplayPlayer::Surroundings{.Sounds = _services->MetagameAudio, .Art = _services->MatchArt});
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
