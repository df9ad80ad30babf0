#include "session/game_loader.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "foundation/client/session_cache.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/time/clock.h"
#include "liveops/liveops_sdk_wrapper.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/metagame_config_client.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/player.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/progress/metagame_trophy_road_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/session_caches.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/rolling_offer.h"
#include "metagame/social/metagame_battle_requests_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/request_options.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/service_url.h"
#include "session/player_collection.h"
#include "session/startup_loading_time.h"
#include "ui/framework/load_progress.h"
#include "ui/framework/scene_wireframe.h"

namespace session {

using analytics::RudaraAnalytics;
using configuration::RemoteConfiguration;
using foundation::TarrowCodes;
using metagame::MetagameCacheCollection;
using metagame::MetagameEventType;
using net::MetagameClientResponseException;

namespace {

constexpr const char* kBundles = "load_remote_bundles";

struct TimeoutException final : core::Error {
  using Error::Error;
};

// A part of the back end's data about the player. All sections are requested at once. When all answers have
// arrived, the caches take them over in this order.
struct Section {
  const char* Name;
  const char* Route;
  void (*Apply)(const MetagameCacheCollection&, const json::Value& answer);
  // Sections that operators can switch off are optional: if one can't be loaded, its cache stays as it was.
  bool (*IsEnabled)(const RemoteConfiguration&) = nullptr;
  bool ChangesInMatch = false;

  bool IsNeeded() const { return !IsEnabled; }
  bool IsOn(const RemoteConfiguration& remote) const { return IsNeeded() || IsEnabled(remote); }
};
constexpr Section kSections[] = {
    {.Name = "load_shop",
     .Route = "metagame.gemStoreHandler.getPlayerStore",
     .Apply = metagame::UpdateShopCache,
     .ChangesInMatch = true},
    {"load_maxed_card_trade_task", "metagame.maxedCardsTradeHandler.preparePlayerMaxedCardTrade",
     [](auto& caches, auto& answer) { caches.MaxedCardTradeCache->UpdateCache(answer); }},
    {"load_string_trade_task", "metagame.stringTradeHandler.preparePlayerStringTrade",
     [](auto& caches, auto& answer) { caches.StringsTradeCache->UpdateCache(answer); },
     [](auto& remote) { return remote.StringTradeConfiguration.Enabled; }},
    {.Name = "load_season",
     .Route = "metagame.seasonHandler.getSeasons",
     .Apply = [](auto& caches, auto& answer) { caches.SeasonCache->UpdateCache(answer); },
     .ChangesInMatch = true},
    {"load_rolling_offer_task", "metagame.rollingOfferHandler.fetchRollingOffers",
     [](auto& caches, auto& answer) { caches.RollingOfferCache->UpdateCache(answer); },
     [](auto& remote) { return remote.RollingOfferConfiguration.Enabled; }},
    {.Name = "load_coins_piggy_bank_task",
     .Route = "metagame.coinsPiggyBankHandler.get",
     .Apply = [](auto& caches, auto& answer) { caches.CoinsPiggyBankCache->UpdateCache(answer); },
     .IsEnabled = [](auto& remote) { return remote.CoinsPiggyBank.Enabled; },
     .ChangesInMatch = true},
    {"load_champion_badge_task", "metagame.championBadgeHandler.getChampionBadgeInstances",
     [](auto& caches, auto& answer) { caches.ChampionBadgeCache->UpdateInstancesCache(answer); }},
    {"load_tokens_task", "metagame.playerTokensHandler.getPlayerTokens",
     [](auto& caches, auto& answer) { caches.PlayerTokensCache->UpdateCache(answer); },
     [](auto& remote) { return remote.TicketsRefactorConfiguration.TokensEnable; }},
    {.Name = "load_inventory_task",
     .Route = "metagame.itemHandler.getInventory",
     .Apply = [](auto& caches, auto& answer) { metagame::UpdateInventoryCache(caches, answer["inventory"]); },
     .ChangesInMatch = true},
    // Before the club, as only the club's cache notifies the screens that show both.
    {"load_club_competition_task", "metagame.clubHandler.getClubCompetitionStatus",
     metagame::UpdateClubCompetition},
    {"load_club", "metagame.clubHandler.getPlayerClub", metagame::UpdateClubCache},
    {"load_club_slam_decks_task", "metagame.clubSlamHandler.getClubSlamLineup",
     metagame::UpdateClubSlamLineupCache},
    {"load_club_slam_task", "metagame.clubSlamHandler.getClubSlamStatusForPlayer",
     metagame::UpdateClubSlamCache},
};

core::Task<> Keep(core::Task<json::Value> request, json::Value& answer, std::shared_ptr<void> /*owner*/) {
  answer = co_await request;
}

LoadError ReasonOf(std::string_view code) {
  if (code == TarrowCodes::UpgradeRequired) return LoadError::UpgradeRequired;
  if (code == TarrowCodes::Maintenance) return LoadError::Maintenance;
  if (code == TarrowCodes::Forbidden) return LoadError::Banned;
  if (code == TarrowCodes::ResyncGame) return LoadError::Resync;
  return LoadError::Server;
}

}  // namespace

// What went wrong, by task.
struct GameLoader::Errors {
  core::OrderedMap<std::string, std::string> FailedTasks;
  std::vector<LoadFailed> All;

  void Add(const std::string& task, LoadError reason, const std::string& code,
           const json::Value& payload = {}) {
    FailedTasks[task] = code;
    All.emplace_back(reason, code, payload);
  }
  void RethrowFirst() const {
    if (!All.empty()) throw *std::ranges::min_element(All, {}, &LoadFailed::Reason);
  }
};

struct GameLoader::Run {
  core::CancelToken Token;
  std::shared_ptr<const net::IMetagameClient> Client;
  GameLoader::Errors Errors;
  bool IsNewAccount = false;
  std::shared_ptr<ui::LoadProgressMap> Progress =
      std::make_shared<ui::LoadProgressMap>("load_metagame_progress");
  json::Value Player, Match;
  std::map<std::string, json::Value, std::less<>> Answers;  // by section
  std::shared_ptr<metagame::EventsList> Events;             // null: not asked for
  std::map<MetagameEventType, json::Value> EventAnswers;

  // Once the connection closes, all further requests would fail. The next connection loads everything again.
  void ThrowIfOver() const {
    if (Token.IsCancelled() || !Client->IsConnected()) throw core::Cancelled();
  }
};

GameLoader::GameLoader(Services services)
    : _services(std::move(services)),
      _configClient(core::Make<metagame::MetagameConfigClient>(
          _services.Queue, metagame::DownloadableConfigs::Load(), _services.Configuration,
          [this] { return _playerClient.CheckVersionAsync(); })),
      _playerClient(_services.Client, _services.Queue, nullptr, _services.Configuration, nullptr),
      _eventsClient(std::make_shared<metagame::MetagameEventsClient>(
          net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(_services.Client,
                                                                               _services.Queue),
          _services.Client, nullptr)),
      _clock(std::make_shared<foundation::SafeClock>(0)) {
  _session.Clock = _clock;
  _configClient->TasksFinished.Add<&RudaraAnalytics::ConfigTasksFinished>(_services.Analytics.get());
}

core::Task<LoadedSession> GameLoader::Load(core::CancelToken token) {
  const TimedStep step(_services.Timing, "GameLoader", "Load");
  const auto analytics = _services.Analytics;
  const auto run = std::make_shared<Run>();
  run->Token = token;
  run->Client = _services.Client;
  RudaraAnalytics::TrackTaskStart("loading_time");
  co_await LogIn(run);
  run->ThrowIfOver();
  co_await _services.FlushRequests(token);
  run->ThrowIfOver();
  co_await RunTask("load_configs", LoadConfigs(run), run);
  run->ThrowIfOver();
  if (run->Errors.All.empty()) co_await LoadSections(run);
  run->ThrowIfOver();
  if (run->Errors.All.empty()) ApplySections(*run);
  if (run->Errors.All.empty())
    analytics->LoginRequestDataSucceeded();
  else
    analytics->LoginRequestDataFailed(run->Errors.FailedTasks);
  run->Errors.RethrowFirst();
  RudaraAnalytics::TrackTaskFinish("loading_time");
  RudaraAnalytics::TrackTaskStart("post_load_total_time");
  co_return _session;
}

core::Task<bool> GameLoader::Reload() {
  const auto run = std::make_shared<Run>();
  const auto ask = [&](const char* route) {
    return _services.SessionQueue->RequestAsync(route, json::Object(), net::kMayFail);
  };
  const core::Task<json::Value> player = ask("metagame.playerHandler.getPlayer");
  std::map<std::string, core::Task<json::Value>> answers;
  for (const Section& section : kSections)
    if (section.ChangesInMatch && section.IsOn(_services.Configuration->RemoteConfiguration()))
      answers[section.Name] = ask(section.Route);
  co_await player.Ended();
  if (!player.HasSucceeded()) co_return false;
  run->Player = player.Get()["player"];
  for (const auto& [name, answer] : answers) {
    co_await answer.Ended();
    if (!answer.HasSucceeded()) co_return false;
    run->Answers[name] = answer.Get();
  }
  ApplySections(*run);
  co_return true;
}

core::Task<> GameLoader::LogIn(std::shared_ptr<Run> run) {
  const TimedStep step(_services.Timing, "GameLoader", "Login");
  const auto player = _services.Player;
  const auto age = co_await _services.GetAgeInfo();
  run->ThrowIfOver();
  // Later logins of this session, after a lost connection, don't restore the account again.
  if (!player->HasServerAccount() && co_await _services.RecoverBackup())
    _session.ExecutedRecoverAccount = true;
  run->ThrowIfOver();
  run->IsNewAccount = !player->HasServerAccount();
  const TimedStep asking(_services.Timing, "MetagameLoginClient",
                         run->IsNewAccount ? "CreatePlayer" : "AuthenticatePlayer");
  try {
    const auto login = run->IsNewAccount ? _services.LoginClient->CreatePlayer(age)
                                         : _services.LoginClient->AuthenticatePlayer(
                                               player->AccessToken(), age, player->SharesToken());
    const auto answer = co_await login;
    // Saved even if the load was cancelled, as the old token is no longer valid.
    player->Save(answer.AccessToken.empty() ? player->AccessToken() : answer.AccessToken,
                 answer.PublicId.empty() ? player->PublicId() : answer.PublicId);
    run->ThrowIfOver();
    _playerClient.TrackLoading(/*loadingStarted=*/true, /*loadingInterrupted=*/false);
    *_clock = foundation::SafeClock(answer.Time);
    _session.ServerStack = answer.ServerStack;
    _session.Documents = answer.Documents;
    _services.ApplyRemoteConfiguration(answer.RemoteConfigs);
    _services.Analytics->LoginSucceeded(run->IsNewAccount);
  } catch (const MetagameClientResponseException& error) {
    run->ThrowIfOver();
    if (error.Code() == TarrowCodes::Unauthorized && !run->IsNewAccount)
      throw LoadFailed(LoadError::Unauthorized, error.Code());
    const char* task = run->IsNewAccount ? "create_player" : "authenticate_player";
    _services.Analytics->LoginFailed(run->IsNewAccount);
    _services.Analytics->LoginRequestDataFailed({{task, error.Code()}});
    throw LoadFailed(ReasonOf(error.Code()), error.Code(), error.Response.Payload());
  }
}

core::Task<> GameLoader::LoadConfigs(std::shared_ptr<Run> run) {
  metagame::MetagameConfigCollection documents = co_await _configClient->GetMetagameConfigsAsync();
  run->ThrowIfOver();
  if (_session.Configs) co_return AdoptNewer(std::move(documents));
  _session.Configs = std::make_shared<metagame::MetagameConfigCollection>(std::move(documents));
  const metagame::CacheSources sources{.Player = _services.Player,
                                       .Documents = *_session.Configs,
                                       .Configuration = _services.Configuration,
                                       .Clock = _session.Clock,
                                       .Queue = _services.SessionQueue,
                                       .Navigation = _services.Navigation};
  MetagameCacheCollection caches = metagame::CreateCaches(sources);
  caches.SessionCache = std::make_shared<foundation::SessionCache>();
  _session.Caches = std::make_shared<MetagameCacheCollection>(std::move(caches));
  ReportTokens(*_session.Caches, _services.Analytics);
  _session.Caches->PlayerShopCache->AddCacheObserverCallback<&GameLoader::OnShopCacheChanged>(this, true);
}

// Keeps the former documents, as screens may still point to their cards and prices.
void GameLoader::AdoptNewer(metagame::MetagameConfigCollection newer) {
  _session.Configs->AdoptNewer(newer);
  _formerConfigs.push_back(std::make_shared<metagame::MetagameConfigCollection>(std::move(newer)));
}

core::Task<> GameLoader::LoadPlayer(std::shared_ptr<Run> run) {
  const auto answer = co_await _playerClient.UpdatePlayer(*_services.Player, _services.Timing);
  run->Player = answer.player;
  run->Match = answer.match;
}

// Uses the loader's queue, as the session's may be paused until everything is loaded.
core::Task<> GameLoader::LoadTrophyRoad() {
  const auto road = _session.Caches->TrophyRoadCache;
  road->UpdateClient(std::make_shared<metagame::MetagameTrophyRoadClient>(_services.Queue));
  const core::Task<> loaded = road->UpdateData();
  co_await loaded.Ended();
  road->UpdateClient(std::make_shared<metagame::MetagameTrophyRoadClient>(_services.SessionQueue));
  loaded.Get();
}

core::Task<> GameLoader::LoadEventList(std::shared_ptr<Run> run) {
  const json::Value list = co_await _eventsClient->GetVisibleEvents(_services.Player->AccessToken());
  run->Events = std::make_shared<metagame::EventsList>(list, _session.Clock);
}

// Does nothing for new accounts, which have no events to see yet.
core::Task<> GameLoader::LoadEvents(std::shared_ptr<Run> run) {
  const std::string list = "load_event_list";
  const configuration::RemoteConfiguration& remote = _services.Configuration->RemoteConfiguration();
  const std::vector<MetagameEventType> types = remote.GetEnabledEventTypes();
  if (run->IsNewAccount || (types.empty() && !remote.BlitzConfiguration.Enabled)) co_return;
  const auto untilUpToDate = [&](MetagameEventType type) {
    return list + "_" + std::string(core::Name(type));
  };
  for (const MetagameEventType type : types) RudaraAnalytics::TrackTaskStart(untilUpToDate(type));
  co_await RunTask(list, LoadEventList(run), run);
  run->ThrowIfOver();
  if (!run->Events) co_return;
  std::vector<core::Task<>> tasks;
  for (const MetagameEventType type : types) {
    core::Task<> updating = core::Task<>::Completed();
    if (metagame::MetagameEventsClient::ShouldUpdateEventOfType(type, *run->Events))
      updating = RunTask(std::string(core::Name(type)),
                         Keep(_eventsClient->GetEventOfType(type, _services.Player->AccessToken()),
                              run->EventAnswers[type], run),
                         run);
    updating.Then([name = untilUpToDate(type)] { RudaraAnalytics::TrackTaskFinish(name); });
    tasks.push_back(std::move(updating));
  }
  co_await core::WhenAll(std::move(tasks));
}

core::Task<> GameLoader::InitializeLiveopsSDK(std::shared_ptr<Run> run) {
  const TimedStep step(_services.Timing, "GameLoader", "InitializeLiveopsSDK");
  const auto settings = _services.Configuration->RemoteConfiguration().LiveopsSDKConfiguration;
  const auto limit =
      std::make_shared<core::CancelSource>(std::initializer_list<core::CancelToken>{run->Token});
  core::Delay(settings.InitializationTimeout, run->Token).Then([limit = std::weak_ptr(limit)] {
    if (const auto running = limit.lock()) running->Cancel();
  });
  try {
    const auto cache = _session.Caches->WheelCache;
    if (!_liveops) {  // kept for the whole session, as an open wheel goes on using it
      liveops::LiveopsOptions options{
          .Client = _services.Client,
          .Analytics = _services.Events,
          .PlayerId = _services.Player->PublicId(),
          .AccessToken = [player = _services.Player] { return player->AccessToken(); },
          .GameId = settings.RudaraGameID,
          .Address = platform::ServiceUrl(platform::PlatformServiceHosts().LiveopsHost)};
      const auto wheels = settings.WheelConfiguration.Enabled
                              ? _services.CreateWheelModule(settings.WheelConfiguration.APIToken)
                              : nullptr;
      const auto sdk = core::Make<liveops::LiveopsSDKWrapper>(std::move(options), wheels);
      const bool isInitialized = co_await sdk->Initialize(limit->Token());
      if (!isInitialized) co_return;
      _liveops = sdk;
      cache->SetWheelModule(sdk->WheelModule());
    }
    co_await cache->UpdateWheelsAsync(limit->Token());
  } catch (const core::Cancelled&) {
    if (!run->Token.IsCancelled())
      platform::ObservabilityToolsWrapper::RecordException(
          TimeoutException("LiveOpsSDK Initialization Time Out"));
  } catch (const std::exception& error) {
    logging::Error(error, "The live operations can't be started");
  }
}

core::Task<> GameLoader::LoadSections(std::shared_ptr<Run> run) {
  _services.Wireframe->ReplaceLoadProgress(run->Progress);
  // The trophy road and the tower come first. The road may bring prizes, and the tower first repeats requests
  // that a lost connection has interrupted. All later answers must contain what these have changed. The art
  // comes first, too: its download may take minutes, and friends' challenges that arrive meanwhile reach the
  // player only through the later answers.
  const core::Task<> bundles =
      RunTask(kBundles, _services.LoadRemoteBundles(_session.Configs->TourConfig), run);
  core::Task<> tower = core::Task<>::Completed();
  if (_services.Providers->IsTowerEnabled())
    tower = RunTask("load_tower_of_fortune_provider_task", _services.Providers->Update(), run);
  co_await RunTask("load_trophy_road", LoadTrophyRoad(), run);
  co_await tower;
  co_await bundles;
  run->ThrowIfOver();
  std::vector<core::Task<>> tasks{RunTask("load_player", LoadPlayer(run), run), LoadEvents(run)};
  if (_services.Configuration->RemoteConfiguration().LiveopsSDKConfiguration.SDKEnabled)
    tasks.push_back(RunTask("load_liveops_sdk_task", InitializeLiveopsSDK(run), run));
  const json::Value wish = json::Object({{"accessToken", _services.Player->AccessToken()}});
  for (const Section& section : kSections) {
    if (!section.IsOn(_services.Configuration->RemoteConfiguration())) continue;
    core::Task<> loaded =
        Keep(_services.Queue->RequestOffQueueAsync(section.Route, wish), run->Answers[section.Name], run);
    tasks.push_back(RunTask(section.Name, section.IsNeeded() ? loaded : loaded.Ended(), run));
  }
  co_await core::WhenAll(std::move(tasks));
}

core::Task<> GameLoader::RunTask(std::string name, core::Task<> task, std::shared_ptr<Run> run) {
  const auto& logs = _services.Configuration->RemoteConfiguration().GameLoaderDebugConfiguration;
  RudaraAnalytics::TrackTaskStart(name);
  if (logs.EnableTaskStartedLogs) platform::ObservabilityToolsWrapper::Log(name + " task started");
  run->Progress->AddLoadProgress(std::make_shared<ui::ZeroLoadProgress>(name), 1);
  try {
    co_await task;
    run->Progress->ReplaceLoadProgress(std::make_shared<ui::CompletedLoadProgress>(name));
  } catch (const MetagameClientResponseException& error) {
    run->Errors.Add(name, ReasonOf(error.Code()), error.Code(), error.Response.Payload());
  } catch (const core::Cancelled&) {
    throw;
  } catch (const core::Error& error) {
    logging::Error(error, "Loading failed: {task}", {name});
    if (name == kBundles)
      run->Errors.Add(name, LoadError::Bundles, "remote_bundle_collection_error");
    else
      run->Errors.Add(name, LoadError::Server, std::string(TarrowCodes::Internal));
  }
  RudaraAnalytics::TrackTaskFinish(name);
  if (logs.EnableTaskDoneLogs) platform::ObservabilityToolsWrapper::Log(name + " task done");
}

void GameLoader::ApplySections(const Run& run) {
  const TimedStep step(_services.Timing, "GameLoader", "UpdateCacheData");
  const MetagameCacheCollection& caches = *_session.Caches;
  metagame::UpdatePlayerCache(caches, run.Player);
  for (const Section& section : kSections)
    if (const auto answer = run.Answers.find(section.Name);
        answer != run.Answers.end() && (section.IsNeeded() || !answer->second.IsNull()))
      section.Apply(caches, answer->second);
  if (run.Events) {
    caches.EventsCache->Update(run.Events);
    for (const auto& [type, answer] : run.EventAnswers) caches.EventsCache->UpdateEventOfType(type, answer);
  }
  // These caches don't notify by themselves, and screens may already be open.
  caches.EventsCache->NotifyObservers();
  caches.QuestsCache->NotifyObservers();
  caches.RollingOfferCache->NotifyObservers();
  caches.PlayerTitlesCache->NotifyObservers();
  caches.BattleRequestsCache->NotifyObservers();
  const json::Value& matchId = run.Match["matchId"];
  _session.RunningMatch = matchId.IsText() && !matchId.Text().empty() ? run.Match : json::Value();
}

// Loads newer cards if the shop sells any that this session's documents don't have.
void GameLoader::OnShopCacheChanged(const metagame::MetagamePlayerShopCache& shop) {
  if (_isRefreshingItemsConfig || !_services.Configuration->RemoteConfiguration().EnableItemsConfigRefresh)
    return;
  std::set<std::string> unknown = shop.UnknownRewardItems();
  std::erase_if(unknown, [&](const std::string& id) { return _itemsCheckedInItemsConfig.contains(id); });
  if (!unknown.empty()) RefreshItemsConfig(std::move(unknown)).Forget();
}

core::Task<> GameLoader::RefreshItemsConfig(std::set<std::string> unknownItems) {
  _isRefreshingItemsConfig = true;
  try {
    metagame::MetagameConfigCollection newer;
    newer.ItemsConfig = std::make_shared<metagame::ItemConfigCollection>();
    const bool hasNew = co_await _configClient->RefreshItemsConfigAsync(newer.ItemsConfig);
    _itemsCheckedInItemsConfig.merge(unknownItems);
    if (hasNew) {
      newer.LocalGameplayConfigHash = metagame::MetagameConfigLoader::GetGameplayConfigHash();
      AdoptNewer(std::move(newer));
      _session.Caches->PlayerShopCache->NotifyObservers();
    }
  } catch (const core::Error&) {  // already logged; the next change of the shop tries again
  }
  _isRefreshingItemsConfig = false;
}

}  // namespace session
