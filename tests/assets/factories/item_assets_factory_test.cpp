/*
 * Follows one character and two outfits from unknown to fully shown. The items arrive with
 * LoadRemoteItems, while the looks, sprites and cameras are in bundles of their own that are
 * fetched later. Until those are there, the direct getters answer at once with defaults, and
 * LoadLook is the call that waits. In a finished look, the outfit is laid over the character and
 * the worn items.
 */
#include "assets/factories/item_assets_factory.h"

#include "assets/bundles/library_test.h"

namespace assets {
namespace {

// Must equal the _itemId in the shoes record below. The looks further down show these shoes as
// green.
constexpr std::string_view kGreenShoes = "1d15278b-5da0-4a3c-b7a2-9cf44a65af43";

TEST_F(LibraryTest, ChampionsAndOutfitsThatTheProgramDoesNotKnowShowOnceTheyHaveCome) {
  Write("viewsassetbundle/shoes",
        R"({"Shoes": {"type": "ShoesItemAsset", "_itemId": "1d15278b-5da0-4a3c-b7a2-9cf44a65af43"}})");
  Write(
      "remoteitemsassetbundle/items",
      R"({"Nova": {"type": "CharacterItemAsset", "_itemId": "zora", "_characterBundleName": "zoraassetbundle",
                     "_modelTemplateAssetName": "Nova", "_victoryCameraTemplateName": "Camera"},
            "Night": {"type": "SkinAsset", "_skinId": "night", "_skinAssetBundleName": "nightassetbundle.unity3d",
                      "_skinTemplateAssetName": "Look", "_skinSpriteAssetName": "night", "_overridesShoes": true,
                      "_skinVictoryCameraName": "Camera"},
            "Odd": {"type": "SkinAsset", "_skinId": "odd", "_skinAssetBundleName": "oddassetbundle.unity3d",
                    "_skinTemplateAssetName": "Look"}})");
  Write("zoraassetbundle/look", R"({"Nova": {"type": "LookPart", "Shirt": "violet", "Shoe": "pink"},
                                   "Camera": {"type": "VictoryCamera", "Height": 2}})");
  Write("nightassetbundle/look", R"({"Look": {"type": "LookPart", "Shirt": "#102030"},
                                    "Camera": {"type": "VictoryCamera", "Height": 3}})");
  Write("oddassetbundle/look", R"({"Look": {"type": "LookPart", "Shirt": "no such paint"}})");
  // The first sprite stands in while an outfit's picture is loading, the second is the picture of
  // night itself. Neither draws anything, as only their identity is compared.
  for (const char* name : {"outfit", "night"})
    ui::Sprites::Provide(name, [] {
      return std::make_shared<ui::Sprite>(core::Vector2{1, 1}, [](ui::Drawing&) {});
    });
  Publish();
  const auto library = Start();
  ItemAssetsFactory factory(library);
  EXPECT_FALSE(factory.Items().HasItemAsset("zora"));
  Wait(factory.LoadRemoteItems());

  const std::vector<std::string> items{"zora", std::string(kGreenShoes)};
  // The bundles of character and outfit haven't been fetched yet, so the shirt is the one of a
  // plain Look.
  EXPECT_EQ(factory.GetLook(items, "night").Shirt, Look().Shirt);
  const SpritePromise picture = factory.GetSkinSprite("night");
  std::vector<std::shared_ptr<ui::Sprite>> shown;
  const core::Connection showing =
      picture->ApplyToCallback([&](const std::shared_ptr<ui::Sprite>& sprite) { shown.push_back(sprite); });

  const auto cameraHeight = [&](std::string_view skin) {
    return factory.GetVictoryCamera(items, skin).Height;
  };
  EXPECT_EQ(cameraHeight("night"), VictoryCamera().Height);

  const Look dressed = Wait(factory.LoadLook(items, "night"));
  // Night overrides shoes, so the green pair is left out although it is among the items.
  EXPECT_EQ(dressed.Shirt, "#102030");
  EXPECT_EQ(dressed.Shoe, "pink");  // the outfit has no shoes, so the character's own stay
  // With no outfit, nothing overrides the shoes and the green pair replaces the character's pink.
  EXPECT_EQ(factory.GetLook(items, "").Shoe, "green");
  EXPECT_TRUE(Until([&] { return picture->HasCompleted(); }));
  EXPECT_EQ(shown, (std::vector{ui::Sprites::Find("outfit"), ui::Sprites::Find("night")}));
  // The paint of odd can't be read, so the character's violet shirt stays.
  EXPECT_EQ(Wait(factory.LoadLook(items, "odd")).Shirt, "violet");
  // Night has a camera of its own at height 3. Odd names none and the empty skin is no outfit, so
  // both use the character's at 2.
  EXPECT_EQ(std::tuple(cameraHeight("night"), cameraHeight("odd"), cameraHeight("")),
            std::tuple(3.f, 2.f, 2.f));
}

}  // namespace
}  // namespace assets
