#include "app/client/hub_matches.h"

#include "analytics/analytics_adapters.h"
#include "app/client/auto_player.h"
#include "app/client/client_matches.h"
#include "app/client/replay_player.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/downloader.h"
#include "assets/factories/remote_character_loader.h"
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
#include "session/root_services.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/enter_match.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/online_match.h"
#include "ui/screens/matchmaking/matchmaking.h"
#include "ui/sound/metagame_audio_collection.h"

namespace app {

// Links come at any time. They do nothing while he plays.
class HubMatches::ReplayLinks final : public metagame::IReplayPlayer {
 public:
  struct Link {
    std::string Url, OwnerId;
    metagame::PostReplayScreen Next;
  };
  explicit ReplayLinks(HubMatches* matches) : _matches(matches) {}

  void PlayReplay(const std::string& url, const std::string& ownerId, Fail,
                  metagame::PostReplayScreen next) override {
    if (!_matches || _matches->IsAway()) return;
    Pending = {url, ownerId, next};
    _matches->ReplayRequested();
  }
  std::optional<Link> Pending;

 private:
  const core::Ref<HubMatches> _matches;
};

HubMatches::HubMatches(const ui::Services& services, bool playsItself)
    : _services(services),
      _requests(services->ExternalRequestHandler),
      _playsItself(playsItself),
      _links(std::make_shared<ReplayLinks>(this)) {
  _requests->ReplayRequestHandler->SetReplayHandler(_links);
}

HubMatches::~HubMatches() {
  if (const auto searching = _searching.lock()) searching->Close();
}

core::Task<> HubMatches::Play(ui::MatchSearch search) { return _away = PlayMatches(std::move(search)); }

core::Task<> HubMatches::PlayMatches(ui::MatchSearch search) {
  const json::Value running = co_await FindRunningMatch();
  const char* const failure = running.IsNull() ? "match_not_found" : "match_connection_error";
  const core::Task<> played = PlaySeries(std::move(search), running);
  co_await played.Ended();
  if (!played.HasFailed() || !_services) co_return;
  played.Forget();  // the log says why
  _services->Wireframe->ShowMessage(ui::Localizer::Localize(failure).Text);
}

core::Task<> HubMatches::Rejoin(json::Value match) {
  const auto running = metagame::RejoinMatchInfo::Read(match, _services->Caches->PlayerCache->PublicId());
  const ui::HubPlace place = ui::MatchKind::Of(running.MatchType).Place;
  ui::MatchSearch search =
      ui::MatchSearch::OfTour(_services, _services->Configs->TourConfig->GetTourById(running.TourId));
  search.TourId = running.TourId;  // perhaps a court of clubs
  search.IsTryAgain = running.IsTryAgain;
  co_await PlaySeries(std::move(search), std::move(match));
  if (_services) _services->HubRequests->NextPlace = place;
}

// With all rematches.
core::Task<> HubMatches::PlaySeries(ui::MatchSearch search, json::Value running) {
  Rematch next = co_await PlayOnce(std::move(search), running);
  while (next) {
    const ui::MatchSearch rematch = *std::move(next);
    next = co_await PlayOnce(rematch, json::Value());
  }
}

// Null: there is none, or nobody knows.
core::Task<json::Value> HubMatches::FindRunningMatch() const {
  metagame::MetagameMatchInfoClient client(_services->ClientQueue);
  const auto asked = client.GetMatchInfo(_services->Caches->PlayerCache->PublicId());
  co_await asked.Ended();
  co_return !asked.HasFailed() && asked.Get() ? asked.Get()->MatchmakingData : json::Value();
}

// The running match, or the one that is searched for. Ends with the rematch that follows.
core::Task<HubMatches::Rematch> HubMatches::PlayOnce(ui::MatchSearch search, json::Value running) {
  const ui::Services services = _services;
  const auto frame = core::Make<ui::MatchFrame>(services->Configuration);
  struct Closing {
    std::shared_ptr<ui::MatchFrame> Frame;
    ~Closing() {
      if (Frame) Frame->Close();
    }
  } closing{frame};
  const core::Task<> arena =
      services->AssetBundleLibrary
          ->LoadAssetBundles(services->MatchArt->Tours->GetSceneAssetBundleById(search.TourId),
                             assets::BundleLoadIntent::ByDemand)
          .Ended();
  ui::MatchmakingViewController::Match found;
  if (running.IsNull()) {
    _searching = frame;
    const auto searching = ui::FindOpponent(services, *frame, search);
    found = co_await searching;
    _searching.reset();
    if (!found) co_return std::nullopt;
  }
  frame->PresentLoading(ui::MatchFrame::Build);
  co_await arena;
  const auto entered = found ? core::Task<match::ClientMatch::Settings>::Completed(*std::move(found))
                             : ui::RejoinMatch(services, running);
  co_await entered.Ended();
  core::Task<> left;  // the match alone holds its source: should both end now, nobody waits any more
  try {
    match::ClientMatch::Settings settings = entered.Get();
    const auto client = settings.Client;
    try {
      const core::CompletionSource<> source;
      left = source.GetTask();
      _match = ui::StartMatch(
          services, frame, std::move(settings), [source] { source.Complete(); }, search.IsTryAgain);
    } catch (const core::Error&) {
      client->Disconnect();
      throw;
    }
  } catch (const core::Error& error) {
    search.Reports->Failed(error.what());
    throw;
  }
  closing.Frame = nullptr;  // the match closes it
  if (_playsItself) _autoPlayer = std::make_unique<AutoPlayer>(_match->Match().Contexts());
  co_await left;
  co_await core::RealDelay(0);  // the match's own screens say so: they must not end under their feet
  Rematch next = _match->Rematch();
  _autoPlayer = nullptr;
  _match = nullptr;
  co_return next;
}

void ProvideMatches(session::RootServices& root, bool playsItself) {
  root.MatchFactory = std::shared_ptr<const match::MatchFactory>(std::shared_ptr<void>(), &ClientMatches());
  // Before there is a hub nobody else has them.
  const auto beforeHub = std::make_shared<std::shared_ptr<HubMatches>>();
  root.RejoinMatch = [=](const ui::Services& services, json::Value running) {
    *beforeHub = core::Make<HubMatches>(services, playsItself);
    return (*beforeHub)->Rejoin(std::move(running));
  };
  root.CreateMainHub = [=](const ui::Services& services) {
    *beforeHub = nullptr;
    return ui::CreateMainHubViewController(services, core::Make<HubMatches>(services, playsItself),
                                           services->MatchArt);
  };
}

// Replays

bool HubMatches::HasPendingReplay() const {
  return _links->Pending || _requests->ReplayRequestHandler->HasPendingReplay();
}

core::Task<> HubMatches::PlayPendingReplay() {
  const std::shared_ptr<ReplayLinks> links = _links;
  if (!links->Pending) _requests->ReplayRequestHandler->PlayPendingReplay(nullptr);
  const auto link = std::exchange(links->Pending, std::nullopt);
  return _away = link ? WatchReplay(link->Url, link->OwnerId, link->Next) : core::Task<>::Completed();
}

// The court and both players, also in outfits that this installation hasn't had.
static core::Task<bool> LoadArt(ui::Services services, match::MatchData match) {
  std::vector<std::string> items;
  for (const match::PlayerGameplayProfile* player : match.Profiles())
    for (const match::PlayerItem& item : player->EquippedItems) items.push_back(item.Id);
  const auto characters = core::Make<assets::RemoteCharacterLoader>(
      services->AssetBundleLibrary, *services->ItemAssets, *services->Configs->ItemsConfig);
  if (!co_await characters->TryLoadRemoteCharactersAsync(std::move(items)) || !services) co_return false;
  co_return co_await core::Make<assets::Downloader>(
      services->MatchArt->Tours->GetSceneAssetBundleById(match.TourId), services->AssetBundleLibrary)
      ->StartDownload();
}

core::Task<> HubMatches::WatchReplay(std::string url, std::string ownerId, metagame::PostReplayScreen next) {
  constexpr const char* requester = "replay";
  const ui::Services services = _services;
  const auto wireframe = services->Wireframe;
  wireframe->PresentLoadingView(requester);
  _replay = core::Make<ReplayPlayer>(ReplayPlayer::Surroundings{
      .Cache = services->Caches->ReplayCache,
      .Analytics = std::make_shared<analytics::MatchReports>(services->Analytics),
      .Sounds = services->MetagameAudio,
      .Art = services->MatchArt,
      .Share = services->SocialShare,
      .LoadArt = [services](const match::MatchData& match) { return app::LoadArt(services, match); },
      .CreateEnd =
          [services](ui::EndedMatch match) {
            return core::Make<ui::EndReplayMatchViewController>(services, std::move(match));
          }});
  services->MetagameAudio->SetMusicVolume(0);
  core::Task<> ended;
  {
    const core::CompletionSource<> source;
    ended = source.GetTask();
    const auto end = [source] { source.Complete(); };
    _replayEvents.push_back(_replay->Left.Add([end](auto) { end(); }));
    _replayEvents.push_back(_replay->Shown.Add([wireframe] { wireframe->DismissLoading(requester); }));
    _replay->PlayReplay(url, ownerId, end, next);
  }
  co_await ended;
  co_await core::RealDelay(0);
  _replayEvents.clear();
  _replay = nullptr;
  wireframe->DismissLoading(requester);
  if (!services) co_return;
  services->MetagameAudio->SetMusicVolume(1);
  const bool isSocial = next == metagame::PostReplayScreen::Social;
  services->HubRequests->NextPlace = {isSocial ? ui::MainHubTab::Social : ui::MainHubTab::MainMenu};
}

}  // namespace app
