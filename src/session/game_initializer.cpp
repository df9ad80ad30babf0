#include "session/game_initializer.h"

#include "analytics/analytics_adapters.h"
#include "analytics/device_analytics_info.h"
#include "analytics/loading_state.h"
#include "analytics/metagame_client_analytics_decorator.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_variant_manager.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/delay.h"
#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "foundation/client/device_quality.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/json/json_processor.h"
#include "foundation/network/network_utils.h"
#include "foundation/network/reconnection_strategy.h"
#include "liveops/api/liveops_tools.h"
#include "liveops/api/rudara_ads.h"
#include "liveops/wheel_module.h"
#include "match/assembly/client/metagame_pause.h"
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_battle_requests_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client.h"
#include "net/metagame/metagame_client_queue.h"
#include "net/metagame/metagame_client_throttle.h"
#include "net/stream/byte_stream.h"
#include "platform/accounts/platform_age_assurance.h"
#include "platform/analytics/analytics_module.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"
#include "session/app_delegate.h"
#include "session/app_load_hook.h"
#include "session/configuration_manager.h"
#include "session/metagame_connections.h"
#include "session/panic_system_check.h"
#include "session/platform_facebook.h"
#include "session/player_collection.h"
#include "session/player_facts.h"
#include "session/recover_backup_account.h"
#include "session/remote_settings.h"
#include "session/root_services.h"
#include "session/start_up_popups.h"
#include "session/startup_loading_time.h"
#include "ui/framework/load_progress.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/account/email_login_popup.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/screens/common/notification_banners.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/wheel/wheel_controller.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/connection_ui_handler.h"
#include "ui/support/customer_support.h"

namespace session {

using analytics::RudaraAnalytics;
using Progress = configuration::LoadProgressConfiguration;
using platform::ObservabilityToolsWrapper;
using ui::CompletedLoadProgress;

namespace {

// The part of the wireframe that the connection's handler needs.
class Loading final : public net::ILoadingPresenter {
 public:
  explicit Loading(std::shared_ptr<ui::ISceneWireframe> wireframe) : _wireframe(std::move(wireframe)) {}
  void PresentLoadingView(const std::string& requesterId) override {
    _wireframe->PresentLoadingView(requesterId);
  }
  void DismissLoading(const std::string& requesterId, std::function<void()> completion) override {
    _wireframe->DismissLoading(requesterId, std::move(completion));
  }

 private:
  const std::shared_ptr<ui::ISceneWireframe> _wireframe;
};

// The clock of analytics: the back end's time once the player has logged in, because the device's may be wrong.
// Milliseconds are the device's, since the back end's time is rounded to seconds.
class ReportClock final : public foundation::IClock {
 public:
  explicit ReportClock(ui::Services services) : _services(std::move(services)) {}
  int64_t Now() const override {
    return _services && _services->Clock ? _services->Clock->Now() : _device.Now();
  }
  int64_t NowInMilliseconds() const override { return _device.NowInMilliseconds(); }
  std::string UTCDateTimeNow() const override { return _device.UTCDateTimeNow(); }

 private:
  const ui::Services _services;
  const foundation::SystemClock _device;
};

std::string MetagameHost() { return core::Environment::At("metagame").host; }

std::shared_ptr<net::IMetagameClient> CreateMetagameClient(
    const configuration::IRuntimeConfiguration& configuration, std::shared_ptr<RudaraAnalytics> analytics,
    std::shared_ptr<const configuration::IClientConfigProvider> clientConfig) {
  const core::Environment::Address metagame = core::Environment::At("metagame");
  const configuration::RemoteConfiguration& remote = configuration.RemoteConfiguration();
  const auto connection = std::make_shared<net::TarrowClient>(
      metagame.secure ? net::TlsContext::ForClient() : nullptr, remote.TarrowConnectionTimeout);
  std::shared_ptr<net::IMetagameClient> client = core::Make<net::MetagameClient>(
      metagame.host, metagame.port, connection, std::make_shared<foundation::SimpleJsonProcessor>(),
      remote.TarrowConnectionRetries);
  if (configuration.MetagameThrottling())
    client = core::Make<net::MetagameClientThrottle>(client, configuration.MetagameThrottlingMean(),
                                                     configuration.MetagameThrottlingVariance(),
                                                     platform::CoroutineWrapper("Throttle"));
  return core::Make<analytics::MetagameClientAnalyticsDecorator>(
      client, std::move(analytics),
      [clientConfig] { return clientConfig->Config().MetagameNetworkingAnalytics; });
}

net::MetagameConnectionSettings ConnectionSettings(const configuration::RemoteConfiguration& remote) {
  return {.MetagameForceDisconnectionThreshold = remote.MetagameForceDisconnectionThreshold,
          .MetagameHealthcheckThreshold = remote.MetagameHealthcheckThreshold,
          .EnableRestartOnForceDisconnect = remote.EnableRestartOnForceDisconnect,
          .EnableForceDisconnectOnBackground = remote.EnableForceDisconnectOnBackground,
          .PreventBackgroundDisconnect =
              configuration::VolatilePreferences::Current().PreventBackgroundDisconnect()};
}

metagame::MetagameLoginClient::InstallationFacts Installation(const platform::AnalyticsModule& module,
                                                              const PlatformSetup::Platform& platform) {
  return {.AdId = platform::AnalyticsModule::AdId(),
          .ActivationDate = module.ActivationDate(),
          .FirstInstallId = module.FirstInstallId(),
          .BundleId = platform ? platform->Identification->BundleId : "",
          .IsFirstSession = module.IsFirstSession(),
          .DeviceTier = foundation::DeviceSpecs::Get().tier};
}

core::Task<std::string> FindBundles(std::shared_ptr<assets::IAssetBundleLibrary> library,
                                    std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing) {
  const TimedStep step(timing, "MetagameLoginClient", "GetBundlesVersion");
  co_return co_await library->GetBundlesStorageUrlAsync();
}

analytics::AssetBundleDownload Describe(const assets::AssetBundleDownload& download) {
  return {.Name = download.Name,
          .Url = download.Url,
          .StatusCode = static_cast<int32_t>(download.StatusCode),
          .DownloadedBytes = download.DownloadedBytes,
          .Progress = download.Progress,
          .Milliseconds = download.Duration * 1000,
          .IsBackground = download.BundleLoadIntent == assets::BundleLoadIntent::Background,
          .IsEssential = download.IsEssential,
          .LoadIntent = download.BundleLoadIntent};
}

// Returns the owner's age range, as the device reports it.
core::Task<metagame::MetagameLoginClient::AgeRange> GetAgeInfo(
    std::shared_ptr<platform::IOrvanePlatform> platform) {
  metagame::MetagameLoginClient::AgeRange age{-1, -1};
  const auto assurance = platform ? platform->AgeAssurance : nullptr;
  if (!assurance) co_return age;
  const auto available = assurance->CheckAgeVerificationAvailability();
  if (!available.IsSuccessful() || !available.Value()) co_return age;
  const auto signals = co_await assurance->RequestAgeSignals();
  if (signals.IsSuccessful()) age = {signals.Value().AgeLower, signals.Value().AgeUpper};
  co_return age;
}

}  // namespace

GameInitializer::GameInitializer(std::shared_ptr<const RootServices> root,
                                 core::Ref<IAppDelegate> appDelegate,
                                 std::shared_ptr<AppDelegateState> appDelegateState)
    : _root(std::move(root)),
      _appDelegate(appDelegate),
      _appDelegateState(std::move(appDelegateState)),
      _player(std::make_shared<metagame::Player>(
          MetagameHost(),
          [config = _root->ClientConfigProvider] { return config->Config().RecoverBackupConfiguration; })),
      _services(core::Make<ui::ClientServices>()),
      _platform(*_root->Platforms) {}

GameInitializer::~GameInitializer() = default;

void GameInitializer::Initialize() {
  const TimedStep step(_root->StartupLoadingTime, kClassName, "Initialize");
  _root->LoadingState->UpdateGameState({true});
  ClientPlatform::IdentifyPlayer(_player->PublicId());
  ObservabilityToolsWrapper::AddSessionProperty("GraphicsDeviceType", "OpenGLCore");
  InitializeWireframe();
  const auto& wireframe = _services->Wireframe;
  wireframe->Start(std::make_shared<ui::LoadProgressMap>());
  const Progress weights(_root->LoadingScreenTest);
  for (const std::string_view part :
       {Progress::kLoadProgressRemoteLocalization, Progress::kLoadProgressConnect,
        Progress::kLoadProgressConfig, Progress::kLoadProgressMetagame,
        Progress::kLoadProgressEssentialDownload, Progress::kLoadProgressInitializeGame,
        Progress::kFinishLoadProgress})
    wireframe->AddLoadProgress(std::make_shared<ui::ZeroLoadProgress>(std::string(part)),
                               weights.GetLoadProgressWeight(part));
  wireframe->PresentLoadingView(kMainMenuOrRejoinMatchLoad);

  _analytics->LogDeviceSettings();
  _analytics->LogDeviceMemory("GameInit", "None");
  _analytics->LogDeviceBattery("Init");
  RudaraAnalytics::TrackTaskStart("total_time");
  RudaraAnalytics::TrackTaskStart("pre_load_total_time");
  InitializeConfigurationManager("pre-login");
  InitializeTarrowClient();
  WaitAndInitializeGame().Forget();
}

void GameInitializer::InitializeWireframe() {
  const TimedStep step(_root->StartupLoadingTime, kClassName, "InitializeWireframe");
  const ui::Services services(_services);
  const PlatformSetup::Platform& platform = _platform.Current();
  analytics::AnalyticsServices reports{
      .Module = _root->Platforms->Analytics(),
      .Configuration = _root->Configuration,
      .Clock = std::make_shared<ReportClock>(services),
      .Player =
          [player = _player, services, module = _root->Platforms->Analytics()] {
            analytics::PlayerFacts facts =
                ReadPlayerFacts(player->PublicId(), services ? services->Caches : nullptr);
            if (!module) return facts;
            facts.IsFirstSession = module->IsFirstSession();
            if (const auto installed = core::DateTime::Parse(module->ActivationDate()))
              facts.InstalledAt = installed->UnixSeconds();
            return facts;
          },
      .LoadingState = _root->LoadingState,
      .Device = platform ? std::make_shared<analytics::DeviceAnalyticsInfo>(platform->DeviceInfo) : nullptr};
  ProvideCollections(reports, services);
  _facebook = core::Make<foundation::FacebookAnalytics>(std::make_shared<PlatformFacebook>(
      [self = core::Ref<GameInitializer>(this)] { return self ? self->_platform.Current() : nullptr; }));
  _facebook->Init();
  reports.Facebook = _facebook;
  _analytics = std::make_shared<RudaraAnalytics>(std::move(reports));
  _root->StartupLoadingTime->InjectAnalytics(_analytics);
  const auto& library = _root->AssetBundleLibrary;
  _listening.push_back(library->AssetBundleDownloaded.Add(
      [analytics = _analytics](const assets::AssetBundleDownload& download) {
        analytics->AssetBundleDownloaded(Describe(download));
      }));
  _listening.push_back(library->AssetBundleDownloadError.Add(
      [analytics = _analytics](const assets::AssetBundleDownload& download, const std::exception& error) {
        analytics->AssetBundleDownloadError(Describe(download), error.what());
      }));

  const auto wireframe = core::Make<ui::SceneWireframe>(_root->BasicVcFactory,
                                                        std::make_shared<foundation::TaskBarrierFactory>());
  wireframe->SetAndroidInputHandler(std::make_shared<foundation::AndroidKeyInput>(_root->InputHandler));
  _services->Wireframe = wireframe;
  _services->Preferences = _root->Preferences;
  _services->Analytics = _analytics;
  _services->BasicFactory = _root->BasicVcFactory;
  _services->ConnectionUiHandler =
      core::Make<support::ConnectionUIHandler>(wireframe, _root->ClientConfigProvider);
  _services->MetagameAudio = _root->MetagameAudioPlayer;
  _services->AssetBundleLibrary = _root->AssetBundleLibrary;
  _services->Configuration = _root->Configuration;
  _services->ClientConfig = _root->ClientConfigProvider;
  _services->ExternalRequestHandler = _root->ExternalRequestHandler;
  const core::Ref<GameInitializer> self(this);
  _services->RestartGame = [self] {
    if (self) self->RestartGame();
  };
  _popups = core::Make<StartUpPopups>(StartUpPopups::Dependencies{
      .Services = _services,
      .Player = _player,
      .Analytics = _analytics,
      .GetPlatform = [self] { return self ? self->_platform.Current() : nullptr; },
      .Reconnect =
          [self] {
            if (self) self->Reconnect();
          },
      .RestartGame = _services->RestartGame});
}

void GameInitializer::RestartGame() const {
  if (!_resync.IsCancelled() && _appDelegate) _appDelegate->RestartGame();
}

void GameInitializer::Reconnect() const {
  using Strategy = foundation::ReconnectionStrategy;
  if (_resync.IsCancelled()) return;
  if (foundation::ReconnectionStrategySelector::GetSelectedStrategy() == Strategy::RestartGame)
    return RestartGame();
  _analytics->AttemptToConnectToMetagame();
  _services->MetagameClient->Reconnect();
}

void GameInitializer::InitializeTarrowClient() {
  const TimedStep step(_root->StartupLoadingTime, kClassName, "InitializeTarrowClient");
  const core::Ref<GameInitializer> self(this);
  const auto reports = std::make_shared<analytics::ServiceReports>(_analytics);
  _handler = std::make_shared<net::MetagameClientHandler>(
      std::make_shared<Loading>(_services->Wireframe), reports,
      [configuration = _root->Configuration] {
        return ConnectionSettings(configuration->RemoteConfiguration());
      },
      [self] {
        if (self) self->RestartGame();
      });
  _handler->Connected.Add<&GameInitializer::OnConnected>(this);
  _handler->Reconnected.Add<&GameInitializer::OnConnected>(this);
  _handler->Disconnected.Add<&GameInitializer::OnDisconnected>(this);
  _handler->FailedToConnect.Add<&GameInitializer::OnFailedToConnect>(this);
  _handler->Kicked.Add<&GameInitializer::OnKicked>(this);

  const auto client = CreateMetagameClient(*_root->Configuration, _analytics, _root->ClientConfigProvider);
  client->SetHandler(_handler);
  client->Subscribe("metagame.onLateMatchResult", [self](const json::Value&) {
    if (self) self->ReloadAfterLateResult().Forget();
  });
  _queue = core::Make<net::MetagameClientQueue>(client);
  _services->MetagameClient = client;
  _services->ClientQueue =
      net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(client, _queue);

  using Request = net::MetagameClientQueueRequest;
  const auto note = [](const char* key) {
    return
        [key](const Request& request) { ObservabilityToolsWrapper::AddSessionProperty(key, request.Route); };
  };
  _listening.push_back(_queue->OnRequestExecuted.Add(note("LastExecutedRoute")));
  _listening.push_back(_queue->OnRequestSuccess.Add(note("LastSucceededRoute")));
  _listening.push_back(_queue->OnRequestError.Add(
      [analytics = _analytics](const Request& request, const std::string& message, const std::string& code) {
        analytics->RouteError(request.Route, message, code);
        ObservabilityToolsWrapper::AddSessionProperty("LastFailedRoute", request.Route);
        ObservabilityToolsWrapper::AddSessionProperty("LastFailedError", message + "/" + code);
      }));
  _queue->SetAbortCallback([self](const Request& request, const net::MetagameClientErrorResponse& error) {
    if (!self) return;
    // If the game goes on without this request, it must not hold up the others.
    const auto goOn = [&] { self->_queue->CancelRequest(request.Identifier); };
    if (!self->_root->Configuration->RemoteConfiguration().EnableRestartOnErrors) return goOn();
    self->_analytics->RouteUnrecoverableError(request.Route, error.Msg, error.Code);
    ObservabilityToolsWrapper::AddSessionProperty("LastAbortRoute", request.Route);
    ObservabilityToolsWrapper::AddSessionProperty("LastAbortError", error.Msg + "/" + error.Code);
    if (self->_isLoading) self->_root->StartupLoadingTime->RegisterLoadingEnded();
    const auto silence = self->_services->MetagamePause;  // null until the player has been home
    if (!silence) return self->RestartGame();
    if (!silence->Restart()) goOn();
  });

  CreateLoader();
  _analytics->AttemptToConnectToMetagame();
  client->Connect();
}

void GameInitializer::CreateLoader() {
  const core::Ref<GameInitializer> self(this);
  const auto module = _root->Platforms->Analytics();
  GameLoader::Services services;
  services.Player = _player;
  services.Configuration = _root->Configuration;
  services.Analytics = _analytics;
  services.Events = module;
  services.Timing = _root->StartupLoadingTime;
  services.Wireframe = _services->Wireframe;
  services.Navigation = _root->ViewNavigationCache;
  services.Client = _services->MetagameClient;
  services.Queue = std::make_shared<net::InitilizationMetagameClient>(_services->MetagameClient);
  services.Providers = _services->Providers = std::make_shared<metagame::MetagameProvidersCollection>(
      services.Queue, _root->Configuration,
      [analytics = _analytics](std::string_view route, std::string_view code, std::string_view message) {
        analytics->LuckyCanMachineRetryLimitExceeded(route, code, message);
      },
      [self] {
        if (self) self->RestartGame();
      });
  services.SessionQueue = _queue;
  services.LoginClient = core::Make<metagame::MetagameLoginClient>(
      _services->MetagameClient,
      [library = _root->AssetBundleLibrary, timing = _root->StartupLoadingTime] {
        return FindBundles(library, timing);
      },
      [self, module] { return Installation(*module, self ? self->_platform.Current() : nullptr); },
      _root->StartupLoadingTime);
  services.GetAgeInfo = [self] { return GetAgeInfo(self ? self->_platform.Current() : nullptr); };
  services.RecoverBackup = [player = _player, services = ui::Services(_services), analytics = _analytics,
                            timing = _root->StartupLoadingTime, token = _resync.Token()] {
    return RecoverBackupAccount(player, services, analytics, timing, token);
  };
  services.FlushRequests = [self](core::CancelToken token) {
    return self ? self->FlushRequests(std::move(token)) : core::Task<>::Completed();
  };
  services.ApplyRemoteConfiguration = [root = _root](const json::Value& remote) {
    ApplyRemoteSettings(remote);
    root->BundleVariants->RefreshRemoteConfiguration(
        root->Configuration->RemoteConfiguration().CustomizationAssetsConfiguration);
  };
  services.LoadRemoteBundles = [root = _root, wireframe = _services->Wireframe,
                                services = ui::Services(_services)](auto tours) {
    // A loaded game keeps its bundles, so that players needn't wait for newer ones in the middle of a
    // session.
    if (services->Caches) return core::Task<>::Completed();
    wireframe->ReplaceLoadProgress(std::make_shared<ui::LoadProgressCallback>(
        std::string(Progress::kLoadProgressEssentialDownload),
        [library = root->AssetBundleLibrary] { return library->EssentialRemoteBundlesProgress(); }));
    return root->LoadRemoteBundles(std::move(tours));
  };
  services.CreateWheelModule = [services = ui::Services(_services)](const std::string& apiToken) {
    return std::make_shared<liveops::WheelModule>(core::Make<ui::WheelController>(services), apiToken);
  };
  _loader = core::Make<GameLoader>(std::move(services));
}

void GameInitializer::OnConnected(net::IMetagameClient&) {
  if (_resync.IsCancelled()) return;
  _connection.Cancel();
  _connection = core::CancelSource({_resync.Token()});
  LoadMetagame(_connection.Token()).Forget();
}

void GameInitializer::OnDisconnected(net::IMetagameClient&, const net::NetworkError*) {
  _connection.Cancel();  // the next connection loads everything again
  _services->Wireframe->PresentLoadingView(kMetagameLoading);
  if (_root->Configuration->RemoteConfiguration().EnableHoldRequestsWhileReconnecting)
    _queue->PauseRequests();
}

// Updates the player's data after something that the game hasn't heard of: the result of a match that the
// player left or was told was cancelled, or the prizes of a former event.
core::Task<> GameInitializer::ReloadAfterLateResult() {
  const core::CancelToken token = _resync.Token();
  while (_isLoading) co_await core::Delay(0, token);
  // The events don't wait for the reload, as the player may be about to start another run of one.
  _services->Caches->EventsCache->RefreshEvents().Forget();
  if (std::exchange(_awaitsReload, true)) co_return;
  while (_services->Matches->IsAway()) co_await core::Delay(0, token);
  _awaitsReload = false;
  const core::Task<bool> reloading = _loader->Reload();
  const bool hasReloaded = co_await reloading;
  if (!hasReloaded || token.IsCancelled()) co_return;  // the next login brings the result
  // The late result may be a defeat in the slam, whose court then offers another try for gems.
  if (_services->Caches->ClubCache->IsClubSlamVisible())
    _services->Clients->ClubSlam->RefreshCycle(/*markPreviousCycleAsSeen=*/false);
}

// Whether the player is doing anything that a restart would interrupt. Questions don't count: they close
// unanswered.
bool GameInitializer::IsPlayerBusy() const {
  const auto& matches = _services->Matches;
  const auto& banners = _services->NotificationBanners;
  const bool isElsewhere = configuration::VolatilePreferences::Current().IsPlayerBusy(),
             isGivenSomething = banners && banners->IsHeldBack();
  return !_services->MetagameClient->IsConnected() || !_session.RunningMatch.IsNull() ||
         _queue->GetQueueSize() + _queue->GetIndependentSize() > 0 || isElsewhere || isGivenSomething ||
         (matches && matches->IsAway()) ||
         !_services->Caches->BattleRequestsCache->GetWaitingBattles().empty();
}

// Restarts the game as soon as the player isn't busy. Call this if the back end no longer has the documents
// with which this session began, or if the player has switched to another account. Until then the session
// continues with the new documents or account.
core::Task<> GameInitializer::RestartWhenIdle() {
  if (std::exchange(_restartPending, true)) co_return;
  constexpr double moment = 1;  // seconds; rewards from an answer appear a little later
  const core::CancelToken token = _resync.Token();
  for (double busy = core::Time::UnscaledNow(); core::Time::UnscaledNow() - busy < moment;) {
    co_await core::RealDelay(0, token);
    if (IsPlayerBusy()) busy = core::Time::UnscaledNow();
  }
  RestartGame();
}

void GameInitializer::OnFailedToConnect(net::IMetagameClient&, const net::NetworkError*) {
  if (_isLoading) _root->StartupLoadingTime->RegisterLoadingEnded();
  _popups->PresentConnectionFailurePopup();
}
void GameInitializer::OnKicked(net::IMetagameClient& client) {
  _handler->Disconnected(client, nullptr);
  if (_isLoading) _root->StartupLoadingTime->RegisterLoadingEnded();
  _popups->PresentKickedPopup();
}

core::Task<> GameInitializer::LoadMetagame(core::CancelToken token) {
  const TimedStep step(_root->StartupLoadingTime, kClassName, "LoadMetagame");
  _services->Wireframe->ReplaceLoadProgress(
      std::make_shared<CompletedLoadProgress>(std::string(Progress::kLoadProgressConnect)));
  RudaraAnalytics::TrackTaskFinish("pre_load_total_time");
  try {
    const LoadedSession loaded = co_await _loader->Load(token);
    token.ThrowIfCancelled();
    OnLoaded(loaded);
  } catch (const LoadFailed& failure) {
    // If the connection was lost, the next one loads everything again.
    const bool isCutOff = failure.Code == "TRW-LIB-DISCONNECTED" || failure.Code == "TRW-LIB-NOT-CONNECTED";
    if (!token.IsCancelled() && !isCutOff) OnLoadFailed(failure);
  } catch (const core::Cancelled&) {
    ObservabilityToolsWrapper::Log("Load Metagame cancelled by repeated call!");
  } catch (const std::exception& error) {
    logging::Error(error, "The session can't be loaded");
    ObservabilityToolsWrapper::LogException(error);
    if (!token.IsCancelled())
      OnLoadFailed(LoadFailed(LoadError::Server, std::string(foundation::TarrowCodes::Internal)));
  }
}

core::Task<> GameInitializer::FlushRequests(core::CancelToken token) {
  const bool wasPaused = _queue->IsPaused();
  _queue->ResumeRequests();
  while (_queue->GetQueueSize() > 0) co_await core::RealDelay(0, token);
  if (wasPaused) _queue->PauseRequests();
}

void GameInitializer::OnLoaded(const LoadedSession& loaded) {
  const bool isFirst = !_services->Caches;
  _session = loaded;
  if (isFirst) {
    _documents = loaded.Documents;
    _firstPlayer = _player->PublicId();
  }
  const bool hasOthers = loaded.Documents != _documents || _player->PublicId() != _firstPlayer;
  if (hasOthers && !IsPlayerBusy()) return RestartGame();
  if (isFirst) {
    _root->ClientConfigProvider->DetachPlatform();
    _platform.OnLoggedIn(
        _player->PublicId(), _player->AccessToken(),
        [wireframe = _services->Wireframe](const std::string&) { return ui::AskForEmail(wireframe); });
    _services->OrvanePlatform = _platform.Current();
    if (_platform.Current()) _analytics->SetSingular(_platform.Current()->Singular);
    InitializeConfigurationManager("post-login");
    _services->Caches = loaded.Caches;
    _services->Configs = loaded.Configs;
    _services->Clock = loaded.Clock;
    CreateClients();
  }
  const auto wireframe = _services->Wireframe;
  wireframe->ReplaceLoadProgress(
      std::make_shared<CompletedLoadProgress>(std::string(Progress::kLoadProgressConfig)));
  wireframe->DismissLoading(kMetagameLoading);
  support::ConnectionUIHandler::ForgetWaits();
  _queue->ResumeRequests();  // also those that waited for the connection
  metagame::RefreshInBackground(*_services->Clients, *loaded.Caches, _queue,
                                _root->Configuration->RemoteConfiguration());
  ObservabilityToolsWrapper::Log(isFirst ? "Load Metagame complete!" : "Reload Metagame complete!");
  if (isFirst) {
    _loaded.Complete();
  } else {
    ClientPlatform::IdentifyPlayer(_player->PublicId());  // the player may have switched to another account
    if (configuration::VolatilePreferences::Current().WaitingForGDPRResponse) HandleGDPRFlowIfNeeded();
    _analytics->AllPlayerCards();
    _analytics->UserInventory();
    _analytics->StoreContents();
    // While the game is still starting, HandleDefaultFlow leads the player into the match.
    if (!_isLoading && !_session.RunningMatch.IsNull())
      _services->Matches->Rejoin(std::exchange(_session.RunningMatch, {})).Forget();
    if (hasOthers) RestartWhenIdle().Forget();
  }
}

void GameInitializer::CreateClients() {
  InitializeRewarder();
  const auto matches = std::make_shared<match::LocalGameplayMatchFactory>(
      *_services->Configs, [](const std::string& name) { return ui::Localizer::Localize(name).Text; });
  _services->Clients =
      metagame::CreateSessionClients(metagame::ClientSources{.Player = _player,
                                                             .Caches = *_services->Caches,
                                                             .Documents = *_services->Configs,
                                                             .MatchFactory = matches,
                                                             .Client = _services->MetagameClient,
                                                             .Queue = _services->ClientQueue,
                                                             .Platform = _platform.Current(),
                                                             .Configuration = _root->Configuration,
                                                             .ClientConfig = _root->ClientConfigProvider,
                                                             .Analytics = _analytics,
                                                             .Clock = _services->Clock,
                                                             .Rewards = _services->RewardClaimer});
}

void GameInitializer::OnLoadFailed(const LoadFailed& failure) {
  _root->StartupLoadingTime->RegisterLoadingEnded();
  const bool staysConnected = failure.Reason == LoadError::Unauthorized ||
                              failure.Reason == LoadError::Resync ||
                              failure.Reason == LoadError::UpgradeRequired;
  if (!staysConnected) _services->MetagameClient->Disconnect();
  _popups->Present(failure);
}

void GameInitializer::InitializeConfigurationManager(const char* stage) {
  const std::string prefix = "[Configuration][Init][" + std::string(stage) + "]";
  const auto platform = _platform.Current();
  if (!platform || !platform->Configuration) {
    const core::InvalidOperation error(
        prefix + (platform ? " platform.Configuration is null, is WithConfiguration() set on PlatformSetup?"
                           : " platform SDK is null, client configs will stay on defaults"));
    logging::Error(error.what());
    return ObservabilityToolsWrapper::RecordException(error, {{"stage", "initialization"}});
  }
  _root->PanicSystemCheck->Run(platform->Configuration);
  _root->ClientConfigProvider->Initialize(platform);
  _configChanged = _root->ClientConfigProvider->Changed.Add([config = _root->ClientConfigProvider] {
    platform::FirebaseWrapper::UpdateConfig(config->Config().FirebaseWrapper);
  });
  FetchClientConfig(stage).Forget();
}

core::Task<> GameInitializer::FetchClientConfig(const char* stage) {
  const auto manager = _root->ClientConfigProvider;
  try {
    const core::Task<bool> fromDisk = manager->TryLoadFromDiskCache();
    const core::Task<bool> fromRemote = manager->UpdateClientConfig({}, ConfigurationManager::Timeout);
    const bool hasRemote = co_await fromRemote, hasDisk = co_await fromDisk;
    if (!hasRemote && !hasDisk) platform::FirebaseWrapper::UpdateConfig(manager->Config().FirebaseWrapper);
    if (manager->LastAppliedSource() == platform::ConfigSource::Remote)
      _root->StartupLoadingTime->ReEvaluateAfterConfigLoaded();
  } catch (const core::Cancelled&) {
    throw;
  } catch (const core::Error& error) {
    logging::Error(error, "[Configuration][Fetch][{stage}] failed to fetch client configs", {stage});
    ObservabilityToolsWrapper::RecordException(error);
  }
}

core::Task<> GameInitializer::LoadLanguage() {
  const TimedStep step(_root->StartupLoadingTime, kClassName, "LoadLanguage");
  const core::Task<> language = ui::Localization::SetPreferredLanguageAsync();
  co_await language;
  co_await DownloadLocalization();
  _services->Wireframe->ReplaceLoadProgress(
      std::make_shared<CompletedLoadProgress>(std::string(Progress::kLoadProgressRemoteLocalization)));
}

// Downloads texts that were corrected since this build. Without an answer the existing ones are used.
core::Task<> GameInitializer::DownloadLocalization() {
  using Status = ui::RemoteAssetsClient::LocalizationStatus;
  constexpr int32_t mostTries = 3, secondsToAnswer = 3;
  const TimedStep step(_root->StartupLoadingTime, kClassName, "DownloadLocalization");
  const auto begin = std::chrono::steady_clock::now();
  int32_t timeouts = 0;
  Status status;
  for (;;) {
    const TimedStep attempt(_root->StartupLoadingTime, kClassName, "ExecuteDownloadLocalization");
    status = Status::Latest;
    std::function<void(const ui::RemoteAssetsClient::Outcome&)> onComplete =
        [&status](const ui::RemoteAssetsClient::Outcome& outcome) { status = outcome.status; };
    co_await ui::Localization::DownloadFromRemoteAssetsAsync(*_root->RemoteAssetsClient, onComplete,
                                                             secondsToAnswer);
    if (status != Status::NetworkError || ++timeouts == mostTries) break;
    co_await core::RealDelay(foundation::NetworkUtils::CalculateRetryBackoff(timeouts, 0.5, 2));
  }
  const int64_t spent =
      std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - begin).count();
  if (timeouts > 0) _analytics->DownloadLanguageTimeoutError(timeouts, spent);
  if (status == Status::NotFound || status == Status::ServerError)
    _analytics->DownloadLanguageUnexpectedError(spent);
}

core::Task<> GameInitializer::WaitAndInitializeGame() {
  const core::Task<> language = LoadLanguage();
  co_await language.Ended();
  language.Forget();  // if it failed, the existing texts are used
  co_await _loaded.GetTask();
  ObservabilityToolsWrapper::AddSessionProperty("Trophies",
                                                std::to_string(_services->Caches->PlayerCache->Trophies()));
  if (!SwitchWording()) InitializeGame();
}

// Operators decide whether English players read "strings" or "boosters". If the player's texts say the other
// word, switches to those that suit, and restarts the game. Returns whether it did.
bool GameInitializer::SwitchWording() const {
  std::string_view other = "en", wanted = ui::kBoosterWording;
  if (!_root->Configuration->RemoteConfiguration().StringsToBoosters.Enabled) std::swap(other, wanted);
  if (ui::Localization::GetSelectedLanguageId() != other) return false;
  ui::Localization::SetPreferredLanguageAsync(std::string(wanted)).Forget();
  _root->StartupLoadingTime->RegisterLoadingEnded();
  RestartGame();
  return true;
}

void GameInitializer::OnApplicationFocus(bool focus) { _services->Wireframe->OnApplicationFocus(focus); }

void GameInitializer::OnApplicationPause(bool pause) {
  _analytics->LogDeviceBattery(pause ? "Minimize" : "Resume");
  if (!pause) _facebook->Resume();
  _services->Wireframe->OnApplicationPause(pause);
  const auto client = _services->MetagameClient;
  if (client) client->Handler()->OnApplicationPause(*client, pause);
  if (!pause) configuration::VolatilePreferences::Current().WaitingForShareResponse = false;
  if (_regionClient) _regionClient->OnApplicationPause(pause);
  if (_services->Ads) _services->Ads->OnApplicationPause(pause);
  if (_services->LiveopsTools) _services->LiveopsTools->OnApplicationPause(pause);
}

void GameInitializer::OnApplicationQuit() {
  if (_isLoading) _analytics->ApplicationQuitDuringLoading();
  if (_root->Configuration->RemoteConfiguration().EnableDisposeOnQuit) _services->MetagameClient->Dispose();
}

// Screens and callbacks that restart the game may still use this object until the end of the frame.
void GameInitializer::Destroy() {
  if (_resync.IsCancelled()) return;
  _resync.Cancel();
  _connection.Cancel();
  try {
    if (_services->LiveopsTools) _services->LiveopsTools->Dispose();
    _popups->Close();
    _services->ConnectionUiHandler->DismissConnectionErrorPopup();
    _services->Wireframe->Destroy();
  } catch (const std::exception& error) {
    logging::Error(error, "Exception when destroying GameInitializer");
  }
  for (const auto& hook : _root->LoadHooks) hook->OnAppDispose();
  if (std::exchange(_isLoading, false)) _root->LoadingState->UpdateGameState({false});
  if (_services->Clients && _services->Clients->Chat) _services->Clients->Chat->Dispose();
  _queue->Dispose();
  _services->MetagameClient->Dispose();
  _configChanged.Disconnect();
  _root->ClientConfigProvider->DetachPlatform();
  _notifications = nullptr;
  _platform.End();
  if (_regionClient) _regionClient->Dispose();
  _root->MetagameAudioPlayer->StopMusic();
  _root->MetagameAudioPlayer->SetMusicState(ui::MusicState::None);
}

}  // namespace session
