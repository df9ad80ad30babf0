#include "app/client/hub_matches.h"

#include "analytics/analytics_adapters.h"
#include "analytics/rudara_analytics.h"
#include "app/client/auto_player.h"
#include "app/client/client_matches.h"
#include "app/client/client_root.h"
#include "app/client/developer_tools.h"
#include "app/client/guided_match.h"
#include "app/client/replay_player.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/ui/canvas.h"
#include "match/assembly/client/metagame_pause.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/model/contexts.h"
#include "match/model/match_type.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/metagame_item_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"
#include "presentation/audio/gameplay_audio_collection.h"
#include "server/host/replay_address.h"
#include "session/root_services.h"
#include "ui/framework/loading_request.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/bullseye/play_bullseye.h"
#include "ui/screens/common/character_loader.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/match/enter_match.h"
#include "ui/screens/match/match_kinds.h"
#include "ui/screens/match/online_match.h"
#include "ui/screens/matchmaking/matchmaking.h"
#include "ui/screens/tutorial/newcomer_guide.h"
#include "ui/sound/metagame_audio_collection.h"

namespace app {

namespace {

// Replaces the hub while the player is away. If a late answer still presents a screen there, it stays
// invisible.
class NoScreen final : public ui::ViewControllerImplementation<ui::CanvasView> {
 public:
  NoScreen()
      : ViewControllerImplementation(ui::Canvas::Create("NoScreen").GetObject().Add<ui::CanvasView>()) {}

 protected:
  void Present() override { SetActiveStateTo(false); }
};

}  // namespace

// Links may arrive at any time. They are ignored while the player is away from the hub: calling `fail` would
// restart the game in the middle of a match.
class HubMatches::ReplayLinks final : public metagame::IReplayPlayer {
 public:
  explicit ReplayLinks(HubMatches* matches) : _matches(matches) {}

  void PlayReplay(const std::string& url, const std::string& ownerId, Fail fail,
                  metagame::PostReplayScreen next) override {
    if (!_matches || _matches->IsAway()) return;
    const std::string address =
        next == metagame::PostReplayScreen::Social ? ReplayAddressIn(url) : server::ReachableReplayUrl(url);
    _matches->Go([=, matches = _matches.Get()] { return matches->WatchReplay(address, ownerId, fail, next); })
        .Forget();
  }

 private:
  // Anybody can write any address into the chat, so only the match's id is taken from it.
  static std::string ReplayAddressIn(std::string_view url) {
    const std::string_view file = url.substr(url.rfind('/') + 1);
    return ReplayAddress(std::string(file.substr(0, file.rfind(".qvr"))));
  }

  const core::Ref<HubMatches> _matches;
};

HubMatches::HubMatches(const ui::Services& services, bool playsItself)
    : _services(services),
      _playsItself(playsItself),
      _links(std::make_shared<ReplayLinks>(this)),
      _developersMatch(ShowCoachsMatch([this] {
        if (_isHubOpen) PlayCoach().Forget();
      })) {}

HubMatches::~HubMatches() {
  if (const auto searching = _searching.lock()) searching->Close();
}

// Leaving the hub and returning to it

core::Task<> HubMatches::Go(Elsewhere elsewhere) {
  if (IsAway()) co_return;
  _elsewhere = std::move(elsewhere);
  const core::Task<> gone = _elsewhere();
  co_await gone.Ended();
  gone.Forget();
  DestroyPlayed();
  if (!_isHubOpen) co_await core::RealDelay(0);  // screens just left exist until the frame ends
  _elsewhere = nullptr;
  if (!_isHubOpen) std::exchange(_wayHome, {}).Complete();
}

// Waits a frame, because the caller may be a part of the hub.
core::Task<> HubMatches::LeaveHub() {
  co_await core::RealDelay(0);
  if (_services && std::exchange(_isHubOpen, false))
    _services->Wireframe->PresentViewController(core::Make<NoScreen>());
}

// Destroys the match or minigame that `_elsewhere` owns, which would be drawn over the next screen.
// `_elsewhere` isn't null afterwards, because the player still counts as away.
void HubMatches::DestroyPlayed() {
  _elsewhere = [] { return core::Task<>::Completed(); };
}

core::Task<> HubMatches::LeaveHubFor(const Elsewhere& elsewhere) {
  const core::Task<> left = LeaveHub();
  co_await left;
  const core::Task<> gone = elsewhere();
  co_await gone;
}

core::Task<> HubMatches::Play(Elsewhere elsewhere) {
  return Go([this, elsewhere = std::move(elsewhere)] { return LeaveHubFor(elsewhere); });
}

void HubMatches::OnHome() {
  _isHubOpen = true;
  ListenToReplayLinks().Forget();
}

// Matches

static bool IsMinigame(const json::Value& match) {
  const std::string type = json::ToText(match["matchType"]);
  return match::MatchType::IsMiniGameMatch(type) || match::MatchType::IsBullseyeMatch(type);
}

core::Task<> HubMatches::Play(ui::MatchSearch search) {
  return Go([this, search = std::move(search)] { return FindMatchAndRestoreString(search); });
}

// For a match without strings, the search has replaced the player's string with the simplest one. Equips
// their own again before they are back in the hub.
core::Task<> HubMatches::FindMatchAndRestoreString(ui::MatchSearch search) {
  const ui::Services services = _services;
  const std::optional<ui::MatchSearch::OwnString> own = search.OwnStringBefore;
  const core::Task<> played = FindMatch(std::move(search));
  co_await played.Ended();
  if (own && services && services->Caches->PlayerInventoryCache->CanEquip(own->ItemId, own->DeckId))
    ui::CreateItemClient(services)
        ->EquipItem(own->ItemId, "match without strings ended", own->DeckId, /*isAutomatic=*/true)
        .Forget();
  co_await played;
}

core::Task<> HubMatches::PlayFirstOpponent() {
  return Play(
      [lessons = core::Make<FirstLessons>(_services, _playsItself)] { return lessons->MeetFirstOpponent(); });
}

core::Task<> HubMatches::PlayCoach() {
  return Play([lessons = core::Make<FirstLessons>(_services, _playsItself)] { return lessons->MeetCoach(); });
}

core::Task<> HubMatches::Rejoin(json::Value match) {
  if (IsAway() || match["matchId"] == _notRejoinedMatchId) return core::Task<>::Completed();
  if (IsMinigame(match)) {
    // Tried only once, as the player can also rejoin from the event's menu.
    _notRejoinedMatchId = match["matchId"];
    return Play(ui::RejoinBullseye(_services, match));
  }
  return Go([this, match = std::move(match)] { return PlaySeries(std::nullopt, match); });
}

// Returns a task that ends with `task`, or when the time is over.
static core::Task<> WithTimeout(double seconds, const core::Task<>& task) {
  const core::CompletionSource<> over;
  task.Then([over] { over.Complete(); });
  core::RealDelay(seconds).Then([over] { over.Complete(); });
  return over.GetTask();
}

// Rejoins a match that the player has left, if it is still running. Otherwise searches for one. If it isn't
// known whether a match is running, there is no search, as it would give up that match.
core::Task<> HubMatches::FindMatch(ui::MatchSearch search) {
  if (search.Match) {  // a rematch, already found
    const core::Task<> played = PlaySeries(std::move(search), json::Value());
    co_await played;
    co_return;
  }
  metagame::MetagameMatchInfoClient client(_services->ClientQueue);
  const auto asked = client.GetMatchInfo(_services->Caches->PlayerCache->PublicId());
  constexpr double patience = 1;  // seconds without a loading screen
  const core::Task<> soon = WithTimeout(patience, asked.Ended());
  co_await soon;
  if (!asked.IsEnded()) {
    const ui::LoadingRequest loading(_services->Wireframe, "running_match");
    co_await asked.Ended();
  }
  if (asked.HasFailed()) co_return ui::ShowToast(_services, "build_connection_error_message");
  json::Value running = asked.Get() ? asked.Get()->MatchmakingData : json::Value();
  if (!running.IsNull() && IsMinigame(running)) {
    _elsewhere = ui::RejoinBullseye(_services, std::exchange(running, {}));  // replaces the search
    const core::Task<> rejoined = LeaveHubFor(_elsewhere);
    co_await rejoined.Ended();
    if (rejoined.HasSucceeded()) co_return;
    rejoined.Forget();
    DestroyPlayed();
    _services->HubRequests->NextPlace = {};
  }
  const core::Task<> played = PlaySeries(std::move(search), std::move(running));
  co_await played;
}

// Plays a match with all of its rematches.
core::Task<> HubMatches::PlaySeries(Search search, json::Value running) {
  core::Task<Search> next = PlayOnce(std::move(search), std::move(running));
  co_await next.Ended();
  while (next.HasSucceeded() && next.Get()) {
    // The previous match is destroyed at the end of this frame. That also resets what analytics events say
    // about the current match, so the next one has to wait.
    co_await core::RealDelay(0);
    next = PlayOnce(next.Get(), json::Value());
    co_await next.Ended();
  }
  if (next.HasSucceeded()) co_return;
  next.Forget();  // logs the error
  if (_services) ui::ShowToast(_services, "match_connection_error");
}

// Equips the string that the server chose for this match, in case the player hadn't chosen one in time.
static void EquipAgreedString(const ui::Services& services, const match::ClientMatch::Settings& settings) {
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const std::string string = match::StringOf(*settings.Match.FindProfile(settings.PublicId));
  if (!inventory.GetPlayerItemInfo(string)) return;
  if (match::MatchType::IsClubSlamMatch(settings.Match.MatchType)) {
    const metagame::MetagameClubSlamLineupCache& lineups = *services->Caches->ClubSlamLineupCache;
    if (const auto deck = lineups.ActiveDeckOf(lineups.ActiveLineupId()))
      inventory.EquipItem(string, deck->Id);
    return;
  }
  const metagame::PlayerItemInfo* before = inventory.ActiveDeck().TryGetItemInfo(match::ItemType::STRING);
  services->Analytics->EquippedNewCard(string, before ? before->ItemId : "", "Match init",
                                       /*isAutomatic=*/true, inventory.ActiveDeckId());
  inventory.EquipItem(string);
}

core::Task<HubMatches::Entry> HubMatches::Return(ui::Services services, json::Value running) {
  const auto info = metagame::RejoinMatchInfo::Read(running, services->Caches->PlayerCache->PublicId());
  ui::MatchKind::Of(info.MatchType);  // throws for matches that can't be played
  const metagame::MatchmakingClient::Services& matchmaking = services->Clients->Matchmaking;
  auto found =
      metagame::FoundMatch::Read(running, info.TourId, *matchmaking.Factory, matchmaking.ClientConfig);
  const auto entering = ui::EnterMatch(services, std::move(found));
  co_await entering.Ended();
  if (entering.HasFailed()) {
    const auto error = net::ErrorOf(entering.Error());
    services->Analytics->MatchmakingError(error.Code.empty() ? error.Msg : error.Code,
                                          services->Configs->TourConfig->GetTourById(info.TourId).TourNumber);
  }
  match::ClientMatch::Settings match = entering.Get();
  EquipAgreedString(services, match);
  ui::MatchTerms terms{.IsTryAgain = info.IsTryAgain};
  const json::Value& agreed = info.RejoinFriendMatchConfig;
  if (agreed["levelCap"].IsNumber() && agreed["allowAllStrings"].IsBool()) {
    const int64_t cap = agreed["levelCap"].Int();  // above the highest card level: no cap
    if (cap <= services->Configs->ItemsConfig->GetMaximumLevelAnItemMayHave()) terms.LevelCap = int32_t(cap);
    terms.AllowsStrings = agreed["allowAllStrings"].Bool();
  }
  co_return Entry{std::move(match), terms};
}

// Loads the outfits of both players, who otherwise wear their champions' own clothes. Nothing is downloaded.
static core::Task<> LoadOutfits(const ui::Services& services, const match::MatchData& match) {
  assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
  std::vector<std::string> bundles;
  for (const match::PlayerGameplayProfile* player : match.Profiles()) {
    if (foundation::IsMissingId(player->EquippedSkin)) continue;
    const std::string bundle = services->ItemAssets->GetItemBundleName(player->EquippedSkin);
    if (!bundle.empty() && library.HasBundleDefinition(bundle) && !library.WillNeedDownload(bundle))
      bundles.push_back(bundle);
  }
  return WithTimeout(
      3, library.LoadAssetBundles(std::move(bundles), assets::BundleLoadIntent::ByDemand).WithoutValue());
}

// Plays the running match. If there is none, or it can't be joined any more, searches for another one.
// Returns the search for the rematch that follows, if any.
core::Task<HubMatches::Search> HubMatches::PlayOnce(Search search, json::Value running) {
  const ui::Services services = _services;
  const auto frame = core::Make<ui::MatchFrame>(services);
  struct Closing {
    std::shared_ptr<ui::MatchFrame> Frame;
    ~Closing() {
      if (Frame) Frame->Close();
    }
  } closing{frame};
  // The match's sounds are synthesised while the player waits for an opponent.
  const presentation::GameplayAudioCollection sounds;
  std::optional<Entry> entry;
  if (!running.IsNull()) {
    frame->PresentLoading(ui::MatchFrame::Build);
    const json::Value matchId = running["matchId"];
    const core::Task<Entry> returning = Return(services, std::move(running));
    co_await returning.Ended();
    const bool hasFailed = !returning.HasSucceeded();
    _notRejoinedMatchId = hasFailed ? matchId : json::Value();
    if (!hasFailed || !search) entry = returning.Get();
    returning.Forget();
    frame->DismissLoading(ui::MatchFrame::Build);
  }
  const bool returns = entry.has_value();
  if (!returns) {
    _searching = frame;
    const auto searching = ui::FindOpponent(services, *frame, *search);
    const ui::MatchmakingViewController::Match found = co_await searching;
    _searching.reset();
    if (!found) co_return std::nullopt;
    entry = {*found, search->Terms()};
  }

  frame->PresentLoading(ui::MatchFrame::Build);
  const ui::MatchKind& kind = ui::MatchKind::Of(entry->Match.Match.MatchType);
  // The match doesn't wait for this player. Another arena and the usual crowd replace what isn't loaded in
  // time.
  assets::TourAssetsCollection& tours = *services->MatchArt->Tours;
  const std::string& tourId = entry->Match.Match.TourId;
  const core::Task<> court = WithTimeout(
      10, ui::LoadTour(nullptr, services, tours, tourId, ui::TourDownloadReason::Match).WithoutValue());
  const core::Task<> crowd = returns ? WithTimeout(3, tours.LoadCrowdSoundsById(tourId))
                                     : core::Task<>::Completed();  // after a search, they are loading already
  const core::Task<> outfits = LoadOutfits(services, entry->Match.Match);
  co_await court;
  co_await crowd;
  co_await outfits;
  const core::Task<> leaving = LeaveHub();
  co_await leaving;
  services->HubRequests->NextPlace = kind.Place;

  const auto client = entry->Match.Client;
  try {
    _match = ui::StartMatch(services, frame, std::move(entry->Match), entry->Terms);
  } catch (const core::Error& error) {
    client->Disconnect();
    if (search) search->Reports->Failed(error.what());
    throw;
  }
  closing.Frame = nullptr;  // from now on, the match closes the frame
  if (_playsItself) _autoPlayer = std::make_unique<AutoPlayer>(_match->Match());
  const core::Task<> left = _match->Left();
  co_await left;
  // The match's own screens ended the task, and may still be in that call. They are destroyed in the next
  // frame.
  co_await core::RealDelay(0);
  Search next = _match->Rematch();
  _autoPlayer = nullptr;
  _match = nullptr;
  co_return next;
}

void ProvideMatches(session::RootServices& root, bool playsItself) {
  root.MatchFactory = ClientMatches();
  root.CreateMatches = [=](const ui::Services& services) {
    return core::Make<HubMatches>(services, playsItself);
  };
  root.CreateMainHub = [](const ui::Services& services) {
    return ui::CreateMainHubViewController(services, services->MatchArt);
  };
}

// Replays

constexpr const char* kReplay = "replay";  // identifies who asked for the loading screen

// Links that arrive before the first hub opens, or while a newcomer is guided, wait until then.
core::Task<> HubMatches::ListenToReplayLinks() {
  while (ui::NewcomerGuide::IsNeeded(_services)) co_await core::RealDelay(0);
  metagame::IReplayRequestHandler& replays = *_services->ExternalRequestHandler->ReplayRequestHandler;
  replays.SetReplayHandler(_links);
  if (!IsAway() && replays.HasPendingReplay()) replays.PlayPendingReplay(nullptr);
}

// Loads both players, with outfits that aren't on this device yet, the court and its crowd. Then silences
// the music and closes the hub.
core::Task<bool> HubMatches::PrepareReplay(match::MatchData match) {
  const ui::Services services = _services;
  std::vector<std::string> items;
  for (const match::PlayerGameplayProfile* player : match.Profiles())
    for (const match::PlayerItem& item : player->EquippedItems) items.push_back(item.Id);
  const core::Ref<ui::ViewController> hub = services->Wireframe->CurrentNonLoadingViewController();
  const auto uncoverPopup = [&](const core::Task<bool>& loading) {
    if (!loading.IsEnded() && hub->Presenting()) services->Wireframe->DismissLoading(kReplay);
  };
  const core::Task<bool> dressing =
      ui::LoadCharacters(hub, services, std::move(items), ui::WhileDownloading::Hide);
  uncoverPopup(dressing);
  if (!co_await dressing) throw core::Cancelled("the player doesn't want to wait");
  const core::Task<bool> court =
      ui::LoadTour(hub, services, *services->MatchArt->Tours, match.TourId, ui::TourDownloadReason::Replay);
  uncoverPopup(court);
  if (!co_await court) throw core::Cancelled("the player doesn't want to wait");
  const core::Task<> outfits = LoadOutfits(services, match);
  const core::Task<> crowd = WithTimeout(3, services->MatchArt->Tours->LoadCrowdSoundsById(match.TourId));
  co_await outfits;
  co_await crowd;
  services->MetagameAudio->SetMusicVolume(0);
  const core::Task<> leaving = LeaveHub();
  co_await leaving;
  co_return true;
}

core::Task<> HubMatches::WatchReplay(std::string url, std::string ownerId, std::function<void()> fail,
                                     metagame::PostReplayScreen next) {
  const ui::Services services = _services;
  const auto wireframe = services->Wireframe;
  wireframe->PresentLoadingView(kReplay);
  _replay = core::Make<ReplayPlayer>(ReplayPlayer::Dependencies{
      .Viewer = services,
      .Cache = services->Caches->ReplayCache,
      .Analytics = std::make_shared<analytics::MatchReports>(services->Analytics),
      .Sounds = services->MetagameAudio,
      .Share = services->SocialShare,
      .LoadArt = [this](const match::MatchData& match) { return PrepareReplay(match); },
      .CreateEndScreen =
          [services](ui::EndedMatch match) {
            return core::Make<ui::EndReplayMatchViewController>(services, std::move(match));
          }});
  core::Task<> ended;
  {
    const core::CompletionSource<> source;
    ended = source.GetTask();
    const auto end = [source] { source.Complete(); };
    _replayEvents.push_back(_replay->Left.Add([end](auto) { end(); }));
    _replayEvents.push_back(_replay->Shown.Add([this, wireframe] {
      wireframe->DismissLoading(kReplay);
      // A replay needs no connection, and must continue after the player has looked at another app.
      _replayPause = std::make_unique<match::MetagamePauseScope>(_services->MetagamePause);
    }));
    const auto giveUp = [end, fail] {
      if (fail) fail();
      end();
    };
    _replay->PlayReplay(url, ownerId, giveUp, next);
  }
  co_await ended;
  co_await core::RealDelay(0);
  _replayEvents.clear();
  _replay = nullptr;
  _replayPause = nullptr;
  wireframe->DismissLoading(kReplay);
  if (!services) co_return;
  services->MetagameAudio->SetMusicVolume(1);
  if (!_isHubOpen && next == metagame::PostReplayScreen::Social)
    services->HubRequests->NextPlace = {ui::MainHubTab::Social};
}

}  // namespace app
