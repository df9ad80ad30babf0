/*
 * Checks the state that a tournament reports over time, the bracket updates that come in during a
 * round, the metadata of sign-ups and the score cards. The fixture builds a tournament of two
 * rounds at fixed dates around a clock that the tests set by hand, so the clock's time and the
 * brackets passed to Make decide what is expected. The last two tests work on metadata and cards
 * alone and use neither.
 */
#include "metagame/model/leagues/player_tournament.h"

#include <gtest/gtest.h>

#include "../clock_at.h"
#include "metagame/model/leagues/metagame_leagues_config.h"

namespace metagame {
namespace {

struct PlayerTournamentTest : ::testing::Test {
  // Creates a tournament with rounds from second 1000 to 2000 and from 3000 to 4000. Results are settled 100
  // seconds later.
  PlayerTournament Make(const char* brackets, const char* rewardRounds = "{}") {
    const auto round = [](const char* type, int64_t start) {
      const auto date = [](int64_t at) {
        // The K writes the time zone into the text, so the date is read back as the same instant.
        return core::DateTime::FromUnixSeconds(at).Format("yyyy-MM-ddTHH:mm:ssK");
      };
      return json::Object({{"type", type},
                           {"startDate", date(start)},
                           {"endDate", date(start + 1000)},
                           {"limitDate", date(start + 1100)},
                           {"spec", json::Object({{"maxMatches", 3}})}});
    };
    // Has the same type as the player's "league" below, so these are the reward rounds of the
    // player's own league.
    const json::Value league =
        json::Object({{"type", "rookie"}, {"rewardByRound", json::Parse(rewardRounds)}});
    return {json::Object(
                {{"tournament",
                  json::Object({{"id", "t"},
                                {"rounds", json::Array({round("qualification", 1000), round("final", 3000)})},
                                {"leagues", json::Array({league})}})},
                 {"league", "rookie"},
                 {"metadata", json::Object({{"teamId", "1"}})},
                 {"brackets", json::Parse(brackets)}}),
            "me", clock, MetagameEventsConfig()};
  }
  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(0);
};

TEST_F(PlayerTournamentTest, TellsHowThePlayerStands) {
  using enum PlayerTournamentState;
  // Gives ranks 1 to 9 of the qualification a reward; cases with "{}" have no reward to claim for
  // that round.
  const char* rewards = R"({"qualification": [{"startRank": 1, "endRank": 9}]})";
  // Dates are exclusive at the start: at 1000 the round hasn't begun, at 1001 it has. 2050 lies
  // between the end of the round at 2000 and its limit at 2100, so results are still pending even
  // if the bracket has them. From 2101 on, the bracket decides.
  const struct {
    int64_t now;
    const char *brackets, *rewards;
    // After the first round, a second bracket means that the player is in the final. Without it a
    // settled first bracket means disqualified, unless a reward is still to be claimed.
    PlayerTournamentState state;
    // Set only while a reward is waiting: once the first bracket is claimed, the player just waits
    // for the final to start.
    RoundEndState claim;
  } cases[] = {
      {1000, "[{}]", "{}", WaitingToStart, RoundEndState::None},
      {1001, "[{}]", "{}", Qualify, RoundEndState::None},
      {2050, R"([{"promoted": true}])", rewards, WaitingResults, RoundEndState::None},
      {2101, "[{}]", "{}", WaitingResults, RoundEndState::None},
      {2101, R"([{"promoted": true}])", "{}", Disqualified, RoundEndState::None},
      {2101, R"([{"promoted": true}])", rewards, WaitingResults, RoundEndState::Disqualified},
      {2101, R"([{"promoted": true}, {}])", rewards, WaitingResults, RoundEndState::Qualified},
      {2101, R"([{"promoted": true, "claimed": true}, {}])", rewards, WaitingToStart, RoundEndState::None},
      {3001, "[{}, {}]", "{}", Final, RoundEndState::None},
      {3001, R"([{}, {"claimable": true}])", "{}", Claim, RoundEndState::None},
      {4101, R"([{}, {"claimable": true}])", "{}", WaitingResults, RoundEndState::Final},
      {4101, R"([{}, {"claimed": true}])", "{}", Finished, RoundEndState::None},
  };
  for (const auto& [now, brackets, rewards, state, claim] : cases) {
    // Must be set before the tournament is made and asked, as the fixture's clock keeps the time
    // of the previous case.
    clock->now = now;
    const PlayerTournament tournament = Make(brackets, rewards);
    EXPECT_EQ(tournament.State(), state) << now << brackets;
    EXPECT_EQ(tournament.GetRoundEndStateForClaim(), claim) << now << brackets;
  }
  // A tournament without brackets can be made, but it has no state. More brackets than its two
  // rounds are refused at once.
  EXPECT_THROW(Make("[]").State(), core::InvalidOperation);
  EXPECT_THROW(Make("[{}, {}, {}]"), core::OutOfRange);
}

TEST_F(PlayerTournamentTest, StandingsArriveLater) {
  clock->now = 1500;
  PlayerTournament tournament = Make(R"([{"bracketId": "b", "qualificationSize": 2}])");
  // The metadata puts the player in team 1, so the opponents are team 0.
  EXPECT_EQ(tournament.GetOpponentTeamID(), 0);
  // This reference is used after each update below, so updates have to change the bracket in place
  // and not replace it.
  const TournamentBracket& bracket = tournament.LastBracket();
  // The bracket has no players yet, but the player's entry can still be read and has no matches.
  EXPECT_EQ(bracket.PlayerEntry().TotalMatches, 0);
  int updates = 0;
  const auto connection = tournament.LastBracket().Updated.Add([&] { ++updates; });
  const auto update = [&](int32_t rank, int32_t matches) {
    return tournament.UpdateBracket(json::Object(
        {{"bracket",
          json::Object(
              {{"bracketId", "b"},
               {"lastMatchResult", json::Parse(R"({"player": {"score": 7}, "opponent": {}})")},
               {"players", json::Array({json::Object(
                               {{"publicId", "me"}, {"rank", rank}, {"totalMatches", matches}})})}})}}));
  };
  EXPECT_TRUE(update(5, 2));
  // With false it is the match to play next, 2 + 1 = 3; with true, the one last played.
  EXPECT_EQ(bracket.MatchNumber(false), 3);
  EXPECT_EQ(bracket.MatchNumber(true), 2);
  EXPECT_TRUE(tournament.HasMatchesAvailable());
  EXPECT_TRUE(update(2, 3));
  // 3 + 1 would be 4, but the number stops at the round's maximum of 3 matches.
  EXPECT_EQ(bracket.MatchNumber(false), 3);
  EXPECT_FALSE(tournament.HasMatchesAvailable());
  // The rank from the earlier update moves here when a new one arrives.
  EXPECT_EQ(bracket.PreviousPlayerPosition, 5);
  EXPECT_EQ(bracket.CurrentPlayerPosition, 2);
  // The opponent has no score in the answer, and 7 still counts as a win against that.
  EXPECT_TRUE(bracket.LastMatchResult->IsWinMatch());
  EXPECT_EQ(bracket.QualificationZoneSize, 2);  // only changed when the whole bracket is loaded
  EXPECT_EQ(updates, 2);
  // An update for another bracket is turned down by the return value, without an exception.
  EXPECT_FALSE(tournament.UpdateBracket(json::Parse(R"({"bracket": {"bracketId": "other"}})")));
}

TEST_F(PlayerTournamentTest, DuplicateSignUpMetadataIsRefused) {
  PlayerTournamentMetadata metadata;
  metadata.Concat({json::Object({{"teamId", 1}})});
  // "more" would be new, yet it mustn't be kept either: a refused object leaves the values as they
  // were.
  EXPECT_THROW(metadata.Concat({json::Object({{"more", 1}, {"teamId", 0}})}), core::DuplicateKey);
  EXPECT_EQ(metadata.Values, json::Object({{"teamId", 1}}));
}

TEST_F(PlayerTournamentTest, TheLowestScoreIsTheOneToBeat) {
  // Each pair holds the player's score and then the opponent's: 10 + 10 + 12 = 32 and 3 + 5 + 0 =
  // 8. The first two matches tie at 10, and the index names the second of them.
  const auto card = TournamentRoundScoreCard::Read(
      json::Parse(R"({"Type": 1, "scoreByMatch": [[10, 3], [10, 5], [12, 0]]})"));
  EXPECT_EQ(card.RoundType, TournamentRoundType::Final);
  EXPECT_EQ(card.TotalScore, 32);
  EXPECT_EQ(card.OpponentTotalScore, 8);
  EXPECT_EQ(card.LowestScoreIndex, 1);
  EXPECT_EQ(TournamentRoundScoreCard::Read(json::Object()).RoundType, TournamentRoundType::None);
  const TournamentScoreCard all{{card}};
  EXPECT_EQ(all.GetRound(TournamentRoundType::Final).TotalScore, 32);
  // A round without a card gives an empty one instead of an error.
  EXPECT_TRUE(all.GetRound(TournamentRoundType::Qualification).Scores.empty());
}

}  // namespace
}  // namespace metagame
