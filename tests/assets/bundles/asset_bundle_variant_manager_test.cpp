/*
 * Checks that the bundle variant chosen by segmentation rules is used at once and again by a newly
 * started library. Starts without storage, so the variants come from the local content folder.
 */
#include "assets/bundles/asset_bundle_variant_manager.h"

#include "assets/bundles/library_test.h"

namespace assets {

using AssetBundleVariantManagerTest = LibraryTest;

TEST_F(AssetBundleVariantManagerTest, PlayersGetWhatTheirProgressSaysAlsoAtTheNextStart) {
  WriteList("{}");
  for (const char* variant : {"docks.hd", "docks.sd", "docks"}) Write(std::string(variant) + "/a", "{}");
  const auto variant = [](IAssetBundleLibrary& library) {
    return library.GetLoadedAssetBundleWrapper("docks")->BundleName();
  };
  auto library = Start(false);
  AssetBundleVariantManager manager(library);
  EXPECT_EQ(variant(*library), "docks.unity3d");
  manager.RefreshRemoteConfiguration(
      {{{"early",
         {.MaxTour = 3, .RequiresShopUnlocked = false, .Variants = {{20, "hd"}, {10, "sd"}, {10, "hd"}}}},
        {"all", {.Variants = {{1, "hd"}}}}}});
  // Tour 2 is within early's limit of 3. There, sd with 10 beats hd with 20 and precedes the hd
  // that also has 10.
  manager.ApplySegmentationRules(2, true);
  EXPECT_EQ(variant(*library), "docks.sd");
  library = Start(false);
  // No rules are applied here: constructing the manager must be enough to restore the choice.
  const AssetBundleVariantManager next(library);
  EXPECT_EQ(variant(*library), "docks.sd");
  manager.ApplySegmentationRules(4, false);
  const AssetBundleVariantManager last(library);
  EXPECT_EQ(variant(*library), "docks.unity3d");
}

}  // namespace assets
