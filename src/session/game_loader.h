#pragma once

#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_login_client.h"
#include "metagame/player/metagame_player_client.h"

namespace analytics {
class RudaraAnalytics;
}
namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class IClock;
class IStartupLoadingTimeAnalytics;
class SafeClock;
}  // namespace foundation
namespace liveops {
class IWheelModule;
class LiveopsSDKWrapper;
}  // namespace liveops
namespace metagame {
class MetagameConfigClient;
class MetagameEventsClient;
class MetagameProvidersCollection;
class MetagameTourConfigs;
class Player;
struct MetagameConfigCollection;
}  // namespace metagame
namespace platform {
class IAnalytics;
}
namespace ui {
class ISceneWireframe;
class LoadProgressMap;
}  // namespace ui

namespace session {

// Why a session can't begin. If several reasons apply, the player is told the first one in this order.
enum class LoadError : int32_t {
  Unauthorized,
  Bundles,
  UpgradeRequired,
  Maintenance,
  Banned,
  Resync,
  Server
};

struct LoadFailed final : core::Error {
  LoadFailed(LoadError reason, std::string code, json::Value payload = {})
      : Error("the session can't be loaded: " + code),
        Reason(reason),
        Code(std::move(code)),
        Payload(std::move(payload)) {}

  LoadError Reason;
  std::string Code;
  json::Value Payload;
};

// What is known once the player has logged in. Later loads of the same session refill the same caches.
struct LoadedSession {
  std::shared_ptr<metagame::MetagameCacheCollection> Caches;
  std::shared_ptr<metagame::MetagameConfigCollection> Configs;
  std::shared_ptr<const foundation::IClock> Clock;  // the server's
  std::string ServerStack, Documents;               // `Documents` is the documents' version
  json::Value RunningMatch;  // a match that the player can rejoin; null if there is none
  bool ExecutedRecoverAccount = false;
};

// Logs the player in and fills the caches. Reports its progress to the loading screen and to analytics.
class GameLoader final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<metagame::Player> Player;
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
    std::shared_ptr<analytics::RudaraAnalytics> Analytics;
    std::shared_ptr<platform::IAnalytics> Events;  // the platform's analytics, for the live operations
    std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> Timing;
    std::shared_ptr<ui::ISceneWireframe> Wireframe;
    std::shared_ptr<metagame::MetagameViewNavigationCache> Navigation;
    std::shared_ptr<net::IMetagameClient> Client;
    std::shared_ptr<net::IMetagameClientQueue> Queue;         // for the loader; never paused
    std::shared_ptr<net::IMetagameClientQueue> SessionQueue;  // for what the caches ask later
    std::shared_ptr<metagame::MetagameLoginClient> LoginClient;
    std::shared_ptr<const metagame::MetagameProvidersCollection> Providers;

    std::function<core::Task<metagame::MetagameLoginClient::AgeRange>()> GetAgeInfo;  // -1 and -1: unknown
    std::function<core::Task<bool>()> RecoverBackup;  // true if it restored an account
    // Sends requests that waited for the connection. The caches already contain their changes, so the data
    // that refills the caches must contain them, too.
    std::function<core::Task<>(core::CancelToken)> FlushRequests;
    std::function<void(const json::Value&)> ApplyRemoteConfiguration;
    std::function<core::Task<>(std::shared_ptr<const metagame::MetagameTourConfigs>)> LoadRemoteBundles;
    std::function<std::shared_ptr<liveops::IWheelModule>(const std::string& apiToken)> CreateWheelModule;
  };

  explicit GameLoader(Services services);

  // Fails with LoadFailed. The caller cancels `token` if another connection replaces the current one.
  core::Task<LoadedSession> Load(core::CancelToken token);

  // Loads again what matches change, without a loading screen. Players hear nothing of a failure, which changes
  // no cache and returns false.
  core::Task<bool> Reload();

 private:
  struct Errors;
  struct Run;

  core::Task<> LogIn(std::shared_ptr<Run> run);
  core::Task<> LoadConfigs(std::shared_ptr<Run> run);
  core::Task<> LoadSections(std::shared_ptr<Run> run);
  core::Task<> LoadPlayer(std::shared_ptr<Run> run);
  core::Task<> LoadTrophyRoad();
  core::Task<> LoadEventList(std::shared_ptr<Run> run);
  core::Task<> LoadEvents(std::shared_ptr<Run> run);
  core::Task<> InitializeLiveopsSDK(std::shared_ptr<Run> run);                          // never fails
  core::Task<> RunTask(std::string name, core::Task<> task, std::shared_ptr<Run> run);  // collects errors
  void AdoptNewer(metagame::MetagameConfigCollection newer);
  void ApplySections(const Run& run);
  void OnShopCacheChanged(const metagame::MetagamePlayerShopCache& shop);
  core::Task<> RefreshItemsConfig(std::set<std::string> unknownItems);

  const Services _services;
  const std::shared_ptr<metagame::MetagameConfigClient> _configClient;
  metagame::MetagamePlayerClient _playerClient;
  const std::shared_ptr<const metagame::MetagameEventsClient> _eventsClient;
  const std::shared_ptr<foundation::SafeClock> _clock;  // each login updates it with the server's time
  LoadedSession _session;
  std::shared_ptr<liveops::LiveopsSDKWrapper> _liveops;
  std::vector<std::shared_ptr<const metagame::MetagameConfigCollection>> _formerConfigs;
  std::set<std::string> _itemsCheckedInItemsConfig;
  bool _isRefreshingItemsConfig = false;
};

}  // namespace session
