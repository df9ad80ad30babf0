/*
 * Checks how a bundle wrapper turns JSON records into typed objects, and which names and hashes a
 * manifest may contain. The first test takes one wrapper from loading to unloading, so its steps
 * depend on their order: assets are read before Unload and asked for again after it.
 */
#include <gtest/gtest.h>

#include "assets/bundles/asset_bundle_info.h"
#include "assets/bundles/asset_bundle_wrapper.h"
#include "engine/core/log.h"

namespace assets {

struct TestCourt {
  std::string Color;
  int32_t Size = 0;
};
using TestCamera = std::function<int()>;

}  // namespace assets

FIELDS(assets::TestCourt, {"Color", &R::Color}, {"Size", &R::Size})

namespace assets {

TEST(AssetBundleTest, AssetsAreReadOnceAndOnlyAsTheirOwnType) {
  AssetBundleWrapper bundle("docks", json::Parse(R"({"Docks": {"type": "TestCourt", "Color": "red"},
                                                     "Pier": {"type": "TestCourt", "Size": "wide"},
                                                     "Card": {"type": "Item", "Color": "red"}})"));
  const auto docks = bundle.LoadAsset<TestCourt>("Docks");
  ASSERT_TRUE(docks);
  EXPECT_EQ(docks->Color, "red");
  // Compares the shared pointers, so the second load must return the same object, not an equal
  // copy.
  EXPECT_EQ(bundle.LoadAsset<TestCourt>("Docks"), docks);
  EXPECT_FALSE(bundle.LoadAsset<TestCourt>("Card"));
  EXPECT_FALSE(bundle.LoadAsset<TestCourt>("Lake"));
  // Starts after the other failed lookups, so the message must come from Pier, whose Size is text
  // instead of a number.
  logging::Capture log(logging::Level::Error);
  EXPECT_FALSE(bundle.LoadAsset<TestCourt>("Pier"));
  EXPECT_TRUE(log.Contains("docks/Size"));

  core::Resources::Provide<TestCamera>("Camera",
                                       [] { return std::make_shared<TestCamera>([] { return 7; }); });
  EXPECT_EQ((*bundle.LoadAsset<TestCamera>("Camera"))(), 7);

  int32_t unloads = 0;
  const core::Connection connection = bundle.OnUnload.Add([&] { ++unloads; });
  bundle.Unload();
  bundle.Unload();
  EXPECT_EQ(unloads, 1);
  EXPECT_FALSE(bundle.LoadAsset<TestCourt>("Docks"));
  EXPECT_FALSE(bundle.LoadAsset<TestCamera>("Camera"));
  // The test's own pointer keeps the asset alive after the unload.
  EXPECT_EQ(docks->Color, "red");
}

TEST(AssetBundleTest, ManifestsCantNameFilesElsewhere) {
  const auto parse = [](const std::string& name, const std::string& hash) {
    return AssetBundleCollection::Parse(
        R"({"assetBundlesInfo": [{"Name": ")" + name + R"(", "HashString": ")" + hash + R"("}]})",
        "manifest");
  };
  const std::string hash(32, 'a');
  EXPECT_EQ(parse("docks.hd", hash).assetBundlesInfo[0].VariantName(), "hd");
  for (const char* name : {"../docks", "..", "", "a/b"})
    EXPECT_THROW(parse(name, hash), core::Format) << name;
  // Three characters plus the remaining 29 keep the length at 32, so the length can't be what is
  // refused.
  EXPECT_THROW(parse("docks", "../" + hash.substr(3)), core::Format);
}

}  // namespace assets
