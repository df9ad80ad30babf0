/*
 * Fills bundles with bag records and asks a BagAssetsRepository for looks, prizes, films and
 * needed bundles. Records of the views bundle answer from the start, while those of the remote
 * bundle join them only after Setup. Where a bag has nothing of its own, the answer comes from a
 * related type, a built-in film or another place's prize, or is empty.
 */
#include "assets/factories/bag_assets_repository.h"

#include "assets/bundles/library_test.h"
#include "engine/core/log.h"

namespace assets {
namespace {

TEST_F(LibraryTest, BagsShowTheirOwnLookOrThatOfTheNearestType) {
  const auto bag = [](std::string_view type, std::string_view sprite) {
    return R"({"type": "MetagameBagAssets", "bagType": ")" + std::string(type) +
           R"(", "bagSpriteAddress": ")" + std::string(sprite) + "\"}";
  };
  const auto rank = [](int place, std::string_view type) {
    return R"({"type": "TournamentBagAssets", "rank": )" + std::to_string(place) + R"(, "bag": ")" +
           std::string(type) + "\"}";
  };
  Write("viewsassetbundle/bags", "{\"A\": " + bag("gold", "1") + ", \"B\": " + bag("super-gold", "2") +
                                     ", \"First\": " + rank(1, "super-gold") +
                                     ", \"Second\": " + rank(2, "gold") + "}");
  Write("remotebagsassetbundle/bags",
        "{\"C\": " + bag("gold-event", "3") + ", \"D\": " + bag("pearl", "4") + R"(,
          "E": {"type": "MetagameBagAssets", "bagType": "red", "bagMaterialOverrideAddress": "Red",
                "targetAssetBundle": "remotebagsassetbundle"},
          "Red": {"type": "BagMaterial", "light": "#FF0000"}})");
  Publish();
  const auto library = Start();
  BagAssetsRepository bags(library);
  const auto look = [&](std::string_view type) {
    const auto found = bags.GetBagAssetsByType(type);
    return found ? found->BagSpriteAddress : "";
  };
  // No record is called super-gold-2, so it takes the sprite of super-gold, the closer relative,
  // and not that of gold.
  EXPECT_EQ(look("super-gold-2"), "2");
  // The record for gold-event is in the remote bundle. Before Setup the type falls back to gold
  // and shows 1, afterwards it shows its own 3.
  EXPECT_EQ(look("gold-event"), "1");
  Wait(bags.Setup());
  EXPECT_EQ(look("gold-event"), "3");
  EXPECT_EQ(look("tin"), "");
  EXPECT_EQ(bags.GetBagMaterialOverride(bags.GetBagAssetsByType("red"))->Light, (core::Color{1, 0, 0, 1}));
  // Pearl has a record but names no material, so there is no override.
  EXPECT_FALSE(bags.GetBagMaterialOverride(bags.GetBagAssetsByType("pearl")));

  // Second place in the pro league wins pearl here, where the built-in ranks give gold. Other
  // leagues keep the built-in prize.
  const std::vector<TournamentBagAssets> custom{{2, "pearl", "pro"}};
  const auto prize = [&](int32_t place, std::string_view league, std::string_view own = {}) {
    return bags.GetTournamentBagAssets(place, league, custom, own)->BagType;
  };
  EXPECT_EQ(prize(1, "pro"), "super-gold");
  EXPECT_EQ(prize(2, "pro"), "pearl");
  EXPECT_EQ(prize(2, "rookie"), "gold");
  // No record covers place 50, so it gets the prize of place 2, the last one known, and in the pro
  // league that is pearl.
  EXPECT_EQ(prize(50, "pro"), "pearl");
  // A bag named for the prize itself beats the place, but only if its type is known: gold is
  // taken, while tin is passed over for the super-gold of first place.
  EXPECT_EQ(prize(1, "pro", "gold"), "gold");
  EXPECT_EQ(prize(1, "pro", "tin"), "super-gold");
}

TEST_F(LibraryTest, BagsOpenAsInTheirOwnFilmIfItCanBePlayed) {
  Write("viewsassetbundle/bags", R"({
    "Plain": {"type": "MetagameBagAssets", "bagType": "plain"},
    "Slow": {"type": "MetagameBagAssets", "bagType": "slow", "bagTimelineTemplateAddress": "SlowFilm"},
    "Torn": {"type": "MetagameBagAssets", "bagType": "torn", "bagTimelineTemplateAddress": "TornFilm"},
    "SlowFilm": {"type": "BagFilm", "emptyIdle": {"start": 7.4, "end": 12}},
    "TornFilm": {"type": "BagFilm", "falling": {"start": 0, "end": 2}}})");
  Publish();
  const BagAssetsRepository bags(Start());
  const auto film = [&](std::string_view type) {
    return bags.GetBagFilm(bags.GetBagAssetsByType(type));
  };
  EXPECT_FALSE(film("plain"));
  ASSERT_TRUE(film("slow"));
  EXPECT_EQ(film("slow")->EmptyIdle.End, 12);
  // The record sets only the empty idle, so the other times keep their built-in values.
  EXPECT_EQ(film("slow")->Open.PrizeShown, 4.3f);  // the built-in film's time
  const logging::Capture log;
  // A film whose times contradict each other is refused as a whole. The caller gets the same empty
  // answer as for the plain bag, which names no film.
  EXPECT_FALSE(film("torn")) << "it closes while it still falls";
}

TEST_F(LibraryTest, BagsWithArtOfTheirOwnWaitForIt) {
  Write("viewsassetbundle/bags", R"({
    "Gold": {"type": "MetagameBagAssets", "bagType": "gold"},
    "Dock": {"type": "MetagameBagAssets", "bagType": "dock", "bagMaterialOverrideBundle": "docksassetbundle",
             "bagInsideMaterialOverrideBundle": "missingassetbundle"}})");
  Publish();
  const auto library = Start();
  const BagAssetsRepository bags(library);
  EXPECT_FALSE(bags.BagPresenterNeedsDownload("gold"));
  // The missing bundle was never published and isn't listed as needed. If it were, the bag would
  // still need a download after docks has loaded.
  EXPECT_EQ(bags.GetBagPresenterNeededBundles("dock"), Names{"docksassetbundle"});
  Load(*library, "docksassetbundle");
  EXPECT_FALSE(bags.BagPresenterNeedsDownload("dock"));
}

}  // namespace
}  // namespace assets
