/*
 * Builds the services of one session in a fixed sequence once the session's data is loaded, then
 * leads the player into a running match, the lessons or the hub. InitializeGame walks the kSteps
 * table, whose steps fill the shared _services and members of GameInitializer that later steps
 * read. Settings come mainly from _root->Configuration and player data from _services->Caches. The
 * last step starts HandleDefaultFlow, at once or after the player has answered the consent popup.
 * That coroutine goes on after InitializeGame has returned, until _resync is cancelled or the hub
 * fails to show.
 */
#include "analytics/analytics_adapters.h"
#include "assets/bundles/asset_bundle_variant_manager.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/device/address_opener.h"
#include "foundation/client/lumetta/lumetta.h"
#include "foundation/client/monitor_factory.h"
#include "foundation/client/session_cache.h"
#include "foundation/device/store.h"
#include "foundation/modules/gdpr_helper.h"
#include "liveops/ads/rudara_ads_handler.h"
#include "liveops/automated_navigation.h"
#include "liveops/courtads/in_game_ads_initializer.h"
#include "liveops/popup_offer_executor.h"
#include "liveops/promotional_video_cache.h"
#include "liveops/rudara_liveops_tools.h"
#include "liveops/rudara_mailbox.h"
#include "liveops/rudara_notifications.h"
#include "liveops/tapjoy.h"
#include "match/assembly/client/match_factory.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/string_trade_manager.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_titles_cache.h"
#include "metagame/player/player.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/regions/resilient_region_client.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/premium.h"
#include "net/metagame/i_metagame_client.h"
#include "net/metagame/metagame_async_client.h"
#include "platform/analytics/analytics_module.h"
#include "platform/device/platform_device_info.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/identity/facebook.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"
#include "platform/service_url.h"
#include "presentation/assembly/match_art.h"
#include "presentation/effects/arena_video_player_controller.h"
#include "session/app_delegate.h"
#include "session/app_load_hook.h"
#include "session/background_downloads.h"
#include "session/configuration_manager.h"
#include "session/game_initializer.h"
#include "session/metagame_connections.h"
#include "session/quality_initializer.h"
#include "session/root_services.h"
#include "session/start_up_popups.h"
#include "session/startup_loading_time.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/cards/widget_factory.h"
#include "ui/framework/load_progress.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/quest_banner.h"
#include "ui/screens/common/social_share.h"
#include "ui/screens/common/start_up_popups.h"
#include "ui/screens/freekick/play_free_kick.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub_helper.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/popabarrel/play_pop_a_barrel.h"
#include "ui/screens/season/battle_pass_state.h"
#include "ui/screens/season/pass_popup_trigger.h"
#include "ui/sound/metagame_audio_collection.h"

namespace session {

using configuration::RemoteConfiguration;
using platform::ObservabilityToolsWrapper;

// Each step makes services that later ones and screens need, so their order matters.
struct GameInitializer::Step {
  // Labels the step's time measurement in InitializeGame. It isn't used to find the step, so it
  // has to be kept equal to the method's name by hand.
  const char* Name;
  void (GameInitializer::*Run)();
};
// Some of the dependencies that fix this order: InitializeWidgetsFactory takes the assets made by
// InitializeAssetsFactories, InitializeLiveopsTools takes _popupOffers from the step before it,
// and FinishInitialization registers ApplySegmentationRules, which uses the PromotionalVideoCache.
// HandleGDPRFlowIfNeeded has to stay last because it can start the flow that uses Matches and the
// other finished services.
constexpr GameInitializer::Step GameInitializer::kSteps[] = {
    {"SetApplicationConfigs", &GameInitializer::SetApplicationConfigs},
    {"InitializePings", &GameInitializer::InitializePings},
    {"InitializeQualitySettings", &GameInitializer::InitializeQualitySettings},
    {"InitializeMailBox", &GameInitializer::InitializeMailBox},
    {"InitializeAnalytics", &GameInitializer::InitializeAnalytics},
    {"InitializeAutomatedNavigation", &GameInitializer::InitializeAutomatedNavigation},
    {"InitializeInGameAds", &GameInitializer::InitializeInGameAds},
    {"InitializeAdAttribution", &GameInitializer::InitializeAdAttribution},
    {"InitializeAssetsFactories", &GameInitializer::InitializeAssetsFactories},
    {"InitializeClientFactory", &GameInitializer::InitializeClientFactory},
    {"InitializeStore", &GameInitializer::InitializeStore},
    {"InitializeBattlePassConversionPopupTrigger",
     &GameInitializer::InitializeBattlePassConversionPopupTrigger},
    {"InitializeWidgetsFactory", &GameInitializer::InitializeWidgetsFactory},
    {"InitializeNotificationBanners", &GameInitializer::InitializeNotificationBanners},
    {"InitializePromotionalVideoCache", &GameInitializer::InitializePromotionalVideoCache},
    {"InitializeLiveopsPopupOfferExecutor", &GameInitializer::InitializeLiveopsPopupOfferExecutor},
    {"InitializeLiveopsTools", &GameInitializer::InitializeLiveopsTools},
    {"InitializeMatchFactory", &GameInitializer::InitializeMatchFactory},
    {"InitializeNotifications", &GameInitializer::InitializeNotifications},
    {"InitializeDebugMenu", &GameInitializer::InitializeDebugMenu},
    {"InitializePromotionalEventHandler", &GameInitializer::InitializePromotionalEventHandler},
    {"PrepareWhatComesNext", &GameInitializer::PrepareWhatComesNext},
    {"InitializeTapjoyController", &GameInitializer::InitializeTapjoyController},
    {"FinishInitialization", &GameInitializer::FinishInitialization},
    {"LateInitialization", &GameInitializer::LateInitialization},
    {"SetSessionMetadata", &GameInitializer::SetSessionMetadata},
    {"HandleGDPRFlowIfNeeded", &GameInitializer::HandleGDPRFlowIfNeeded},
};

// The steps run one after another on the caller's stack. If one throws, the loop is left: the
// steps after it don't run, what earlier ones made stays in place, and the player sees the error
// popup. With a failure in InitializeStore, for example, Matches is never made and
// HandleDefaultFlow never starts.
void GameInitializer::InitializeGame() {
  const TimedStep whole(_root->StartupLoadingTime, kClassName, "InitializeGame");
  // Taken before the first step, because FinishInitialization reports it with GameInitialized as
  // the start of the initialization.
  _startTime = _services->Clock->Now();
  try {
    for (const Step& step : kSteps) {
      const TimedStep timed(_root->StartupLoadingTime, kClassName, step.Name);
      (this->*step.Run)();
    }
  } catch (const std::exception& error) {
    logging::Error(error, "EXCEPTION in InitializeGame");
    ObservabilityToolsWrapper::LogException(error);
    _popups->PresentInitializationErrorPopup();
  }
}

// Comes before the steps that send events, so that the switch for observability logs is already
// set when InitializeQualitySettings and InitializeAnalytics report something.
void GameInitializer::SetApplicationConfigs() {
  const RemoteConfiguration& remote = _root->Configuration->RemoteConfiguration();
  _analytics->AllowAnalyticsObservabilityLogs = remote.LogAnalyticsOnObservability;
  _facebook->DisableFbPurchaseLog = remote.DisableFbPurchaseLog;
}

void GameInitializer::InitializePings() {
  const auto& configuration = _root->Configuration;  // logins update this object in place
  const RemoteConfiguration& remote = configuration->RemoteConfiguration();
  // This pointer shares ownership of the whole configuration but points at its PingConfiguration
  // member. The region client thereby keeps the configuration alive and reads pings that a later
  // login has updated. A copy of the struct would stay at the values of this moment.
  const std::shared_ptr<const configuration::PingConfiguration> pings(configuration,
                                                                      &remote.PingConfiguration);
  const auto& client = _services->MetagameClient;
  const auto reports = std::make_shared<analytics::ServiceReports>(_analytics);
  // The asynchronous client has precedence: if both switches are on, the resilient one isn't made.
  // The metadata in SetSessionMetadata reports both switches as they are, so "True" for both there
  // means that the asynchronous client is running.
  if (remote.AsyncMetagameRegionClient)
    _regionClient = core::Make<metagame::AsynchronousMetagameRegionClient>(client, pings, reports);
  else if (pings->ResilientClientEnabled)
    _regionClient = core::Make<metagame::ResilientMetagameRegionClient>(client, pings, reports);
  else
    _regionClient = core::Make<metagame::MetagameRegionClient>(client, pings, reports);
  _regionClient->StartPinging(_services->Caches->RegionCache);
}

void GameInitializer::InitializeQualitySettings() {
  // The qualifier is needed: inside the class the plain name finds the member function without
  // parameters, which hides the free function of the same name.
  session::InitializeQualitySettings(_root->Configuration->RemoteConfiguration().QualitySettings,
                                     _root->ClientConfigProvider->Config().QelQualitySettings,
                                     _services->Caches->SessionCache.get(),
                                     [analytics = _analytics](int32_t initial, int32_t given) {
                                       // The callback holds the analytics object itself and not
                                       // the initializer, so it doesn't depend on how long the
                                       // initializer lives.
                                       analytics->ReclassifiedQualitySettings(initial, given);
                                     });
}

void GameInitializer::InitializeMailBox() {
  std::string address = foundation::Mailbox::ServiceAddress();
  // An address that Mailbox names itself wins; the platform's mailbox host is only used if there
  // is none.
  if (address.empty()) address = platform::ServiceUrl(platform::PlatformServiceHosts().MailboxHost);
  _services->Mailbox = core::Make<liveops::RudaraMailbox>(liveops::RudaraMailbox::Options{
      _root->Configuration, _services->Clock, ui::Localization::GetSelectedLanguageId(), std::move(address)});
  _services->Mailbox->Initialize();
}

void GameInitializer::InitializeRewarder() {
  // The same retriever serves the rewarder here and the WidgetFactory later, so this method has to
  // run before InitializeWidgetsFactory, which would otherwise pass on an empty pointer.
  _services->RewardConfigs = std::make_shared<metagame::RewardConfigRetriever>(_services->Configs);
  const metagame::RewarderServices rewarders{*_services->Caches, _services->Configs, _root->Configuration};
  _services->PlayerRewarder = std::make_shared<metagame::PlayerRewarder>(rewarders, _services->RewardConfigs);
  _services->RewardClaimer = std::make_shared<metagame::RewardClaimer>(_services->PlayerRewarder);
}

void GameInitializer::InitializeAnalytics() {
  const auto reports = std::make_shared<analytics::ServiceReports>(_analytics);
  _services->FpsMonitor = foundation::MonitorFactory::CreateHistogramMonitor(reports);
  _services->OpenViewMonitor = foundation::MonitorFactory::CreateOpenViewDurationMonitor(reports);
  if (_session.ExecutedRecoverAccount) _analytics->RecoverBackupSuccess();
  // The flag is kept in AppDelegateState, which is handed in from outside, and not in this
  // session. The first session finds false, sets it to true and sends AppOpened; a later session
  // with the same state finds true and sends nothing. StartSession below has no such guard and is
  // sent by each session that gets here.
  if (!std::exchange(_appDelegateState->AppOpenedSent, true)) _analytics->AppOpened();
  _analytics->AllPlayerCards();
  _analytics->UserInventory();
  _analytics->StoreContents();
  _analytics->StartSession();
}

void GameInitializer::InitializeAutomatedNavigation() {
  _services->AutomatedNavigation = std::make_shared<liveops::AutomatedNavigation>();
}

void GameInitializer::InitializeInGameAds() {
  const PlatformSetup::Platform& platform = _platform.Current();
  _courtAds = core::Make<liveops::InGameAdsInitializer>(_root->AssetBundleLibrary, _analytics);
  // Without a current platform the memory size is passed as nullopt and not as 0, so that an
  // unknown size can be told from a small one.
  _courtAds->InitializeInGameAds(
      *_root->Configuration,
      platform ? std::optional(platform->DeviceInfo->System.TotalMemorySize) : std::nullopt);
}

void GameInitializer::InitializeAdAttribution() {
  // One answer has two receivers: this session's Facebook analytics and the static login setting.
  // The listener is added to an object of _root and captures the shared analytics pointer instead
  // of this, so a late answer doesn't reach into a destroyed initializer.
  _root->Platforms->Analytics()->AddTrackingConsentListener([facebook = _facebook](bool isGranted) {
    facebook->SetTrackingConsent(isGranted);
    platform::Facebook::SetLoginTrackingConsent(isGranted);
  });
}

void GameInitializer::InitializeAssetsFactories() {
  const auto bundles = _services->AssetBundleLibrary;
  // Items and tours are taken over from the match art of _root, so the menus and matches use the
  // same objects. The bag and feature assets below are made anew for each session.
  _services->ItemAssets = _root->MatchArt->Items;
  _services->TourAssets = _root->MatchArt->Tours;
  _services->BagAssets = core::Make<assets::BagAssetsRepository>(bundles);
  // The setup is only started here and nobody waits for its end, so later steps can't count on the
  // bag assets being complete.
  _services->BagAssets->Setup().Forget();
  _services->FeatureAssets = core::Make<assets::FeatureAssets>(bundles);
  const metagame::MetagamePlayerShopCache& shop = *_services->Caches->PlayerShopCache;
  // Maps each pack's id to the amount of currency it gives, from the shop cache as it stands now.
  // A gem pack "a" that rewards 500 hard currency becomes gems["a"] = 500. An empty stock gives
  // empty maps, and packs that arrive later aren't added here.
  assets::FeatureAssets::Packs gems, coins;
  for (const auto& [id, pack] : shop.Stock().Gems) gems[id] = pack->Reward.HardCurrency;
  for (const auto& [id, pack] : shop.ShopCoins()) coins[id] = pack->Reward.SoftCurrency;
  _services->FeatureAssets->SetupCurrencies(gems, coins);
  _services->FeatureAssets->SetupBadges();
  _services->FeatureAssets->GetTitleAsset();  // loads it before somebody wins a title
}

void GameInitializer::PrepareWhatComesNext() {
  _services->BackgroundDownloads = core::Make<assets::BackgroundDownloadQueue>(
      _services->AssetBundleLibrary, _root->Configuration, GetBackgroundDownloadTags(_services));
  // The connection is kept in _listening with the session's other subscriptions; it must not be
  // dropped as an unused return value.
  _listening.push_back(DownloadFeaturedStrings(_services));
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  // The trade manager and its client get the same inventory and trade caches, so both work on one
  // state. The manager is bound to the token of _resync, which stands for the whole session, and
  // not to that of _connection, which changes with the connection.
  if (_root->Configuration->RemoteConfiguration().StringTradeConfiguration.Enabled)
    _stringTrade =
        std::make_shared<metagame::StringTradeManager>(caches.PlayerInventoryCache, caches.StringsTradeCache,
                                                       std::make_shared<metagame::MetagameStringTradeClient>(
                                                           _services->ClientQueue, caches.StringsTradeCache,
                                                           caches.PlayerInventoryCache, caches.PlayerCache),
                                                       _resync.Token(), _root->Configuration);
}

void GameInitializer::InitializeWidgetsFactory() {
  // Takes the pointers as they are at this moment. Assets that a later step put into _services
  // wouldn't reach this factory.
  _services->WidgetFactory =
      core::Make<ui::WidgetFactory>(_services->RewardConfigs, _services->Configs->ItemsConfig,
                                    _services->ItemAssets, _services->BagAssets, _services->FeatureAssets);
  _services->ItemAttributeFactory = std::make_shared<ui::ItemAttributeFactory>(
      _services->Configs->ItemsConfig, _services->Configs->AttributesConfig);
}

void GameInitializer::InitializeNotificationBanners() {
  _services->NotificationBanners = ui::CreateNotificationBannerHandler(_services);
  _services->BattlePassStates = core::Make<ui::BattlePassStateHandler>(_services);
}

void GameInitializer::InitializeClientFactory() {
  _services->SocialShare = std::make_shared<ui::SocialShare>(_services);
  _services->Ads = liveops::CreateRudaraAds(_services);
}

void GameInitializer::InitializeStore() {
  // Without a store in _root the rest is skipped, and _services->Store is left untouched, so users
  // of it have to expect a null pointer.
  if (!_root->Store) return;
  std::vector<foundation::StoreProduct> products;
  for (const auto& [sku, product] : _services->Configs->ShopConfig->Skus())
    products.push_back({sku, product.LocalizedPrice});
  _root->Store->SetProducts(std::move(products));
  _services->Store = _root->Store;
  // Copies the two shared pointers, because the function is used twice: at once for orders left
  // over from earlier, and possibly again much later, when a payment begun in the former session
  // ends.
  const auto deliver = [shop = _services->Caches->PlayerShopCache, store = _root->Store] {
    core::Guarded("undelivered orders", [&] { shop->AddPendingOrders(store->UndeliveredOrders("game")); });
  };
  deliver();
  // The player may still be paying in a dialog that the former session opened. Only the first end counts:
  // later purchases are this session's own, and it delivers them itself.
  auto& purchases = configuration::VolatilePreferences::Current();
  if (!purchases.WaitingForIapResponse()) return;
  _formerPurchase = purchases.IapStatusUpdated.Add([this, deliver](bool isBuying) {
    // True says that the payment is still going on, so the listener stays. With the values true,
    // false, false, the first is ignored, the second disconnects and delivers, and the third finds
    // no listener any more. Disconnecting comes before delivering so that a status change caused
    // by the delivery can't start it a second time.
    if (isBuying) return;
    _formerPurchase.Disconnect();
    deliver();
  });
}

void GameInitializer::InitializeBattlePassConversionPopupTrigger() {
  _services->HubRequests = std::make_shared<ui::MainHubRequests>();
  // Decided once, when the session starts. HubRequests is made first because the trigger receives
  // all of _services and should find it there.
  if (!_services->Caches->PremiumCache->IsActive())
    _passTrigger = core::Make<ui::BattlePassConversionPopupTrigger>(_services);
}

void GameInitializer::InitializePromotionalVideoCache() {
  _services->PromotionalVideoCache = std::make_shared<liveops::PromotionalVideoCache>(
      _root->Configuration->RemoteConfiguration().PromotionalVideoSegmentation,
      std::make_shared<metagame::MetagameLifetimeEvents>([player = _player] { return player->PublicId(); }));
}

void GameInitializer::InitializeLiveopsPopupOfferExecutor() {
  _popupOffers = std::make_shared<liveops::LiveopsPopupOfferExecutor>(_services);
}

void GameInitializer::InitializeLiveopsTools() {
  {
    // The inner block ends this measurement before the tools are made, so their cost only counts
    // towards the step as a whole.
    const TimedStep timed(_root->StartupLoadingTime, kClassName, "StartLumetta");
    foundation::Lumetta::Get().Configure(_root->Configuration->RemoteConfiguration().LumettaConfiguration);
  }
  _services->LiveopsTools = core::Make<liveops::RudaraLiveopsTools>(_services, _popupOffers);
  _services->LiveopsTools->Initialize();
}

void GameInitializer::InitializeMatchFactory() {
  // Gives the session a factory that works with the session's own documents. Without a factory in
  // _root, _services->MatchFactory isn't set. This and MatchArt have to be in place before
  // CreateMatches below, which gets the whole _services.
  if (_root->MatchFactory)
    _services->MatchFactory =
        std::make_shared<match::MatchFactory>(_root->MatchFactory->WithDocuments(_services->Configs));
  _services->MatchArt = _root->MatchArt;
  // The settings are read whenever arenas have loaded and not now, so changes made to the
  // configuration in the meantime count. The same holds for the reconnection switch further down.
  _arenaLoaded = _root->MatchArt->Arenas.Loaded.Add([configuration = _root->Configuration] {
    presentation::ArenaVideoPlayerController::Choose(configuration->RemoteConfiguration().ArenaVideoSettings);
  });
  _services->Matches = _root->CreateMatches(_services);
  _services->MetagamePause = std::make_shared<match::MetagamePause>(
      std::make_shared<MetagameConnections>(_services, _handler),
      [configuration = _root->Configuration] {
        return configuration->RemoteConfiguration().EnableSilentMetagameReconnection;
      },
      _services->RestartGame);
}

void GameInitializer::InitializeNotifications() {
  _notifications = liveops::CreateNotifications(_services.get());
}

void GameInitializer::InitializeDebugMenu() {
  if (_root->SetupDebugMenu) _root->SetupDebugMenu(_services);
}

void GameInitializer::InitializePromotionalEventHandler() {
  // The handler belongs to _root and not to the session, so each session has to point it at its
  // own analytics.
  _root->ExternalRequestHandler->PromotionalEventRequestHandler->SetAnalytics(
      std::make_shared<analytics::ServiceReports>(_analytics));
}

// Chooses the art and the promotional video that suit the player now.
void GameInitializer::ApplySegmentationRules(const metagame::IMetagamePlayerCacheReadonly&) {
  // The argument only says that something changed; the values are read from the session's
  // PlayerCache. Videos and bundles get the same pair, so they can't disagree: a player at tour 3
  // whose shop is locked gives (3, false) to both.
  const metagame::MetagamePlayerCache& player = *_services->Caches->PlayerCache;
  const int32_t tour = player.HighestUnlockedTour().TourNumber;
  _services->PromotionalVideoCache->ApplySegmentationRules(tour, player.IsShopUnlocked());
  _root->BundleVariants->ApplySegmentationRules(tour, player.IsShopUnlocked());
}

void GameInitializer::InitializeTapjoyController() {
  if (!_root->Configuration->RemoteConfiguration().OfferwallConfiguration.Enabled) return;
  _tapjoy = core::Make<liveops::TapjoyController>(_services);
  _tapjoy->Init(_root->Platforms->Analytics()->FirstInstallId());
}

void GameInitializer::FinishInitialization() {
  // From here on a change of the player's data can call ApplySegmentationRules, which uses
  // PromotionalVideoCache without a null check, so that cache has to exist by now.
  _services->Caches->PlayerCache->AddCacheObserverCallback<&GameInitializer::ApplySegmentationRules>(this);
  _services->Wireframe->ReplaceLoadProgress(std::make_shared<ui::CompletedLoadProgress>(
      std::string(configuration::LoadProgressConfiguration::kLoadProgressInitializeGame)));
  // Only ends the loading called "starting". The one called kMainMenuOrRejoinMatchLoad lasts until
  // EndLoading.
  _services->Wireframe->DismissLoading("starting");
  // The hooks run before HandleDefaultFlow takes RunningMatch out of _session, so they still see
  // whether the player came back to a match.
  for (const auto& hook : _root->LoadHooks) hook->OnLoaded(_session, _analytics);
  _analytics->GameInitialized(_startTime);
}

void GameInitializer::LateInitialization() { _root->MetagameAudioPlayer->LateInitialization(); }

void GameInitializer::SetSessionMetadata() {
  const RemoteConfiguration& remote = _root->Configuration->RemoteConfiguration();
  const auto text = [](bool value) { return std::string(value ? "True" : "False"); };
  foundation::ISessionCache& session = *_services->Caches->SessionCache;
  // Done before the metadata is sent, so that the session cache is up to date by then.
  session.EvaluateQualityChanges();
  core::OrderedMap<std::string, std::string>& metadata = session.SessionMetadata;
  const core::OrderedMap<std::string, std::string> facts{
      {"ProgressionModel", "2.0"},
      {"LogLevel", std::to_string(remote.ApplicationLogLevel)},
      {"WheelEnabled", text(_root->Configuration->IsWheelEnabled())},
      {"BundleDownloadQueueEnabled", text(remote.BundleDownloadQueueConfiguration.Enabled)},
      {"AsyncRegionClient", text(remote.AsyncMetagameRegionClient)},
      {"ResilientRegionClient", text(remote.PingConfiguration.ResilientClientEnabled)},
      {"QualityTestGroup", remote.QualitySettings.TestGroup},
      {"RestoredFromBackup", text(_player->IsRestoredFromBackup())},
      {"InterstitialAdsEnabled", text(remote.InterstitialAds.Enabled)}};
  // Merges the facts into the map of the session cache: an entry with the same key is overwritten,
  // others stay. The whole map is then sent to both receivers, so one foreign entry besides these
  // nine gives ten properties.
  for (const auto& [key, value] : facts) metadata[key] = value;
  _analytics->SetSessionMetadata(metadata);
  for (const auto& [key, value] : metadata) ObservabilityToolsWrapper::AddSessionProperty(key, value);
}

// Asks for consent if necessary. The game doesn't begin before the player has answered.
void GameInitializer::HandleGDPRFlowIfNeeded() {
  using foundation::GDPRHelper;
  if (!GDPRHelper::ShouldAskForConsent()) return HandleGameInitializationFlow();
  // Switches three things together: the waiting flag, the handler's disconnecting on pause, and
  // the startup measurement, which shouldn't count the time that the player takes to answer. Each
  // wait(true) needs its wait(false). The function captures root and client instead of this, so it
  // can be undone even after the session has ended.
  const auto wait = [root = _root, client = _services->MetagameClient](bool isWaiting) {
    configuration::VolatilePreferences::Current().WaitingForGDPRResponse = isWaiting;
    client->Handler()->SetSkipPauseDisconnect(isWaiting);
    if (isWaiting)
      root->StartupLoadingTime->StopMeasureTime();
    else
      root->StartupLoadingTime->ResumeMeasureTime();
  };
  wait(true);
  _popups->Show(ui::CreateGDPRPopupViewController(device::MakeAddressOpener(),
                                                  [self = core::Ref<GameInitializer>(this), wait] {
                                                    // Has to come before the check below. If the session
                                                    // ended while the popup was open, returning first
                                                    // would leave the waiting flag set and the startup
                                                    // measurement stopped.
                                                    wait(false);
                                                    // The answer of a session that is over neither
                                                    // grants consent nor starts a flow.
                                                    if (!self || self->_resync.IsCancelled()) return;
                                                    GDPRHelper::GrantConsent();
                                                    self->HandleGameInitializationFlow();
                                                  }));
}

void GameInitializer::HandleGameInitializationFlow() { HandleDefaultFlow().Forget(); }

// Leads the player into a match or minigame that is still running, then through the remaining lessons, then
// home, and back there after each match.
core::Task<> GameInitializer::HandleDefaultFlow() {
  const ui::Services services(_services);
  const auto endStart = [this] {  // called before a match, whose duration must not count as loading
    EndLoading();
    _root->StartupLoadingTime->RegisterLoadingEnded();
  };
  // Takes the match out of _session, so it can be rejoined only once. Each of the following checks
  // is made after the match before it has ended, so a player with several running games is led
  // through them one by one.
  if (const json::Value running = std::exchange(_session.RunningMatch, {}); !running.IsNull()) {
    endStart();
    const core::Task<> match = services->Matches->Rejoin(running);
    // Waiting for Ended and not for the task itself means that a failed match also lets the flow
    // go on, towards the hub. The hub's own task below is awaited in the same way and then asked
    // whether it failed.
    co_await match.Ended();
  }
  if (ui::IsPopABarrelMatchRunning()) {
    endStart();
    const core::Task<> match = ui::RejoinPopABarrel(services);
    co_await match.Ended();
  }
  if (ui::IsFreeKickMatchRunning()) {
    endStart();
    const core::Task<> match = ui::RejoinFreeKick(services);
    co_await match.Ended();
  }
  // Unlike endStart, this only pauses the measurement and doesn't register the end of loading,
  // because the hub still has to load after the lessons and its helper gets the same measurement.
  if (_root->CreateLessons && !services->Caches->TutorialCache->HasFinishedOnboarding()) {
    EndLoading();
    _root->StartupLoadingTime->StopMeasureTime();  // until the hub is made
    const core::Task<> lessons = services->Matches->Play(_root->CreateLessons(services));
    co_await lessons.Ended();
  }
  _mainHubHelper = core::Make<ui::MainHubHelper>(_services, _root->StartupLoadingTime, _root->CreateMainHub);
  while (!_resync.IsCancelled()) {
    const core::Task<> next = services->Matches->NextReturnHome();  // first, as the player may leave at once
    const core::Task<> shown = _mainHubHelper->PresentMainHubAsync(_resync.Token());
    // On the first turn after a plain start _isLoading is still true and the loading screen is up,
    // so nothing is presented. After a match it is false, and the screen returns only if the hub
    // isn't ready at once.
    if (!shown.IsEnded() && !_isLoading) services->Wireframe->PresentLoadingView(kMainMenuOrRejoinMatchLoad);
    co_await shown.Ended();
    // Checked before HasFailed, so that a hub whose loading was cancelled with the session doesn't
    // bring up the error popup.
    if (_resync.IsCancelled()) co_return;
    if (shown.HasFailed()) {
      shown.Forget();
      co_return _popups->PresentInitializationErrorPopup();
    }
    EndLoading();
    // Sleeps until the player comes home from the next match; the loop then presents the hub again
    // with the same helper.
    co_await next;
  }
}

void GameInitializer::EndLoading() {
  // Dismissed on each call, since the loop may have presented the screen again while _isLoading
  // was already false. The exchange below lets only the first call report the end of loading to
  // analytics, so calling this repeatedly is fine.
  _services->Wireframe->DismissLoading(kMainMenuOrRejoinMatchLoad);
  if (std::exchange(_isLoading, false)) _analytics->UpdateLoadingState(false);
}

}  // namespace session
