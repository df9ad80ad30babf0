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
class MetagameSilence;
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

// What screens are made with. One for each session, which owns it and fills it step by step: screens take a
// service from it when they need it, and keep the record instead of the service. It only names its services,
// so that a screen includes those alone that it uses.
struct ClientServices : core::Object {
  // Screens
  std::shared_ptr<ISceneWireframe> Wireframe;
  std::shared_ptr<IBasicViewControllerFactory> BasicFactory;
  std::shared_ptr<support::ConnectionUIHandler> ConnectionUiHandler;
  std::shared_ptr<MetagameAudioCollection> MetagameAudio;
  std::shared_ptr<NotificationBannerHandler> NotificationBanners;  // of quests
  std::shared_ptr<BattlePassStateHandler> BattlePassStates;        // which points of a season were seen
  std::shared_ptr<assets::IAssetBundleLibrary> AssetBundleLibrary;

  // How things look
  std::shared_ptr<assets::ItemAssetsFactory> ItemAssets;
  std::shared_ptr<assets::BagAssetsRepository> BagAssets;
  std::shared_ptr<assets::FeatureAssets> FeatureAssets;
  std::shared_ptr<const ui::WidgetFactory> WidgetFactory;                // cards of rewards
  std::shared_ptr<const ui::ItemAttributeFactory> ItemAttributeFactory;  // the numbers on cards
  std::shared_ptr<assets::TourAssetsCollection> TourAssets;
  std::shared_ptr<assets::BackgroundDownloadQueue> BackgroundDownloads;  // start them whenever home is made

  // The back end, and what it said
  std::shared_ptr<const metagame::MetagameConfigCollection> Configs;
  std::shared_ptr<const metagame::MetagameCacheCollection> Caches;
  std::shared_ptr<const metagame::SessionClients> Clients;  // those that there is one of
  std::shared_ptr<const metagame::MetagameProvidersCollection> Providers;
  std::shared_ptr<metagame::RewardConfigRetriever> RewardConfigs;
  std::shared_ptr<const metagame::PlayerRewarder> PlayerRewarder;  // what is claimed, the caches have at once
  std::shared_ptr<const metagame::RewardClaimer> RewardClaimer;    // the same for packs
  std::shared_ptr<net::IMetagameClient> MetagameClient;
  std::shared_ptr<net::IMetagameAsyncClientQueue> ClientQueue;  // for feature clients

  // Matches
  std::shared_ptr<const match::MatchFactory> MatchFactory;
  std::shared_ptr<presentation::MatchArt> MatchArt;
  std::shared_ptr<match::MetagameSilence> MetagameSilence;  // what rests during them
  std::shared_ptr<IHubMatches> Matches;                     // the way into them and home
  std::shared_ptr<MainHubRequests> HubRequests;             // what follows them at home

  // The program and the world around it
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const configuration::IClientConfigProvider> ClientConfig;
  std::shared_ptr<configuration::IRudaraPreferences> Preferences;  // the player's own choices
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;
  std::shared_ptr<const foundation::IClock> Clock;
  std::shared_ptr<foundation::IStore> Store;  // the device's, for money
  std::shared_ptr<foundation::IGameMonitor> FpsMonitor, OpenViewMonitor;
  std::shared_ptr<platform::IOrvanePlatform> OrvanePlatform;  // null without one
  std::shared_ptr<metagame::ExternalRequestHandler> ExternalRequestHandler;
  std::shared_ptr<metagame::ISocialShare> SocialShare;
  std::function<void()> RestartGame;  // loads everything anew; null: nobody can

  // What operators send, and advertisements
  std::shared_ptr<liveops::IRudaraAds> Ads;
  std::shared_ptr<liveops::ILiveopsTools> LiveopsTools;
  std::shared_ptr<liveops::IMailbox> Mailbox;
  std::shared_ptr<liveops::IAutomatedNavigation> AutomatedNavigation;
  std::shared_ptr<liveops::IPromotionalVideoCache> PromotionalVideoCache;
};

// For screens, and for services that open some: nobody keeps the session alive by it.
using Services = core::Ref<const ClientServices>;

}  // namespace ui
