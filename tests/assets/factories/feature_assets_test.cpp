#include "assets/factories/feature_assets.h"

#include "assets/bundles/library_test.h"
#include "ui/art/icons.h"

namespace assets {
namespace {

TEST_F(LibraryTest, FeaturesHaveAPictureForWhateverTheyAreAsked) {
  ui::art::ProvideIcons();
  content = core::Folders::Content();  // what the game ships
  const auto library = Start(false);
  FeatureAssets features(library);
  const auto sprite = [](const char* name) { return ui::Sprites::Find(name); };
  EXPECT_EQ(features.GetTierBadge(0), sprite("season_level_1"));
  EXPECT_EQ(features.GetTierBadge(12), sprite("season_level_10"));
  using metagame::ItemRarity;
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::EPIC, 1)->NameKey, "card_rarity_epic");
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::EPIC, 2)->NameKey, "cards_rarity_epic");
  EXPECT_EQ(features.GetCardRarityAsset(ItemRarity::UNKNOWN, 2), nullptr);
  EXPECT_EQ(features.GetBadgeIconSprite("badge_3"), sprite("club_badge_3"));
  EXPECT_EQ(features.GetBadgeIconSprite("from_tomorrow"), sprite("club_badge_1"));
  EXPECT_EQ(features.GetBadgeBackgroundSprite("white"), sprite("silver_badge"));
  EXPECT_EQ(features.GetTitleAsset(), features.GetTitleAsset());

  // One that has no picture yet changes nothing.
  features.SetupCurrencies({{"gems500", 500}, {"gems80", 80}, {"from_tomorrow", 600}}, {});
  for (const auto& [gems, picture] : {std::pair(1, "gem_pair"), {499, "gem_pair"}, {500, "gems"}, {9000, "gems"}})
    EXPECT_EQ(FeatureAssets::GetGemsSprite(gems), sprite(picture)) << gems;
  EXPECT_EQ(FeatureAssets::GetCoinsSprite(50), sprite("coin"));
}

}  // namespace
}  // namespace assets
