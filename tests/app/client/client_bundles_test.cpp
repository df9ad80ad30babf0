/*
 * Publishes the shipped content to the local backend's object storage and downloads it twice,
 * noting the name of each bundle as it arrives. The first run must fetch the bundles in the
 * expected order, and the second must find everything already on the device.
 */
#include "app/client/client_bundles.h"

#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/bundle_server.h"
#include "engine/core/environment.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace app {

using ClientBundlesTest = assets::BundleServerTest;

TEST_F(ClientBundlesTest, ShippedContentIsPublishedAndFetchedOnce) {
  content = core::Folders::Content();
  Publish();
  core::Environment::Set("objectStorage", {"127.0.0.1", backend->ObjectStoragePort()});
  std::vector<std::string> names;
  const auto play = [&] {
    // Each run makes its own instance, so the second can't lean on bundles that the first held in
    // memory.
    const auto bundles = core::Make<ClientBundles>(true);
    const auto downloaded = bundles->Library()->AssetBundleDownloaded.Add(
        [&](const assets::AssetBundleDownload& download) { names.push_back(download.Name); });
    Wait(bundles->Download(std::make_shared<metagame::MetagameTourConfigs>()));
    EXPECT_TRUE(bundles->Library()->LoadedEssentials());
    EXPECT_TRUE(bundles->Library()->GetLoadedAssetBundleWrapper("remoteitemsassetbundle.unity3d"));
    EXPECT_TRUE(Until([&] { return bundles->Library()->AllBackgroundDownloadsComplete(); }));
  };
  play();
  // This has to stop the test, since names[5] below would otherwise read past the end.
  ASSERT_GT(names.size(), 5u);
  // The bundles that the game can't start without come first. This is the first of the others.
  EXPECT_EQ(names[5], "arenaoldharbourassetbundle.unity3d");
  names.clear();
  play();
  EXPECT_TRUE(names.empty());
}

}  // namespace app
