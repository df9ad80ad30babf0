/*
 * Checks how a tournament read from JSON behaves over time, by rank, by number of tries and by
 * player. The fixture loads the event and tour documents from the content folder for each test,
 * and Make joins a fixed two-round schedule with the leagues that a test passes in. The tournament
 * keeps reading the fixture's shared clock, so a test moves time by setting clock->now and asking
 * the same object again.
 */
#include "metagame/model/leagues/tournament.h"

#include <gtest/gtest.h>

#include "../clock_at.h"
#include "engine/core/json.h"
#include "metagame/model/leagues/metagame_leagues_config.h"

namespace metagame {
namespace {

struct TournamentTest : ::testing::Test {
  TournamentTest() {
    // The events config expects its document under a "content" member, while the tours config
    // takes the parsed file as it is.
    events.UpdateConfig(json::Object({{"content", json::ParseFile("content/metagame/events.json")}}));
    tours.UpdateConfig(json::ParseFile("content/metagame/tours.json"));
  }
  Tournament Make(const char* leagues) {
    // The final is listed before the round that precedes it in time. FirstRound must still return
    // the earlier one, which is the round that carries the qualification percentages.
    json::Value data = json::Parse(R"({"id": "t", "tournamentPaymentType": "hard", "metadata": {},
      "footballTournament": {"goalScoreMultiplier": 3}, "rounds": [
        {"type": "final", "startDate": "2023-11-15T10:00:00Z", "endDate": "2023-11-15T20:00:00Z",
         "limitDate": "2023-11-15T21:00:00Z", "spec": {"maxMatches": 5}},
        {"startDate": "2023-11-14T10:00:00Z", "endDate": "2023-11-14T20:00:00Z",
         "limitDate": "2023-11-14T21:00:00Z", "spec": {"qualifiedPercentage": 0.2,
         "qualifiedPercentagePerLeague": {"master": 0.1}}}]})");
    data.Set("leagues", json::Parse(leagues));
    return Tournament::Read(data, clock, events);
  }
  TournamentEntrant Entrant(const char* league, const char* tour) const {
    return {league, tours.GetTourById(tour), events, tours};
  }

  MetagameEventsConfig events;
  MetagameTourConfigs tours;
  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(0);
};

TEST_F(TournamentTest, RunsThroughItsRounds) {
  const Tournament tournament = Make("[]");
  EXPECT_EQ(tournament.NameKey, "default_tournament");
  EXPECT_EQ(tournament.FootballGameplay->GoalScoreMultiplier, 3);
  EXPECT_EQ(tournament.TournamentPaymentType, MatchPaymentMethod::HardCurrency);
  // A league with its own entry in qualifiedPercentagePerLeague uses that value. Another league,
  // such as junior, falls back to the round's general 0.2.
  EXPECT_FLOAT_EQ(tournament.FirstRound()->GetQualifiedPercentage("master"), 0.1f);
  EXPECT_FLOAT_EQ(tournament.FirstRound()->GetQualifiedPercentage("junior"), 0.2f);
  // An hour before the start gives 3600 seconds to open, and an hour before the end gives 3600 to
  // close; outside those phases the times are empty. Registration stays closed between the rounds
  // and during the final. One second after the final's endDate the state is Finished, although its
  // limitDate is an hour away.
  const struct {
    const char* now;
    TournamentState state;
    std::optional<int64_t> opens, closes;
  } cases[] = {
      {"2023-11-14T09:00:00Z", TournamentState::Teaser, 3600, {}},
      {"2023-11-14T19:00:00Z", TournamentState::OpenForRegistration, {}, 3600},
      {"2023-11-14T20:30:00Z", TournamentState::ClosedForRegistration, {}, {}},
      {"2023-11-15T15:00:00Z", TournamentState::ClosedForRegistration, {}, {}},
      {"2023-11-15T20:00:01Z", TournamentState::Finished, {}, {}},
  };
  for (const auto& [now, state, opens, closes] : cases) {
    clock->now = core::DateTime::Parse(now)->UnixSeconds();
    EXPECT_EQ(tournament.State(), state) << now;
    EXPECT_EQ(tournament.TimeToOpenRegistration(), opens) << now;
    EXPECT_EQ(tournament.TimeToCloseRegistration(), closes) << now;
  }
  // A default tournament has no schedule to derive a state from, so asking for one throws.
  EXPECT_THROW(Tournament().State(), core::InvalidOperation);
}

// Rewards inside a rank range fall evenly from maxReward to minReward. For ranks 1 to 10 and 1000
// to 100 coins, a rank costs 900 / 9 = 100, so rank 4 gets 1000 - 3 * 100 = 700.
TEST_F(TournamentTest, BetterRanksGetMore) {
  const Tournament tournament = Make(R"([{"type": "rookie", "rewardByRound": {"nothing": [], "Final": [
    {"startRank": 20, "endRank": 20, "maxReward": {"softCurrency": 50}},
    {"startRank": 1, "endRank": 10, "bagType": "king",
     "maxReward": {"softCurrency": 1000, "items": {"epic": 10}, "playerTitle": "champion"},
     "minReward": {"softCurrency": 100, "items": {"epic": 1, "rare": 5}}}]}}])");
  const TournamentLeague& league = tournament.Leagues[0];
  const auto reward = [&](int32_t rank) { return league.GetReward(rank, TournamentRoundType::Final); };
  // Rank 0 is treated like rank 1. Rank 15 lies between the two ranges and gets the next one's 50,
  // and rank 21, past the last range, gets that range's 50 too. The ranges are listed out of order
  // in the JSON, so the lookup can't depend on their order there.
  const std::map<int32_t, int32_t> coins = {{0, 1000}, {1, 1000}, {4, 700}, {10, 100}, {15, 50}, {21, 50}};
  for (const auto& [rank, expected] : coins) EXPECT_EQ(reward(rank).SoftCurrency, expected) << rank;
  // The title isn't scaled: even the last rank of the range gets it, although minReward has none.
  EXPECT_EQ(reward(10).PlayerTitle, "champion");
  EXPECT_EQ(reward(4).BagType, "king");
  EXPECT_EQ(reward(4).GetItemAmount(ItemRarity::EPIC), 7);
  // Epic items go from 10 to 1, so rank 4 gets 7. The "rare" amount, which stands in minReward
  // alone, adds nothing to the total here.
  EXPECT_EQ(reward(4).TotalItems(), 7);
  EXPECT_EQ(league.GetRounds(), std::vector{TournamentRoundType::Final});
  EXPECT_EQ(league.GetMaxRank(TournamentRoundType::Final), 20);
  EXPECT_THROW(league.GetReward(1, TournamentRoundType::Qualification), core::OutOfRange);
}

TEST_F(TournamentTest, AnotherTryCostsMoreEachTime) {
  const Tournament tournament = Make(R"([
    {"burnCost": {"base": 100, "multiplier": 1.5}},
    {"burnCost": {"base": 100, "multiplier": 1.5, "valuesByMatchSlot": {"1": [10, 20, 30], "5": []}}}])");
  const auto& formula = *tournament.Leagues[0].TryAgainCost;
  const auto& table = *tournament.Leagues[1].TryAgainCost;
  // The second argument is the exponent: 100 * 1.5^2 = 225. A result too large for int32_t stops
  // at its maximum instead of wrapping.
  EXPECT_EQ(formula.CalculateMatchCostByMatchSlot(3, 2), 225);
  EXPECT_EQ(formula.CalculateMatchCostByMatchSlot(3, 1000), std::numeric_limits<int32_t>::max());
  // Slot 3 has no list of its own and uses that of slot 1, the nearest lower one; index 5 is past
  // its end, so the last value, 30, counts. Slot 0 lies below the listed slots and slot 5 has an
  // empty list, so both go back to the formula: 150 and 100.
  EXPECT_EQ(table.CalculateMatchCostByMatchSlot(3, 5), 30);
  EXPECT_EQ(table.CalculateMatchCostByMatchSlot(0, 1), 150);
  EXPECT_EQ(table.CalculateMatchCostByMatchSlot(5, 0), 100);
}

TEST_F(TournamentTest, PlayersEnterWhatTheirLeagueAndTourAllow) {
  // Only the junior league lists this booster, which decides the two energy drink checks at the
  // end.
  const char* energyDrink = R"("allowedBoosters": ["80bfff08-a660-4aca-9287-5eb0b7ad3f96"])";
  const Tournament tournament = Make((std::string(R"([{"type": "rookie", "name": "r"},
    {"type": "junior", "name": "j", )") +
                                      energyDrink + R"(},
    {"type": "challenger", "name": "c", "signUpMinLeagueGroup": "junior", "signUpMaxLeagueGroup": "challenger"},
    {"type": "master", "name": "m", "entryBlocked": true}])")
                                         .c_str());
  // A league without sign-up bounds accepts the whole span from rookie to master.
  EXPECT_EQ(tournament.Leagues[0].SignUpAllowedLeagueRange.Min, "rookie");
  EXPECT_EQ(tournament.Leagues[0].SignUpAllowedLeagueRange.Max, "master");
  // A recommendation counts only if the player may enter that league. For master1, challenger is
  // refused because its range ends at challenger, and master is blocked, so junior is suggested
  // with or without the recommendation.
  const struct {
    const char *league, *tour, *recommended, *suggested;
  } cases[] = {
      {"rookie2", "Tour3", "", "rookie"},  // the player's league, though the tour allows a higher one
      {"rookie2", "Tour4", "", "junior"},  // the tour is too high for rookies: the lowest other league
      {"junior1", "Tour4", "", "challenger"}, {"junior1", "Tour4", "junior", "junior"},
      {"master1", "Tour4", "", "junior"},     {"master1", "Tour4", "challenger", "junior"},
  };
  for (const auto& [league, tour, recommended, suggested] : cases)
    EXPECT_EQ(tournament.GetSuggestedLeague(Entrant(league, tour), recommended)->Type, suggested)
        << league << " " << tour << " " << recommended;
  EXPECT_EQ(tournament.GetMinimumEnergyDrinkLeague()->Type, "junior");
  EXPECT_FALSE(tournament.IsEnergyDrinkAvailableOnAllLeagues());
  EXPECT_EQ(Tournament().GetSuggestedLeague(Entrant("rookie1", "Tour1")), nullptr);
}

}  // namespace
}  // namespace metagame
