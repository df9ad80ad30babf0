/*
 * Publishes a views bundle with a default look and a cup bundle with one good record and one of
 * another type, then asks an AssetLoader for looks by bundle and name. A request that can't be met
 * still completes, with the asset called DefaultCup in place of the one asked for.
 */
#include "assets/factories/asset_loader.h"

#include "assets/bundles/library_test.h"

struct CupLook {
  std::string color;
};
FIELDS(CupLook, {"color", &R::color})

namespace assets {
namespace {

TEST_F(LibraryTest, MissingTournamentLooksAreReplacedByTheDefault) {
  Write("viewsassetbundle/cup", R"({"DefaultCup": {"type": "CupLook", "color": "blue"}})");
  Write("cupassetbundle/cup", R"({"Summer": {"type": "CupLook", "color": "gold"}, "Odd": {"type": "Card"}})");
  Publish();
  const auto library = Start();
  const auto loader = core::Make<AssetLoader>(library);
  const auto colorOf = [&](const std::string& bundle, const std::string& name) {
    const auto promise = loader->LoadAssets<CupLook>({bundle, name}, "DefaultCup");
    EXPECT_TRUE(Until([&] { return promise->HasCompleted(); }));
    return promise->AssetOrDefault()->color;
  };
  EXPECT_FALSE(loader->AreAssetsLoaded({"cupassetbundle.unity3d", "Summer"}));
  EXPECT_EQ(colorOf("cupassetbundle.unity3d", "Summer"), "gold");
  EXPECT_TRUE(loader->AreAssetsLoaded({"cupassetbundle.unity3d", "Summer"}));
  // Three ways to miss: a record of the wrong type, a name the bundle lacks and an empty name.
  for (const char* name : {"Odd", "Winter", ""})
    EXPECT_EQ(colorOf("cupassetbundle.unity3d", name), "blue") << name;
  // A bundle that nobody published counts as loaded, yet loading from it still ends with the
  // default.
  EXPECT_TRUE(loader->AreAssetsLoaded({"nobodysassetbundle.unity3d", "Summer"}));
  EXPECT_EQ(colorOf("nobodysassetbundle.unity3d", "Summer"), "blue");
}

}  // namespace
}  // namespace assets
