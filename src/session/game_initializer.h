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

// One session of the player: connects, logs in, fills the services that screens use, and leads the player to
// the first screen. After a lost connection it reconnects and fills the caches again. Everything that belongs
// to the session ends with it.
class GameInitializer final : public core::Object {
 public:
  // The name under which the loading screen is shown until the player has arrived at the first screen.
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
  // No-op if another session has already begun.
  void RestartGame() const;
  void Reconnect() const;

  // The connection
  void InitializeTarrowClient();
  void CreateLoader();
  void OnConnected(net::IMetagameClient& client);
  void OnDisconnected(net::IMetagameClient& client, const net::NetworkError* error);
  void OnFailedToConnect(net::IMetagameClient& client, const net::NetworkError* error);
  void OnKicked(net::IMetagameClient& client);
  core::Task<> ReloadAfterLateResult();
  bool IsPlayerBusy() const;
  core::Task<> RestartWhenIdle();
  core::Task<> LoadMetagame(core::CancelToken token);
  core::Task<> FlushRequests(core::CancelToken token);
  void OnLoaded(const LoadedSession& loaded);
  void CreateClients();
  void OnLoadFailed(const LoadFailed& failure);

  // Fetched in parallel
  void InitializeConfigurationManager(const char* stage);
  core::Task<> FetchClientConfig(const char* stage);
  core::Task<> LoadLanguage();
  core::Task<> DownloadLocalization();

  // The game, once everything is loaded
  struct Step;
  static const Step kSteps[];
  core::Task<> WaitAndInitializeGame();
  bool SwitchWording() const;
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

  core::CancelSource _resync;      // cancels the whole session
  core::CancelSource _connection;  // cancels what the current connection loads
  const core::CompletionSource<> _loaded;
  bool _isLoading = true;

  ClientPlatform _platform;
  core::Connection _configChanged, _arenaLoaded, _formerPurchase;
  std::shared_ptr<foundation::FacebookAnalytics> _facebook;
  std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  std::shared_ptr<StartUpPopups> _popups;
  std::shared_ptr<net::MetagameClientHandler> _handler;
  std::shared_ptr<net::MetagameClientQueue> _queue;
  std::vector<core::Connection> _listening;
  std::shared_ptr<GameLoader> _loader;
  LoadedSession _session;
  std::string _documents, _firstPlayer;  // documents' version and player when the session began
  // True if a restart or a reload is due once the player isn't busy.
  bool _restartPending = false, _awaitsReload = false;
  std::shared_ptr<metagame::IMetagameRegionClient> _regionClient;
  std::shared_ptr<ui::BattlePassConversionPopupTrigger> _passTrigger;  // null if the player had the pass
  std::shared_ptr<ui::MainHubHelper> _mainHubHelper;
  std::shared_ptr<platform::OfferSeller> _popupOffers;
  std::shared_ptr<liveops::InGameAdsInitializer> _courtAds;
  std::shared_ptr<liveops::TapjoyController> _tapjoy;                    // null where operators want none
  std::shared_ptr<metagame::StringTradeManager> _stringTrade;            // null where operators want none
  std::shared_ptr<liveops::RudaraNotificationScheduler> _notifications;  // null on a device without any
  int64_t _startTime = 0;
};

}  // namespace session
