#pragma once

#include "engine/core/ref.h"

namespace analytics {
class RudaraAnalytics;
}
namespace assets {
class BackgroundDownloadQueue;
class BagAssetsRepository;
class FeatureAssets;
class IAssetBundleLibrary;
class ItemAssetsFactory;
class TourAssetsCollection;
}  // namespace assets
namespace configuration {
class IClientConfigProvider;
class IRudaraPreferences;
class IRuntimeConfiguration;
}  // namespace configuration
namespace foundation {
class IClock;
class IGameMonitor;
class IStore;
}  // namespace foundation
namespace liveops {
class IAutomatedNavigation;
class ILiveopsTools;
class IMailbox;
class IPromotionalVideoCache;
class IRudaraAds;
}  // namespace liveops
namespace match {
class MatchFactory;
class MetagamePause;
}  // namespace match
namespace metagame {
class ExternalRequestHandler;
class ISocialShare;
class MetagameProvidersCollection;
class PlayerRewarder;
class RewardClaimer;
class RewardConfigRetriever;
struct MetagameCacheCollection;
struct MetagameConfigCollection;
struct SessionClients;
}  // namespace metagame
namespace net {
class IMetagameAsyncClientQueue;
class IMetagameClient;
}  // namespace net
namespace platform {
class IOrvanePlatform;
}
namespace presentation {
class MatchArt;
}
namespace support {
class ConnectionUIHandler;
}

namespace ui {

class BattlePassStateHandler;
class IBasicViewControllerFactory;
class IHubMatches;
class ISceneWireframe;
class ItemAttributeFactory;
class MetagameAudioCollection;
class NotificationBannerHandler;
class WidgetFactory;
struct MainHubRequests;

// The services that screens are made with. Each session owns one such record and fills it step by step.
// Screens keep the record, not single services, and take a service from it when they need it. Services are
// only declared here, so that a screen includes just those that it uses.
struct ClientServices : core::Object {
  // Screens
  std::shared_ptr<ISceneWireframe> Wireframe;
  std::shared_ptr<IBasicViewControllerFactory> BasicFactory;
  std::shared_ptr<support::ConnectionUIHandler> ConnectionUiHandler;
  std::shared_ptr<MetagameAudioCollection> MetagameAudio;
  std::shared_ptr<NotificationBannerHandler> NotificationBanners;  // announce the progress of quests
  std::shared_ptr<BattlePassStateHandler> BattlePassStates;        // remembers which pass points were seen
  std::shared_ptr<assets::IAssetBundleLibrary> AssetBundleLibrary;

  // How things look
  std::shared_ptr<assets::ItemAssetsFactory> ItemAssets;
  std::shared_ptr<assets::BagAssetsRepository> BagAssets;
  std::shared_ptr<assets::FeatureAssets> FeatureAssets;
  std::shared_ptr<const ui::WidgetFactory> WidgetFactory;                // makes cards for rewards
  std::shared_ptr<const ui::ItemAttributeFactory> ItemAttributeFactory;  // computes the numbers on cards
  std::shared_ptr<assets::TourAssetsCollection> TourAssets;
  std::shared_ptr<assets::BackgroundDownloadQueue> BackgroundDownloads;  // started each time home is created

  // The back end and its data
  std::shared_ptr<const metagame::MetagameConfigCollection> Configs;
  std::shared_ptr<const metagame::MetagameCacheCollection> Caches;
  std::shared_ptr<const metagame::SessionClients> Clients;  // the session's back-end clients, one of each
  std::shared_ptr<const metagame::MetagameProvidersCollection> Providers;
  std::shared_ptr<metagame::RewardConfigRetriever> RewardConfigs;
  std::shared_ptr<const metagame::PlayerRewarder> PlayerRewarder;  // adds claimed rewards to the caches
  std::shared_ptr<const metagame::RewardClaimer> RewardClaimer;    // what clients may use of PlayerRewarder
  std::shared_ptr<net::IMetagameClient> MetagameClient;
  std::shared_ptr<net::IMetagameAsyncClientQueue> ClientQueue;  // used by single features, such as the wheel

  // Matches
  std::shared_ptr<const match::MatchFactory> MatchFactory;
  std::shared_ptr<presentation::MatchArt> MatchArt;
  std::shared_ptr<match::MetagamePause> MetagamePause;  // keeps the metagame from disturbing matches
  std::shared_ptr<IHubMatches> Matches;                 // the way into matches and back home
  std::shared_ptr<MainHubRequests> HubRequests;         // what the home screen does after a match

  // The program and the world around it
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const configuration::IClientConfigProvider> ClientConfig;
  std::shared_ptr<configuration::IRudaraPreferences> Preferences;  // the player's own choices
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;
  std::shared_ptr<const foundation::IClock> Clock;
  std::shared_ptr<foundation::IStore> Store;  // the device's store, for purchases with money
  std::shared_ptr<foundation::IGameMonitor> FpsMonitor, OpenViewMonitor;
  std::shared_ptr<platform::IOrvanePlatform> OrvanePlatform;  // null if the game runs without this platform
  std::shared_ptr<metagame::ExternalRequestHandler> ExternalRequestHandler;
  std::shared_ptr<metagame::ISocialShare> SocialShare;
  std::function<void()> RestartGame;  // loads everything anew; may be null

  // What operators send, and advertisements
  std::shared_ptr<liveops::IRudaraAds> Ads;
  std::shared_ptr<liveops::ILiveopsTools> LiveopsTools;
  std::shared_ptr<liveops::IMailbox> Mailbox;
  std::shared_ptr<liveops::IAutomatedNavigation> AutomatedNavigation;
  std::shared_ptr<liveops::IPromotionalVideoCache> PromotionalVideoCache;
};

// The reference that screens, and services that open screens, keep. It doesn't keep the session alive.
using Services = core::Ref<const ClientServices>;

}  // namespace ui
