/*
 * Asks for pictures, names and colours with known, unknown and out-of-range input. FeatureAssets
 * runs on the game's own bundles and mostly answers unknown input with a substitute, though a
 * provider it doesn't know throws. The club colours are read from a small bundle that the second
 * test rewrites between calls.
 */
#include "assets/factories/feature_assets.h"

#include "assets/bundles/library_test.h"
#include "assets/factories/club_slam_assets_factory.h"
#include "ui/art/icons.h"
#include "ui/kit/club_badge_view.h"

namespace assets {
namespace {

TEST_F(LibraryTest, FeaturesHaveAPictureForWhateverTheyAreAsked) {
  ui::art::ProvideIcons();
  content = core::Folders::Content();  // the bundles that come with the game
  const auto library = Start(false);
  FeatureAssets features(library);
  const auto sprite = [](const char* name) { return ui::Sprites::Find(name); };
  // Tiers are held within the pictures there are: 0 shows level 1 and 12 shows level 10.
  EXPECT_EQ(features.GetTierBadge(0), sprite("season_level_1"));
  EXPECT_EQ(features.GetTierBadge(12), sprite("season_level_10"));
  using metagame::ItemRarity;
  // The count picks the text key, one for a single card and another for several.
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::EPIC, 1)->NameKey, "card_rarity_epic");
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::EPIC, 2)->NameKey, "cards_rarity_epic");
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::UNKNOWN, 2), nullptr);
  EXPECT_EQ(features.GetProviderAsset("Apple ID").IconAddress, "person");
  EXPECT_THROW(features.GetProviderAsset("Game Center"), core::Argument);
  features.SetupBadges();
  // A badge name holds a picture and a colour. With an unknown picture the colour is kept and
  // badge 1 stands in, so from_tomorrow in green gives the green badge 1. A name that can't be
  // split gives the blue one, and white is drawn as silver.
  for (const auto& [badge, picture] : {std::pair("badge-badge_3-green", "green_badge_club_badge_3"),
                                       {"badge-flag_br-white", "silver_badge_flag_br"},
                                       {"badge-from_tomorrow-green", "green_badge_club_badge_1"},
                                       {"broken", "blue_badge_club_badge_1"}})
    EXPECT_EQ(ui::ClubBadgeAndNameView::FindSprite(badge), sprite(picture)) << badge;
  EXPECT_EQ(features.GetTitleAsset(), features.GetTitleAsset());

  // Amounts without a picture are ignored.
  features.SetupCurrencies({{"gems500", 500}, {"gems80", 80}, {"from_tomorrow", 600}}, {});
  // An amount takes the picture of the highest step it reaches. With 500 as the only step that has
  // a picture, 499 still shows the pair and 9000 shows gems.
  for (const auto& [gems, picture] :
       {std::pair(1, "gem_pair"), {499, "gem_pair"}, {500, "gems"}, {9000, "gems"}})
    EXPECT_EQ(FeatureAssets::GetGemsSprite(gems), sprite(picture)) << gems;
  // No steps were given for coins, so the single coin is shown.
  EXPECT_EQ(FeatureAssets::GetCoinsSprite(50), sprite("coin"));
}

TEST_F(LibraryTest, ClubsHaveTheColoursOfTheirBadgesOrThoseOfAllOthers) {
  const auto colorOf = [&](const char* badge) {
    // Starts a new library on each call, because the test rewrites the bundle between calls.
    const auto library = Start(false);
    Load(*library, "clubslamassetbundle.unity3d");
    return ClubSlamAssetsFactory(library).GetClubColors(badge).Evaluate(0);
  };
  Write("clubslamassetbundle/slam", R"({"CharacterBarAssets": {"type": "CharacterBarAssets"}})");
  EXPECT_EQ(colorOf("badge-badge_1-red"), core::Color(1, 0.88f, 0.48f)) << "a bundle of former times";
  // The record is left open after its list, so that each use can either close it or add a default
  // first.
  const std::string red =
      R"({"ClubSlamPodiumCustomizations": {"type": "ClubSlamPodiumCustomizations",
          "customizations": [{"key": "red", "backgroundGradient": ["#FF0000"]}])";
  Write("clubslamassetbundle/slam", red + "}}");
  EXPECT_EQ(colorOf("badge-badge_1-red"), core::Color(1, 0, 0));
  // Once the bundle has customizations, a colour that is neither listed nor covered by a default
  // throws. The built-in colours serve only a bundle without that record.
  EXPECT_THROW(colorOf("badge-badge_1-blue"), core::Argument);
  Write("clubslamassetbundle/slam",
        red + R"(, "defaultCustomization": {"backgroundGradient": ["#00FF00"]}}})");
  EXPECT_EQ(colorOf("badge-badge_1-red"), core::Color(1, 0, 0));
  EXPECT_EQ(colorOf("badge-badge_1-blue"), core::Color(0, 1, 0));
}

}  // namespace
}  // namespace assets
