#include "backend/clubs/club_contest.h"
#include "backend/events/player_league.h"
#include "backend/events/tournaments.h"
#include "backend/matches/match_results.h"
#include "backend/wallet.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"
#include "request_test.h"

namespace backend {
namespace {

constexpr int64_t kDay = 86'400;

// Players live for months with the same database, on a clock that the test moves. RUDARA_SEED changes how they
// play.
struct MonthsTest : testing::RequestTest {
  MonthsTest() { MoveTo(start); }

  int64_t Now() const { return services->clock.Now(); }
  void MoveTo(int64_t time) const { services->clock.Move(time - Now()); }

  void Restart() {
    const int64_t now = Now();
    // The database dates groups by the machine's clock, for which no time has passed.
    services->database.Run("UPDATE groups SET changed = changed - ?",
                           {now - std::exchange(lastRestart, now)});
    Start();
    services->random.Seed(random.Next());
    MoveTo(now);
  }

  std::string Create(const char* league) {
    return services->Change([&] {
      Player& player = services->players.Create().player;
      player.data.Set("league", json::Object({{"type", league}, {"earnings", 0}}));
      for (const char* currency : {"softCurrency", "hardCurrency"}) Wallet(player).Add(currency, 1'000'000);
      return player.id;
    });
  }

  // Founds a club with divisions above and below its own.
  json::Value Found(const std::string& owner) {
    As(owner);
    json::Value club = CreateClub("Club " + owner.substr(0, 8));
    const std::string& id = club.At("clubId").Text();
    json::Value file = services->clubs.Find(id);
    file.Set("division", "junior2");
    services->clubs.Set(id, file);
    return club;
  }

  // Sends those requests of a starting game that may give the player something.
  void Load() {
    services->Change([&] {
      for (const char* route :
           {"playerHandler.authenticate", "playerHandler.getPlayer", "leagueHandler.changeLeague",
            "clubHandler.getPlayerClub", "eventsHandler.getPlayerTournament",
            "bullseyeHandler.getPlayerBullseye", "playerTokensHandler.getPlayerTokens",
            "seasonHandler.getSeasons", "gemStoreHandler.getPlayerStore"})
        EXPECT_TRUE(Ask(std::string("metagame.") + route).IsObject()) << route;
      return true;
    });
  }

  // The player starts the game, plays a match, and wins points for their club.
  void Visit(const std::string& id) {
    Player& player = As(id);
    Load();
    Ask("metagame.clubLeagueHandler.getCycleStatus");  // refused to players without a club
    for (const auto& [currency, amount] : player.data["balances"].Members())
      EXPECT_GE(amount.Int(), 0) << currency;
    for (const auto& [item, card] : player.data["inventory"]["items"].Members())
      EXPECT_GE(card["quantity"].Int(), 0) << item;
    const json::Value table = PlayerLeague(player, *services).Ranking()["players"];
    const int64_t rank = PlayerLeague(player, *services).Answer()["rank"].Int();
    EXPECT_TRUE(rank >= 1 && rank <= static_cast<int64_t>(table.Size())) << rank;

    const auto owned = [&] {
      return json::Array(
          {player.data["balances"], player.data["chests"]["pendingChests"], player.data["inventory"]});
    };
    const json::Value before = owned();
    Load();
    EXPECT_EQ(owned(), before) << "something was given twice";

    protos::MatchEndedArg match;
    match.set_matchid(std::to_string(++matches));
    (random.Next() % 2 ? match.add_winnerteam() : match.add_loserteam())->set_publicid(id);
    RecordMatch(*services, match);
    const ContestWeek week = ContestWeek::At(Now());
    services->Change([&] {
      if (const auto club = Clubs(*services).Of(player))
        ClubContest(*services, week.kind, *club)
            .Add(id, random.Next() % (week.kind == ContestKind::League ? 600 : 200));
      return true;
    });
  }

  // Wins all matches of the cup that can be played now. Returns true if they were the final's.
  bool PlayCup(const std::string& id) {
    const std::string league = PlayerLeague(As(id), *services).EventLeague();
    Ask("metagame.eventsHandler.tournamentSignUp", json::Object({{"league", league}}));
    return services->Change([&] {
      Tournaments cup(*services, As(id));
      const int32_t left = cup.HasSignedUp() ? cup.CountMatchesLeft() : 0;
      for (int32_t match = 0; match < left; ++match) {
        cup.BeginMatch(false);
        cup.EndMatch({.Player = {{"", 7}}, .Opponent = {{"", 0}}});
      }
      return left > 0 && cup.Answer()["signedTournament"]["brackets"].Size() == 2;
    });
  }

  const int64_t start = ContestWeek::Next(ContestKind::League, services->clock.Now() + kDay).start;
  const char* const seed = std::getenv("RUDARA_SEED");
  core::SeededRandom random{seed ? std::atoi(seed) : 1};
  int64_t lastRestart = start;
  int32_t matches = 0;
};

TEST_F(MonthsTest, NobodyLosesWhatTheyHaveReached) {
  const std::string daily = Create("rookie1"), weekly = Create("rookie1"), stranger = Create("rookie1"),
                    cups = Create("junior1"), rare = Create("beginner");
  const json::Value club = Found(daily);
  const std::string clubId = club["clubId"].Text();
  const auto contest = [&](ContestKind kind) {
    return ClubContest(*services, kind, Clubs(*services).At(clubId));
  };
  As(weekly);
  ASSERT_EQ(Ask("metagame.clubHandler.applyForMembership", club)["approved"], true);

  std::string rival;     // the only member of another club in the same group
  int32_t lastRank = 0;  // the club's, as its members read it on Sunday
  std::string nextDivision;
  int cupsReturn = -1;  // the day on which `cups` comes back; below 0: they haven't been away yet
  for (int day = 0; day < 250 && !HasFailure(); ++day) {
    SCOPED_TRACE("day " + std::to_string(day));
    const int64_t midnight = start + day * kDay;
    const ContestWeek week = ContestWeek::At(midnight);
    const bool isMonday = day % 7 == 0, isSunday = day % 7 == 6;
    if (day % 30 == 29) Restart();

    if (isMonday && !rival.empty()) {
      MoveTo(midnight + 60);
      As(std::exchange(rival, ""));
      Ask("metagame.clubHandler.removeMember", json::Object({{"memberPublicId", session.playerId}}));
      As(stranger);
      if (day % 28 == 7) Ask("metagame.clubHandler.getClub", club);
    }

    MoveTo(midnight + kDay / 2);
    Visit(daily);
    if (isMonday && day > 0) {
      EXPECT_EQ(json::ToText(Ask("metagame.clubHandler.getPlayerClub")["league"]["division"]), nextDivision);
      const bool wasLeague = week.kind == ContestKind::Slam;
      EXPECT_EQ(contest(wasLeague ? ContestKind::League : ContestKind::Slam).LastResult()->rank, lastRank);
    }
    if (day % 7 >= 5) Visit(weekly);
    if (day % 4 == 0 && (day < 60 || day >= 180)) Visit(rare);
    if (isMonday && week.kind == ContestKind::League) {
      rival = Create("rookie1");
      Found(rival);
      Visit(rival);
    }
    if (day >= cupsReturn) {
      Visit(cups);
      const json::Value prize =
          Ask("metagame.eventsHandler.claimTournamentReward", json::Object({{"round", 1}}));
      if (day == cupsReturn) {
        EXPECT_GE(prize["reward"]["softCurrency"].Int(), 1000) << "they had won all matches";
      }
      if (PlayCup(cups) && cupsReturn < 0 && day > 20) cupsReturn = day + 120;
    }

    if (isSunday) {
      MoveTo(week.End() - 1);
      const ClubContest last = contest(week.kind);
      lastRank = last.RowOf(clubId).rank;
      const int32_t step = last.DivisionStepAt(lastRank, static_cast<int32_t>(last.Standings().size()));
      const auto& divisions = services->documents.Configs().ClubLeagueConfig->OrderedLeagues;
      nextDivision =
          std::ranges::find(divisions, last.Division(), &metagame::ClubLeagueDivisionSpec::Division)[step]
              .Division;
    }
  }
}

}  // namespace
}  // namespace backend
