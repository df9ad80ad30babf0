#include "assets/factories/tour_assets.h"

#include "assets/bundles/library_test.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace assets {
namespace {

struct TourAssetsTest : LibraryTest {
  TourAssetsTest() {
    std::string list;
    for (const auto& [id, arena] : {std::pair("Tour1", "Docks"), {"Tour2", "Lake"}, {"Tour3", "Nowhere"}})
      list += (list.empty() ? "" : ",") + std::string(R"({"id": ")") + id + R"(", "arena": ")" + arena +
              R"(", "terrain": "Hard", "trophiesToUnlock": 0, "maxTrophies": 9, "capLevel": 5,
                 "registrationFee": {"value": 50}, "winner": {"softCurrency": 1, "trophy": 1},
                 "loser": {"trophy": 0}})";
    tours->UpdateConfig(json::Parse(R"({"tours": [)" + list + "]}"));
    Write(
        "rudaracourtsassetbundle/a",
        R"({"fallback": {"type": "TourCourtAssets", "arenaAssets": "Plain", "arenaAssetBundle": "plainassetbundle"},
              "loud": {"type": "CrowdSounds", "arenaSize": 2, "soundBank": "Roar", "assetBundle": "crowdassetbundle"}})");
    Write("plainassetbundle/a", R"({"Plain": {"type": "ArenaSceneCollection", "Place": "ANYWHERE"}})");
    Write("remoteitemsassetbundle/a", R"({
        "Docks": {"type": "TourCourtAssets", "arenaAssets": "Pier", "arenaAssetBundle": "docksassetbundle",
                  "requiredAdditionalBundles": ["lakeassetbundle", "docksassetbundle"], "mainColor": "#FF0000",
                  "tourUnlockCinematicCameraTemplateName": "Dive",
                  "skinOverride": [{"character": "maya", "teamSkins": ["red", "blue"]}]},
        "Lake": {"type": "TourCourtAssets", "arenaAssets": "Shore", "arenaAssetBundle": "lakeassetbundle", "arenaSize": 2}})");
    Write("crowdassetbundle/a", R"({"Roar": {"type": "SoundBank", "Bank": {"Sounds": {}}}})");
    Write("docksassetbundle/b", R"({"Pier": {"type": "ArenaSceneCollection", "Place": "PIER"},
                                 "Dive": {"type": "CameraFlight", "from": {"height": 40}}})");
    WriteList(R"({"viewsassetbundle": {"builtIn": true}, "rudaracourtsassetbundle": {"builtIn": true},
                  "plainassetbundle": {"builtIn": true}, "remoteitemsassetbundle": {"essential": true}})");
    Publish();
  }

  const std::shared_ptr<metagame::MetagameTourConfigs> tours =
      std::make_shared<metagame::MetagameTourConfigs>();
};

TEST_F(TourAssetsTest, AnArenaThatHasYetToComeIsFetchedWhileTheFallbackStandsInForIt) {
  const auto library = Start();
  TourAssetsCollection courts(library, tours);
  EXPECT_FALSE(courts.Contains("Tour1"));
  Load(*library, "remoteitemsassetbundle");
  courts.Setup(tours, {});
  EXPECT_TRUE(courts.Contains("Tour1"));
  EXPECT_EQ(courts.GetTourAssetsById("Tour1")->MainColor, core::Color(1, 0, 0));
  EXPECT_EQ(courts.GetSceneAssetBundleById("Tour1"), (Names{"docksassetbundle", "lakeassetbundle"}));
  EXPECT_EQ(courts.GetArenaAssetsById("Tour1")->Place, "ANYWHERE");
  EXPECT_EQ(courts.GetTourUnlockFlight("Tour1").From.Height, 12);
  EXPECT_TRUE(Until([&] { return courts.GetArenaAssetsById("Tour1")->Place == "PIER"; }));
  EXPECT_EQ(courts.GetTourUnlockFlight("Tour1").From.Height, 40);
  EXPECT_EQ(courts.Courts().size(), 3u);
  EXPECT_TRUE(courts.Contains(*courts.GetTourAssetsById("Tour1")));
  EXPECT_TRUE(courts.Contains(*courts.GetArenaAssetsById("Tour1")));
  EXPECT_FALSE(courts.Contains(TourCourtAssets()) || courts.Contains(ArenaSceneCollection()));
  EXPECT_EQ(courts.GetMatchmakingFlight("Tour1").From.Height, 12);  // the default flight
}

TEST_F(TourAssetsTest, ALargeArenasCrowdIsFetchedOnceAskedFor) {
  const auto library = Start();
  TourAssetsCollection courts(library, tours);
  Load(*library, "remoteitemsassetbundle");
  courts.Setup(tours, {});
  EXPECT_EQ(courts.GetCrowdSoundsById("Tour2"), nullptr);
  EXPECT_TRUE(Until([&] { return courts.GetCrowdSoundsById("Tour2") != nullptr; }));
  EXPECT_EQ(courts.GetCrowdSoundsById("Tour1"), nullptr);
}

TEST_F(TourAssetsTest, ACrowdIsAwaitedUntilItComesOrIsGivenUp) {
  const auto library = Start();
  TourAssetsCollection courts(library, tours);
  Load(*library, "remoteitemsassetbundle");
  courts.Setup(tours, {});
  EXPECT_TRUE(courts.LoadCrowdSoundsById("Tour1").IsEnded()) << "it has the usual one";
  core::CancelSource impatience;
  const core::Task<> givenUp = courts.LoadCrowdSoundsById("Tour2", impatience.Token()),
                     loading = courts.LoadCrowdSoundsById("Tour2");
  impatience.Cancel();
  EXPECT_TRUE(givenUp.IsCancelled());
  EXPECT_FALSE(loading.IsCancelled());
  EXPECT_TRUE(Until([&] { return loading.IsEnded(); }));
  EXPECT_NE(courts.GetCrowdSoundsById("Tour2"), nullptr);
}

TEST_F(TourAssetsTest, OperatorsReplaceATourAndMissingOnesFallBack) {
  const auto library = Start(false);
  TourAssetsCollection courts(library, tours);
  const auto fallback = courts.GetTourAssetsById("fallback"), docks = courts.GetTourAssetsById("Tour1"),
             lake = courts.GetTourAssetsById("Lake");
  ASSERT_NE(docks, lake);
  EXPECT_EQ(courts.GetTourAssetsById("Tour3"), fallback);
  EXPECT_EQ(courts.GetTourAssetsById("no tour"), fallback);

  courts.Setup(tours, {{.AssetName = "Lake", .TourID = "Tour1"}, {.AssetName = "gone", .TourID = "Tour2"}});
  EXPECT_EQ(courts.GetTourAssetsById("Tour1"), lake);
  EXPECT_EQ(courts.GetTourAssetsById("Tour2"), lake);
  courts.SetTourAssetsOverride("Tour2", "Docks");
  courts.SetTourAssetsOverride("Tour3", "Docks");
  EXPECT_EQ(courts.GetTourAssetsById("Tour2"), docks);
  EXPECT_EQ(courts.GetTourAssetsById("Tour3"), docks);
}

TEST_F(TourAssetsTest, ATourMayDressCharactersByTeam) {
  const auto library = Start(false);
  TourAssetsCollection courts(library, tours);
  EXPECT_EQ(courts.GetSkinOverride("Tour1", "maya", 1), "blue");
  for (const auto& [tour, character, team] :
       {std::tuple("Tour1", "maya", 5), {"Tour1", "tarek", 0}, {"Tour2", "maya", 0}})
    EXPECT_EQ(courts.GetSkinOverride(tour, character, team), "");
}

}  // namespace
}  // namespace assets
