#pragma once

#include "engine/core/cancel.h"
#include "engine/core/ref.h"
#include "session/client_platform.h"
#include "session/game_loader.h"
#include "ui/framework/client_services.h"

namespace foundation {
class FacebookAnalytics;
}
namespace liveops {
class InGameAdsInitializer;
class RudaraNotificationScheduler;
class TapjoyController;
}  // namespace liveops
namespace metagame {
class IMetagamePlayerCacheReadonly;
class IMetagameRegionClient;
class StringTradeManager;
}  // namespace metagame
namespace net {
class MetagameClientHandler;
class MetagameClientQueue;
struct NetworkError;
}  // namespace net

namespace platform {
class OfferSeller;
}
namespace ui {
class BattlePassConversionPopupTrigger;
class MainHubHelper;
}  // namespace ui

namespace session {

class IAppDelegate;
class StartUpPopups;
struct AppDelegateState;
struct RootServices;

// One session of the player: connects, logs in, fills the record of services that screens take, and brings him
// to where he plays. A lost connection is made anew, and what is known of him refilled. Everything that belongs to
// the session ends with it.
class GameInitializer final : public core::Object {
 public:
  // Under which the loading screen shows until the player has landed.
  static constexpr const char* kMainMenuOrRejoinMatchLoad = "main_menu_or_rejoin_match";

  GameInitializer(std::shared_ptr<const RootServices> root, core::Ref<IAppDelegate> appDelegate,
                  std::shared_ptr<AppDelegateState> appDelegateState);
  ~GameInitializer() override;

  void Initialize();
  void Destroy();

  void OnApplicationFocus(bool focus);
  void OnApplicationPause(bool pause);
  void OnApplicationQuit();

  const std::shared_ptr<ui::ClientServices>& Services() const { return _services; }

 private:
  static constexpr const char* kClassName = "GameInitializer";

  void InitializeWireframe();
  // Unless another session has begun already.
  void RestartGame() const;
  void Reconnect() const;

  // The connection
  void InitializeTarrowClient();
  void CreateLoader();
  void OnConnected(net::IMetagameClient& client);
  void OnDisconnected(net::IMetagameClient& client, const net::NetworkError* error);
  void OnFailedToConnect(net::IMetagameClient& client, const net::NetworkError* error);
  void OnKicked(net::IMetagameClient& client);
  core::Task<> TakeLateResults();
  bool IsPlayerBusy() const;
  core::Task<> StartAnewWhenFree();
  core::Task<> LoadMetagame(core::CancelToken token);
  core::Task<> SendWaiting(core::CancelToken token);
  void OnLoaded(const LoadedSession& loaded);
  void CreateClients();
  void OnLoadFailed(const LoadFailed& failure);

  // What is fetched beside it
  void InitializeConfigurationManager(const char* stage);
  core::Task<> FetchClientConfig(const char* stage);
  core::Task<> LoadLanguage();
  core::Task<> DownloadLocalization();

  // The game, once all of that is there
  struct Step;
  static const Step kSteps[];
  core::Task<> WaitAndInitializeGame();
  bool SwitchToBoosterWording() const;
  void InitializeGame();
  void SetApplicationConfigs();
  void InitializePings();
  void InitializeQualitySettings();
  void InitializeMailBox();
  void InitializeRewarder();
  void InitializeAnalytics();
  void InitializeAutomatedNavigation();
  void InitializeInGameAds();
  void InitializeAdAttribution();
  void InitializePromotionalVideoCache();
  void InitializeAssetsFactories();
  void InitializeWidgetsFactory();
  void InitializeNotificationBanners();
  void InitializeClientFactory();
  void InitializeStore();
  void InitializeBattlePassConversionPopupTrigger();
  void InitializeLiveopsPopupOfferExecutor();
  void InitializeLiveopsTools();
  void InitializeMatchFactory();
  void InitializeNotifications();
  void InitializeDebugMenu();
  void InitializePromotionalEventHandler();
  void PrepareWhatComesNext();
  void InitializeTapjoyController();
  void FinishInitialization();
  void ApplySegmentationRules(const metagame::IMetagamePlayerCacheReadonly& changed);
  void LateInitialization();
  void SetSessionMetadata();
  void HandleGDPRFlowIfNeeded();
  void HandleGameInitializationFlow();
  core::Task<> HandleDefaultFlow();
  void EndLoading();

  const std::shared_ptr<const RootServices> _root;
  const core::Ref<IAppDelegate> _appDelegate;
  const std::shared_ptr<AppDelegateState> _appDelegateState;
  const std::shared_ptr<metagame::Player> _player;
  const std::shared_ptr<ui::ClientServices> _services;

  core::CancelSource _resync;      // of the session
  core::CancelSource _connection;  // of what the current connection loads
  const core::CompletionSource<> _loaded;
  bool _isLoading = true;

  ClientPlatform _platform;
  core::Connection _configChanged, _arenaLoaded;
  std::shared_ptr<foundation::FacebookAnalytics> _facebook;
  std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  std::shared_ptr<StartUpPopups> _popups;
  std::shared_ptr<net::MetagameClientHandler> _handler;
  std::shared_ptr<net::MetagameClientQueue> _queue;
  std::vector<core::Connection> _listening;
  std::shared_ptr<GameLoader> _loader;
  LoadedSession _session;
  std::string _documents, _firstPlayer;                 // with which this session began
  bool _startsAnew = false, _takesLateResults = false;  // as soon as he is free, or home
  std::shared_ptr<metagame::IMetagameRegionClient> _regionClient;
  std::shared_ptr<ui::BattlePassConversionPopupTrigger> _passTrigger;  // null: he had the pass when he came
  std::shared_ptr<ui::MainHubHelper> _mainHubHelper;
  std::shared_ptr<platform::OfferSeller> _popupOffers;
  std::shared_ptr<liveops::InGameAdsInitializer> _courtAds;
  std::shared_ptr<liveops::TapjoyController> _tapjoy;                    // null where operators want none
  std::shared_ptr<metagame::StringTradeManager> _stringTrade;            // null where operators want none
  std::shared_ptr<liveops::RudaraNotificationScheduler> _notifications;  // null on a device without any
  int64_t _startTime = 0;
};

}  // namespace session
