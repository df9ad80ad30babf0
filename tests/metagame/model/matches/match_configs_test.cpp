/*
 * Checks the rules of a match, such as points to win and forfeits, and the tours found by
 * trophies, number or id. Both configs are usable objects that UpdateConfig fills later, so the
 * tests compare their answers before and after an update. Part of the expected values comes from
 * the shipped documents and changes with them.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/matches/metagame_matches_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/shipped_document.h"

namespace metagame {
namespace {

TEST(MatchConfigsTest, MatchesKnowTheirLengthAndWhoMayGiveUp) {
  MetagameMatchesConfig shipped;
  // Before any update the default of 7 points applies. The shipped document then lowers it for
  // botMatch in Tour1.
  EXPECT_EQ(shipped.GetPointsToWinMatch("botMatch", "Tour1"), 7);
  shipped.UpdateConfig(ShippedDocument("matches"));
  EXPECT_EQ(shipped.GetPointsToWinMatch("botMatch", "Tour1"), 5);
  EXPECT_EQ(shipped.GetPointsToWinMatch("botMatch", "Tour2"), 7);
  EXPECT_TRUE(shipped.IsDisconnectionForfeitAllowed("clubSlamMatchExpanded"));
  EXPECT_FALSE(shipped.IsDisconnectionForfeitAllowed("bossModeMatch"));

  MetagameMatchesConfig own;
  own.UpdateConfig(json::Parse(R"({"content": {"pointsToWinMatch": {"normalMatch": {"Tour7": 9}},
                                   "forfeitAllowed": {"normalMatch": true, "botMatch": false}}})"));
  EXPECT_EQ(own.GetPointsToWinMatch("normalMatch", "Tour7"), 9);
  EXPECT_EQ(own.GetPointsToWinMatch("botMatch", "Tour7"), 7);  // the value for normalMatch doesn't count here
  // A match type without an entry may be forfeited. The entry for botMatch doesn't extend to
  // initialBotMatch.
  EXPECT_TRUE(own.IsForfeitAllowed("initialBotMatch"));
  EXPECT_FALSE(own.IsForfeitAllowed("botMatch"));
}

TEST(MatchConfigsTest, ToursAreFoundByTrophiesAndKnowTheirCourts) {
  bool isGrandTourEnabled = true;
  // The lambda captures the flag by reference and the config asks it again on later calls, so
  // switching the flag below takes effect without another update.
  MetagameTourConfigs tours([&] { return isGrandTourEnabled; });
  tours.UpdateConfig(json::ParseFile("content/metagame/tours.json"));
  EXPECT_EQ(tours.OfficialToursCount(), 4);

  // The trophy limit of a tour belongs to that tour: 99 is still Tour1 and 100 is Tour2. With 1500
  // trophies the Grand Tour is reached, but the official tours stop at Tour4.
  const struct {
    int32_t trophies;
    const char *official, *any;
  } cases[] = {{0, "Tour1", "Tour1"},
               {99, "Tour1", "Tour1"},
               {100, "Tour2", "Tour2"},
               {1000, "Tour4", "Tour4"},
               {1500, "Tour4", "GrandTour"}};
  for (const auto& [trophies, official, any] : cases) {
    EXPECT_EQ(tours.GetHighestTourFromTrophies(trophies, false).TourId, official);
    EXPECT_EQ(tours.GetHighestTourFromTrophies(trophies, true).TourId, any);
  }
  EXPECT_EQ(tours.GetFinalTour(true).TourNumber, 5);
  isGrandTourEnabled = false;
  EXPECT_EQ(tours.GetFinalTour(true).TourId, "Tour4");
  EXPECT_FALSE(tours.TourExists("GrandTour"));
  // The full list keeps its five tours even while the Grand Tour is switched off.
  EXPECT_EQ(tours.GetTours(true).size(), 5);
  // An unknown id gives a tour that sorts below the real ones instead of throwing.
  EXPECT_GT(tours.GetTourById("Tour2"), tours.GetTourById("elsewhere"));

  // For the Tournament and TourClubSlam ids the court is taken from the name, and a suffix such as
  // "Friends" doesn't disturb it. An unknown court after either prefix throws, with a different
  // error type for each, while an id with neither prefix falls back to Hard.
  EXPECT_EQ(tours.GetTerrainTypeByTourId("Tour2"), TerrainType::Clay);
  EXPECT_EQ(tours.GetTerrainTypeByTourId("TournamentGrass"), TerrainType::Grass);
  EXPECT_EQ(tours.GetTerrainTypeByTourId("TournamentClayFriends"), TerrainType::Clay);
  EXPECT_THROW(tours.GetTerrainTypeByTourId("TournamentIce"), core::Format);
  EXPECT_EQ(tours.GetTerrainTypeByTourId("TourClubSlamFootball2"), TerrainType::Grass);
  EXPECT_EQ(tours.GetTerrainTypeByTourId("elsewhere"), TerrainType::Hard);
  EXPECT_THROW(tours.GetTerrainTypeByTourId("TourClubSlamIce"), core::Argument);

  tours.UpdateConfig(json::Parse(R"({"tours": []})"));  // an empty list changes nothing
  EXPECT_EQ(tours.GetTourByNumber(2).TourId, "Tour2");
}

}  // namespace
}  // namespace metagame
