/*
 * Builds a complete set of client services that runs without a server. Null objects take the place
 * of the network client, ads, mailbox and other outside services, while the caches are real and
 * get filled with made-up possessions. The configuration collection and the asset bundles are
 * loaded at the first call and shared by later ones; the caches, queues and factories are created
 * anew each time. Services are made in the order in which they need one another, so moving a line
 * up can hand an unset pointer to a constructor.
 */
#include "ui/screens/sample_services.h"

#include "analytics/rudara_analytics.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/feature_assets.h"
#include "assets/factories/item_assets_factory.h"
#include "configuration/client_config.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "foundation/client/game_monitor.h"
#include "foundation/time/clock.h"
#include "liveops/api/automated_navigation.h"
#include "liveops/api/liveops_tools.h"
#include "liveops/api/mailbox.h"
#include "liveops/api/promotional_video_cache.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/player_tokens_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/reward_config_retriever.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/social_share.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_caches.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client_queue.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/cards/widget_factory.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/screens/common/quest_banner.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/connection_ui_handler.h"

namespace ui {

// All bundles of the content, as in a program without a back end.
static std::shared_ptr<assets::IAssetBundleLibrary> LoadBundles() {
  // The library gets a configuration object of its own, because it is created before the one that
  // the caches and rewarders share.
  const auto library = assets::AssetBundleLibraryFactory::Create(
      core::Make<assets::AsyncLoader>(),
      {.Content = core::Folders::Content(),
       .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>()});
  // Waits here until the essential bundles are loaded, so the callers can use the library at once
  // without a routine of their own.
  core::RunUntilEnded(library->LoadEssentials());
  return library;
}

// The shop's document, with offers that end in some days.
static json::Value SampleStore() {
  // Parsed anew at each call, so the end times count from the moment of the call and not from the
  // start of the program.
  json::Value store = json::ParseFile(core::Folders::Content() / "metagame" / "store.json");
  const auto now = core::DateTime::FromUnixSeconds(foundation::SystemClock().Now());
  // 62 hours are 2 days and 14 hours: called on Monday at 10:00, the offers end on Thursday at
  // 00:00. The text ends in Z, which stands for UTC.
  const std::string end = (now + std::chrono::hours(62)).Format("yyyy-MM-ddTHH:mm:ssZ");
  // Returns the offer with a value and an end. Each changed level is put back into the one above
  // it, metadata into pack and pack into offer, so the result doesn't depend on whether reading a
  // member gives a copy.
  const auto complete = [&](json::Value offer, double value) {
    // A pack without metadata gets an empty object, so that there is something to set the value
    // on.
    json::Value pack = offer["packInfo"],
                metadata = pack["metadata"].IsNull() ? json::Object() : pack["metadata"];
    metadata.Set("offerValue", value);
    pack.Set("metadata", metadata);
    offer.Set("packInfo", pack);
    offer.Set("validUntil", end);
    return offer;
  };
  store.Set("itemPacksValidUntil", end);
  // Keeps only the first special pack, and below only the first segmented one. Both lists must
  // have at least one entry in the file.
  store.Set("specialPacks", json::Array({complete(store["specialPacks"][0], 4.3)}));
  store.Set("segmentedPacks", json::Array({complete(store["segmentedPacks"][0], 1.5)}));
  // The file lists tour packs by tour, but the session has a single one, under a key of its own.
  store.Set("tourPack", complete(store["tourPacks"]["Tour1"], 2.7));
  return store;
}

// A few days after his first match.
static void GivePossessions(const metagame::MetagameCacheCollection& caches,
                            const metagame::MetagameConfigCollection& configs) {
  caches.PlayerCache->UpdateCurrencyRewards(100, 1000);
  caches.PlayerCache->UpdateTrophies(188);
  caches.PlayerShopCache->UpdateCache(SampleStore());
  const json::Value place = json::Object({{"occupied", false}, {"todaySpeedUpCount", 0}});
  // The four empty places must exist before the loop below puts a bag into each.
  caches.BagCache->UpdateCache(json::Object({{"matchChests", json::Array({place, place, place, place})},
                                             {"victoryChests", json::Array()},
                                             {"freeChests", json::Array()}}));
  // The index runs along with the list: gold goes to place 0, silver to 1, king to 2 and the
  // second silver to 3.
  for (int32_t index = 0; const char* type : {"gold", "silver", "king", "silver"})
    caches.BagCache->AddBagAtIndex(index++, type, "Tour2");
  for (int32_t index = 0; index < 4; ++index) caches.BagCache->MarkBagNotNew(index);
  // Place 1 holds the first silver bag, so the sample shows a bag being unlocked next to others
  // that aren't.
  caches.BagCache->StartUnlockingBag(1);
  caches.PlayerTokensCache->AddTokenReward({{"season_token", 35}});
  // Gives each configured item, in copies that cycle from 1 to 5: the first item gets 1, the fifth
  // 5 and the sixth 1 again. No item is left out, and the counts vary from card to card.
  for (int32_t copies = 0; const auto& [id, item] : configs.ItemsConfig->GetConfigs())
    caches.PlayerInventoryCache->EarnItem(id, 1 + copies++ % 5);
  for (const std::string_view wildcard : metagame::MetagameBoostersConfig::kWildcardInventoryIds)
    caches.PlayerBoosterInventoryCache->IncreaseBoosterAmount(std::string(wildcard), 3);
}

std::shared_ptr<ClientServices> SampleServices() {
  // As heavy as all others together, and never changed.
  static const auto configs = std::make_shared<const metagame::MetagameConfigCollection>(
      metagame::MetagameConfigCollection::Offline());
  // Initialised once, at the first call, which therefore takes much longer than the later ones.
  static const auto bundles = LoadBundles();

  using namespace metagame;
  const auto made = core::Make<ClientServices>();
  made->BasicFactory = std::make_shared<BasicViewControllerFactory>();
  made->Wireframe =
      core::Make<SceneWireframe>(made->BasicFactory, std::make_shared<foundation::TaskBarrierFactory>());
  made->ConnectionUiHandler = core::Make<support::ConnectionUIHandler>(made->Wireframe);
  made->MetagameAudio = std::make_shared<MetagameAudioCollection>();
  made->AssetBundleLibrary = bundles;

  made->ItemAssets = core::Make<assets::ItemAssetsFactory>(bundles);
  // Waits for the remote items, so that the widget factory and the screens find them loaded.
  core::RunUntilEnded(made->ItemAssets->LoadRemoteItems());
  made->BagAssets = core::Make<assets::BagAssetsRepository>(bundles);
  made->FeatureAssets = core::Make<assets::FeatureAssets>(bundles);
  made->RewardConfigs = std::make_shared<RewardConfigRetriever>(configs);
  // Takes the four objects made just above, which is why they come first.
  made->WidgetFactory =
      core::Make<WidgetFactory>(made->RewardConfigs, made->ItemAssets, made->BagAssets, made->FeatureAssets);
  made->ItemAttributeFactory =
      std::make_shared<ItemAttributeFactory>(configs->ItemsConfig, configs->AttributesConfig);

  made->Configs = configs;
  made->MetagameClient = std::make_shared<net::NullMetagameClient>();
  // Both queues send through the same null client. The plain queue is kept in a variable because
  // the caches below need it too, besides the asynchronous queue.
  const auto queue = core::Make<net::MetagameClientQueue>(made->MetagameClient);
  made->ClientQueue =
      net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(made->MetagameClient, queue);

  made->Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  made->ClientConfig = configuration::DefaultClientConfig();
  made->Clock = std::make_shared<foundation::SystemClock>();
  // The configuration and the clock are passed on from the record, so they must be set before
  // this.
  made->Caches = std::make_shared<metagame::MetagameCacheCollection>(
      metagame::CreateCaches({.Player = std::make_shared<metagame::Player>("sample", "", ""),
                              .Documents = *configs,
                              .Configuration = made->Configuration,
                              .Clock = made->Clock,
                              .Queue = queue,
                              .Navigation = std::make_shared<metagame::MetagameViewNavigationCache>()}));
  const RewarderServices rewarders{*made->Caches, configs, made->Configuration};
  made->PlayerRewarder = std::make_shared<PlayerRewarder>(rewarders, made->RewardConfigs);
  made->RewardClaimer = std::make_shared<RewardClaimer>(rewarders);
  made->Analytics = std::make_shared<analytics::RudaraAnalytics>();
  made->FpsMonitor = made->OpenViewMonitor = std::make_shared<foundation::NullGameMonitor>();
  // Needs the finished caches, and comes before the banner handler receives the record, so the
  // handler starts with the possessions in place.
  GivePossessions(*made->Caches, *configs);
  // Receives the whole record while it is still being filled: the members set further down are
  // unset at this point.
  made->NotificationBanners = CreateNotificationBannerHandler(made);
  made->ExternalRequestHandler = core::Make<ExternalRequestHandler>(
      std::make_shared<NullReplayRequestHandler>(), std::make_shared<NullFriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<NullPartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  made->SocialShare = std::make_shared<NullSocialShare>();

  made->Ads = std::make_shared<liveops::NullRudaraAds>();
  made->LiveopsTools = std::make_shared<liveops::NullLiveopsTools>();
  made->Mailbox = std::make_shared<liveops::NullMailbox>();
  made->AutomatedNavigation = std::make_shared<liveops::NullAutomatedNavigation>();
  made->PromotionalVideoCache = std::make_shared<liveops::NullPromotionalVideoCache>();
  return made;
}

}  // namespace ui
