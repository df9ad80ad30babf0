#include "session/background_downloads.h"

#include "analytics/reported_events.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/async_loader.h"
#include "assets/factories/bag_assets_repository.h"
#include "engine/core/folders.h"
#include "engine/core/until.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/featured_strings.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"
#include "metagame/session_caches.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "presentation/assembly/match_art.h"

namespace session {

struct BackgroundDownloadsTest : analytics::ReportedEvents {
  BackgroundDownloadsTest() {
    const auto documents = std::make_shared<const metagame::MetagameConfigCollection>(
        metagame::MetagameConfigCollection::Offline());
    services->Configs = documents;
    services->Caches = std::make_shared<const metagame::MetagameCacheCollection>(
        metagame::CreateCaches({.Player = std::make_shared<metagame::Player>("test", "", ""),
                                .Documents = *documents,
                                .Configuration = configuration,
                                .Clock = clock}));
    const auto library = assets::AssetBundleLibraryFactory::Create(
        core::Make<assets::AsyncLoader>(),
        {.Content = core::Folders::Content(), .Configuration = configuration});
    core::RunUntilEnded(library->LoadEssentials());
    presentation::MatchArt art(library, documents->TourConfig);
    core::RunUntilEnded(art.LoadRemote(documents->TourConfig, {}));
    services->AssetBundleLibrary = library;
    services->ItemAssets = art.Items;
    services->TourAssets = art.Tours;
    services->BagAssets = core::Make<assets::BagAssetsRepository>(library);
    tags = GetBackgroundDownloadTags(services);
  }
  bool Has(const char* tag, const std::string& bundle) const {
    const auto names = tags.at(tag)();
    return std::ranges::find(names, bundle) != names.end();
  }

  const std::shared_ptr<ui::ClientServices> services = core::Make<ui::ClientServices>();
  assets::BackgroundDownloadQueue::Tags tags;
};

TEST_F(BackgroundDownloadsTest, TheNextArenaAndWhatIsOnSaleAreFetched) {
  EXPECT_TRUE(Has("#NextTourArena", "arenaoldharbourassetbundle"));
  services->Caches->PlayerCache->SetHighestTourUnlocked(
      services->Configs->TourConfig->GetTours(false).back().TourId);
  EXPECT_EQ(tags.at("#NextTourArena")().size(), 0u);

  EXPECT_FALSE(Has("#ShopContentTag", "skinmayasunsetassetbundle.unity3d"));
  services->Caches->PlayerShopCache->UpdateCache(json::Parse(R"({"skinPacks": [{"packInfo": {
      "packId": "sunset", "buyInfo": {"hardCurrency": 900}, "reward": {"skins": ["7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a01"]}}}],
      "shopSkinsPacks": ["sunset"]})"));
  EXPECT_TRUE(Has("#ShopContentTag", "skinmayasunsetassetbundle.unity3d"));
  EXPECT_TRUE(Has("#ShopContentTag", "gemupsellassetbundle.unity3d"));
}

TEST_F(BackgroundDownloadsTest, TheLookOfAFeaturedStringIsThereBeforeItsPopup) {
  constexpr const char* look = "skinmayasunsetassetbundle";
  assets::IAssetBundleLibrary& library = *services->AssetBundleLibrary;
  const core::Connection listening = DownloadFeaturedStrings(services);
  library.GetLoadedAssetBundleWrapper(look)->Unload();
  ASSERT_TRUE(library.WillNeedLoad(look).NeedsLoad);
  services->Caches->FeaturedStringsCache->UpdateCache(json::Parse(R"({"featuredStrings": {"instances": [
      {"priority": 1, "id": "a", "start": "2026-01-01T00:00:00Z", "end": "2026-01-02T00:00:00Z",
       "stringId": "unknown", "customizationBundleName": "of another version"},
      {"priority": 1, "id": "b", "start": "2026-01-01T00:00:00Z", "end": "2026-01-02T00:00:00Z",
       "stringId": "unknown", "customizationBundleName": "skinmayasunsetassetbundle"}]}})"));
  EXPECT_TRUE(core::testing::Until([&] { return !library.WillNeedLoad(look).NeedsLoad; }));
}

}  // namespace session
