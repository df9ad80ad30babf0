/*
 * Checks which event leagues a tour opens, how weekly leagues are read and rewarded, and how the
 * ranking around a match is rebuilt. The event test combines the shipped events with the shipped
 * tours, as a league's availability depends on the player's tour. Ranking joins names and ranks
 * into text such as "A1 B2 ", so that one comparison covers both the order of the entries and
 * their numbers.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/shipped_document.h"

namespace metagame {
namespace {

TEST(LeaguesTest, ToursOpenTheLeaguesOfEvents) {
  MetagameEventsConfig events;
  events.UpdateConfig(ShippedDocument("events"));
  MetagameTourConfigs tours;
  tours.UpdateConfig(ShippedDocument("tours"));
  const auto isLowest = [&](const char* league, const char* tour) {
    return events.IsLowestLeagueFromAvailable(league, tours, tours.GetTourById(tour));
  };
  EXPECT_TRUE(isLowest("rookie", "Tour3"));
  EXPECT_FALSE(isLowest("junior", "Tour3"));
  // The lowest available league moves up with the tour, from rookie at Tour3 to junior at Tour4.
  EXPECT_TRUE(isLowest("junior", "Tour4"));
  EXPECT_FALSE(events.CanEnrollToLeagueUsingTourConstraint(events.GetLeagueInfo("master"), tours,
                                                           tours.GetTourById("Tour3")));
  // A subleague is compared by its place on the ladder: junior2 is past rookie but not yet at
  // challenger.
  EXPECT_TRUE(events.HasReachedLeague("junior2", events.GetLeagueInfo("rookie")));
  EXPECT_FALSE(events.HasReachedLeague("junior2", events.GetLeagueInfo("challenger")));
  EXPECT_THROW(events.GetLeagueInfoBySubleague("elsewhere"), core::OutOfRange);
  // Unlike the lookup above, the cap level of an unknown subleague doesn't throw but is 0.
  EXPECT_EQ(events.GetCapLevel("elsewhere"), 0);
  EXPECT_EQ(events.GetSlowdownFactor("rookie"), 1);
}

TEST(LeaguesTest, WeeklyLeaguesRewardPlaces) {
  MetagameLeaguesConfig leagues;
  leagues.UpdateConfig(json::Parse(R"({"content": {"duration": "7.00:00:00", "types": {
    "b": {"total": 50, "difficulty": 3, "rewardMultiplier": 1.25, "type": "hard", "nameKey": "b", "rewards": []},
    "a": {"total": 50, "difficulty": 1, "rewardMultiplier": 0.9, "type": "easy", "nameKey": "a", "rewards": [
      {"start": 1, "end": 3, "tourId": "Tour1", "chests": {"king": 1}},
      {"start": 3, "end": 10, "tourId": "Tour2", "chests": {"gold": 2}}]}}}})"));
  EXPECT_EQ(leagues.Duration(), std::chrono::days(7));
  // The easy league comes first although the document lists the harder one before it. The
  // reference points into leagues, so use it only before changeDuration loads other content.
  const LeagueInfoHolder& easy = leagues.LeaguesInfo().front();
  EXPECT_EQ(easy.Type, "easy");
  // A multiplier of 0.9 is 10 percent less than the plain reward, and 1.25 below is 25 percent
  // more.
  EXPECT_EQ(easy.RewardBonusPercentage(), -10);
  EXPECT_EQ(leagues.GetLeagueInfo("hard").RewardBonusPercentage(), 25);
  // Both ranges name place 3, and it goes to the one that starts there. Places past the last range
  // have no reward.
  EXPECT_EQ(easy.RewardInfos.GetPositionsReward(3)->ChestTourId, "Tour2");
  EXPECT_EQ(easy.RewardInfos.GetPositionsReward(11), nullptr);

  const auto changeDuration = [&](const char* text) {
    const json::Value content = json::Object({{"duration", text}, {"types", json::Object()}});
    leagues.UpdateConfig(json::Object({{"content", content}}));
    return leagues.Duration();
  };
  // A bare number means days, while two parts mean hours and minutes: 12 * 60 + 30 = 750.
  EXPECT_EQ(changeDuration("6"), std::chrono::days(6));
  EXPECT_EQ(changeDuration("12:30"), std::chrono::minutes(750));
  EXPECT_THROW(changeDuration(""), core::Format);
}

std::string Ranking(std::span<const LeaguePlayerEntry> entries) {
  std::string text;
  for (const LeaguePlayerEntry& entry : entries) text += entry.Name + std::to_string(entry.Rank) + " ";
  return text;
}

TEST(LeaguesTest, ThePlayerClimbsFromThePlaceBeforeTheMatch) {
  // The player's 100 already include the 20 from this match. The place before it follows from 100
  // - 20 = 80, which is behind B's 90 but ahead of C and D, who also have 80. The entry itself
  // keeps showing 100.
  auto before = LeagueRankingAdapter::AdaptRankingPrePlayerMatch(
      {{.Name = "A", .Rank = 1, .Earnings = 120},
       {.Name = "me", .Rank = 2, .Earnings = 100, .IsPlayer = true},
       {.Name = "B", .Rank = 3, .Earnings = 90},
       {.Name = "C", .Rank = 4, .Earnings = 80},
       {.Name = "D", .Rank = 5, .Earnings = 80}},
      20);
  EXPECT_EQ(Ranking(before.Entries), "A1 B2 me3 C4 D5 ");
  EXPECT_EQ(before.NewPosition, 2);
  EXPECT_EQ(before.PreviousPosition, 3);
  EXPECT_EQ(before.Entries[2].Earnings, 100);

  // The player is only ever moved down: going from 3 to 2 changes nothing, and going from 3 to 4
  // lets C take rank 3. A target past the end, such as 99, stops at the last place.
  LeagueRankingAdapter::MovePlayerToRank(before.Entries, 3, 2);
  EXPECT_EQ(Ranking(before.Entries), "A1 B2 me3 C4 D5 ");
  LeagueRankingAdapter::MovePlayerToRank(before.Entries, 3, 4);
  EXPECT_EQ(Ranking(before.Entries), "A1 B2 C3 me4 D5 ");
  LeagueRankingAdapter::MovePlayerToRank(before.Entries, 4, 99);
  EXPECT_EQ(Ranking(before.Entries), "A1 B2 C3 D4 me5 ");
}

}  // namespace
}  // namespace metagame
