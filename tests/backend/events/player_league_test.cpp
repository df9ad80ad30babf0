#include "backend/events/player_league.h"

#include "backend/matches/matchmaker.h"
#include "backend/wallet.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"

namespace backend {

class PlayerLeagueTest : public metagame::OnlineTest {
 protected:
  PlayerLeagueTest() { StartBackend(); }
  json::Value Ask(const metagame::OnlinePlayer& who, const std::string& route,
                  const json::Value& wish = json::Object()) {
    return Wait(who.queue->RequestOffQueueAsync("metagame." + route, wish));
  }
  json::Value LeagueOf(const metagame::OnlinePlayer& who) {
    return Ask(who, "playerHandler.getPlayer")["player"]["league"];
  }
};

TEST_F(PlayerLeagueTest, ActivePlayersRiseAndGetBagsAtTheEndOfTheWeek) {
  const metagame::OnlinePlayer ann(*backend), ben(*backend);
  Services& services = backend->GetServices();
  const json::Value first = LeagueOf(ann);
  EXPECT_EQ(first["type"], "beginner");
  EXPECT_EQ(LeagueOf(ben)["leaderboardId"], first["leaderboardId"]);
  const auto earn = [&](int64_t points) {
    services.Change([&] {
      PlayerLeague(*services.players.Find(ann.id), services).AddPoints(points);
      return true;
    });
  };
  earn(1000);
  EXPECT_EQ(LeagueOf(ann)["rank"], 1);
  EXPECT_EQ(Ask(ann, "leagueHandler.changeLeague")["playerLeague"], LeagueOf(ann)) << "not before its time";

  services.clock.Move(7 * 86400);
  for (int match = 0; match < 2; ++match) earn(30);  // before home has shown the league's change
  const json::Value change = Ask(ann, "leagueHandler.changeLeague");
  EXPECT_EQ(change["players"].Size(), 50);
  EXPECT_EQ(change["players"][0]["publicId"], ann.id);
  EXPECT_EQ(change["players"][0]["earnings"], 1000);
  EXPECT_EQ(change["playerLeague"]["type"], "rookie1");
  ASSERT_EQ(change["pendingChests"].Size(), 1);
  EXPECT_EQ(change["pendingChests"][0]["subType"], "platinum");
  EXPECT_EQ(Ask(ann, "leagueHandler.changeLeague")["pendingChests"].Size(), 1) << "once";
  EXPECT_EQ(ann.account->data["league"]["earnings"], 60);

  services.clock.Move(7 * 86400);
  Ask(ann, "leagueHandler.changeLeague");
  // Ann's points still count in the old league, although she has moved up. Players who haven't played get
  // nothing, and stay in the first league, below which there is none.
  const json::Value others = Ask(ben, "leagueHandler.changeLeague");
  EXPECT_EQ(others["players"][0]["publicId"], ann.id);
  EXPECT_EQ(others["playerLeague"]["type"], "beginner");
  EXPECT_EQ(others["pendingChests"].Size(), 0);
}

// When the back end starts, it deletes old rows of `groups`, even if their players may still come back.
TEST_F(PlayerLeagueTest, PlayersWhoReturnAfterMonthsStillFindTheirOldTable) {
  const metagame::OnlinePlayer ann(*backend);
  Services& services = backend->GetServices();
  services.Change([&] {
    PlayerLeague(*services.players.Find(ann.id), services).AddPoints(2);
    return true;
  });
  services.clock.Move(120 * 86400);
  services.database.Run("DELETE FROM groups");
  EXPECT_EQ(LeagueOf(ann)["rank"], 48);
  const json::Value change = Ask(ann, "leagueHandler.changeLeague");
  EXPECT_EQ(change["players"].Size(), 50);
  EXPECT_EQ(change["players"][47]["publicId"], ann.id);
  EXPECT_EQ(change["players"][47]["earnings"], 2);
  EXPECT_EQ(change["playerLeague"]["type"], "beginner");
}

TEST_F(PlayerLeagueTest, RivalsAreEquallyStrongHoweverManyPeopleShareALeague) {
  Services& services = backend->GetServices();
  const json::Value league = json::Object({{"type", "rookie1"},
                                           {"leaderboardId", "shared"},
                                           {"week", FindEvent(services, "player_league").number},
                                           {"earnings", 360}});
  services.clock.Move(7 * 86400);            // the week is over, so nobody gets more points
  std::map<std::string, json::Value> alone;  // the rivals whom a single player meets, by id
  for (int people = 1; people < 50; ++people) {
    const std::string id = services.Change([&] {
      Player& player = services.players.Create().player;
      player.data.Set("league", league);
      return player.id;
    });
    const json::Value table = PlayerLeague(*services.players.Find(id), services).Ranking()["players"];
    ASSERT_EQ(table.Size(), 50);
    int better = 0;
    for (const json::Value& row : table.Items()) {
      if (!Population::FindInhabitant(row["publicId"].Text())) continue;
      if (people == 1) alone[row["publicId"].Text()] = row["earnings"];
      EXPECT_EQ(alone[row["publicId"].Text()], row["earnings"]);
      if (row["earnings"].Int() > 360) ++better;
    }
    EXPECT_NEAR(better, (50 - people) * 22 / 49.0, 1.5) << people;
  }
}

// The profiles of computed players name their league.
TEST_F(PlayerLeagueTest, RivalsPlayInTheirOwnLeague) {
  Services& services = backend->GetServices();
  Player& player = services.players.Create().player;
  const auto& leagues = services.documents.Configs().LeaguesConfig->LeaguesInfo();
  for (const metagame::LeagueInfoHolder& league : leagues) {
    player.data.Set("league", json::Object({{"type", league.Type}, {"earnings", 0}}));
    const json::Value table = PlayerLeague(player, services).Ranking()["players"];
    std::set<std::string> ids;
    int strangers = 0;
    for (const json::Value& row : table.Items()) {
      EXPECT_TRUE(ids.insert(row["publicId"].Text()).second);
      const auto number = Population::FindInhabitant(row["publicId"].Text());
      strangers += number && PlayerLeague::TypeOf(*number, services) != league.Type;
    }
    // The second highest league has fewer players of its own than places.
    EXPECT_LE(strangers, &league == &leagues.back() - 1 ? 18 : 0) << league.Type;
  }
}

TEST_F(PlayerLeagueTest, PeopleStandAmongThePopulationByTheirTrophies) {
  const metagame::OnlinePlayer ann(*backend), ben(*backend);
  Wallet(*ann.account).Add("trophies", 412);
  const auto rank = [&](const std::string& route, const json::Value& wish = json::Object()) {
    return Ask(ann, route, wish);
  };
  const json::Value top = rank("rankingHandler.getTopnGlobal");
  EXPECT_EQ(top["players"].Size(), 100);
  EXPECT_EQ(top["players"][0]["trophies"], 9000);
  EXPECT_NEAR(top["self"]["rank"].Int(), 12'710, 10);
  const json::Value around = rank("rankingHandler.getPlayersAroundPlayerGlobal")["players"];
  EXPECT_EQ(around.Size(), 11);
  EXPECT_EQ(around[5]["publicId"], ann.id);
  EXPECT_EQ(around[5]["status"], "online");

  // Computed players who lead a character's leaderboard also play their matches with that character.
  const json::Value ofCharacter = json::Object({{"characterId", "53172691-7421-4652-81ea-b91be4bd8fe5"}});
  const json::Value best = rank("leaderboardHandler.getCharacterTopn", ofCharacter)["players"];
  for (const json::Value& row : best.Items()) {
    const auto number = Population::FindInhabitant(row["publicId"].Text());
    if (!number) continue;
    const Population& population = backend->GetServices().population;
    const auto inhabitant = population.At(*number);
    EXPECT_EQ(inhabitant.country, "ES");
    EXPECT_EQ(population.DeckOf(inhabitant).at(0).id, ofCharacter["characterId"].Text());
  }
}

}  // namespace backend
