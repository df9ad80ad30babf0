/*
 * Checks how an answer with league points turns into table rows of text keys, parameters and
 * points, and which sprites a league type gets. The first test extends one JSON answer step by
 * step: trophy bounds alone give no tables, a points spec gives tour rows by match, and a flag
 * then switches these rows to trophy ranges.
 */
#include "metagame/model/leagues/league_points.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/leagues/league_utils.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {

TEST(LeaguePointsTest, TourRowsAreByTourOrByTrophies) {
  const auto configs = MetagameConfigCollection::Offline();
  const auto read = [&](const json::Value& answer) {
    return LeaguePointsTables::Read(answer, *configs.TourConfig, *configs.ClubSlamConfig);
  };
  json::Value answer = json::Parse(R"({"leaguePointsByCharacterTrophies": [
      {"trophiesUpperBound": 100, "leaguePoints": 1}, {"trophiesUpperBound": 1300, "leaguePoints": 2},
      {"trophiesUpperBound": 1500, "leaguePoints": 3}]})");
  EXPECT_FALSE(read(answer));
  answer.Set("leaguePointsSpec",
             json::Parse(R"({"tour": [{"matchDescriptor": "Tour2", "winner": 5, "loser": 1},
                {"matchDescriptor": "GrandTour", "winner": 8, "loser": 1}],
      "tournament": [{"matchDescriptor": "rookie", "winner": 9, "loser": 0}],
      "clubSlam": [{"matchDescriptor": "junior2", "winner": 7, "loser": 3}]})"));
  const auto tables = read(answer);
  ASSERT_EQ(tables->TourMatchInfo.size(), 2);
  // The number in "Tour2" becomes the parameter of a common text, whereas the grand tour has a key
  // of its own.
  EXPECT_EQ(tables->TourMatchInfo[0].ExtraParams, std::vector<std::string>{"2"});
  EXPECT_EQ(tables->TourMatchInfo[1].Key, "grand_tour");
  EXPECT_EQ(tables->TournamentMatchInfo[0].Key, "league_rookie_name");
  EXPECT_EQ(tables->ClubSlamMatchInfo[0].LoserPoints, 3);

  answer.Set("useLeaguePointsByCharacterTrophies", true);
  const auto rows = read(answer)->TourMatchInfo;
  ASSERT_EQ(rows.size(), 3);
  // Upper bounds are exclusive, so the second row runs from the previous bound, 100, to 1300 - 1,
  // written with a thousands separator.
  EXPECT_EQ(rows[1].ExtraParams, (std::vector<std::string>{"100", "1,299"}));
  // The last row is open at the top: it starts at the previous bound, and its own bound of 1500
  // isn't shown.
  EXPECT_EQ(rows[2].Key, "range_num_x_or_more");
  EXPECT_EQ(rows[2].ExtraParams, std::vector<std::string>{"1,300"});
}

TEST(LeaguePointsTest, LeaguesLookLikeTheirLadder) {
  // The type must match as a whole: "master3" gets the beginner's sprites and not those of
  // "master2". "expert" shares the look of the challenger leagues.
  const struct {
    const char *type, *icon, *strips;
  } cases[] = {{"expert", "iconLeagueChallenger1", "leagueCardStripsChallenger"},
               {"master2", "iconLeagueMaster2", "leagueCardStripsMaster"},
               {"master3", "iconLeagueBeginner", "leagueCardStripsBeginner"},
               {"grandSlam", "iconLeagueGrandSlam", "leagueCardStripsGrandSlam"},
               {"Rookie", "iconLeagueBeginner", "leagueCardStripsBeginner"}};
  for (const auto& [type, icon, strips] : cases) {
    EXPECT_EQ(LeagueUtils::GetLeague(type).SpriteName, icon);
    EXPECT_EQ(LeagueUtils::GetLeague(type).StripsSpriteName, strips);
  }
}

}  // namespace metagame
