#include "backend/events/tournaments.h"

#include "backend/events/player_league.h"
#include "backend/matches/match_results.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/text.h"
#include "protos/match_ended.pb.h"

namespace backend {

struct TournamentsTest : core::EngineTest {
  TournamentsTest() {
    const auto content = core::Folders::Data() / "metagame";
    std::filesystem::copy(core::Folders::Content() / "metagame", content);
    documents = content;
    services = std::make_unique<Services>(core::Folders::Data() / "backend", content, "");
    event = FindEvent(*services, "tournament", 1);
    MoveTo(1);
    Create();
  }
  void Create() {
    id = services->Change([&] { return services->players.Create().player.id; });
    Player& player = Find();
    player.data.Set("league", json::Object({{"type", "junior1"}, {"earnings", 0}}));
    Wallet(player).Add("maxTrophies", 700);
  }
  Player& Find() const { return *services->players.Find(id); }
  Tournaments Of() const { return {*services, Find()}; }
  void MoveTo(int64_t hour) const { services->clock.Move(event.start + hour * 3600 - services->clock.Now()); }
  void SetBalance(const char* currency, int64_t amount) const {
    Wallet wallet(Find());
    wallet.Add(currency, amount - wallet.Balance(currency));
  }
  bool SignsUp(bool useGems) const {
    return services->Change([&] {
      try {
        Of().SignUp("junior", useGems, {});
        return true;
      } catch (const Refusal&) {
        return false;
      }
    });
  }
  void Win(int32_t matches) const {
    for (int32_t i = 0; i < matches; ++i)
      services->Change([&] {
        Of().BeginMatch(false);
        return Of().EndMatch({.Player = {{"", 7}}, .Opponent = {{"", 0}}});
      });
  }
  size_t RoundsReached() const { return Of().Answer()["signedTournament"]["brackets"].Size(); }

  std::filesystem::path documents;
  std::unique_ptr<Services> services;
  CalendarEvent event;
  std::string id;
};

TEST_F(TournamentsTest, GemsMakeUpForMissingCoinsAndAllIsPaidOnce) {
  SetBalance("softCurrency", 200);
  SetBalance("hardCurrency", 20);
  EXPECT_FALSE(SignsUp(/*useGems=*/false));
  EXPECT_EQ(Wallet(Find()).Balance("softCurrency"), 200);
  EXPECT_TRUE(SignsUp(/*useGems=*/true));
  const int64_t gems = Wallet(Find()).Balance("hardCurrency");
  EXPECT_LT(gems, 20);
  EXPECT_TRUE(SignsUp(/*useGems=*/true));  // repeated, as the answer may have been lost
  EXPECT_EQ(Wallet(Find()).Balance("softCurrency"), 0);
  EXPECT_EQ(Wallet(Find()).Balance("hardCurrency"), gems);
}

TEST_F(TournamentsTest, MatchesCostAndBringWhatTheirDocumentSays) {
  const auto file = documents / "tournaments.json";
  const json::Value rules =
      json::Parse(core::Replace(json::Write(json::ParseFile(file)), R"("junior",)",
                                R"("junior","matchRegistrationFee":50,"matchReward":80,)"));
  for (const char* const currency : {"softCurrency", "hardCurrency"}) {
    SCOPED_TRACE(currency);
    const bool isCoins = currency == std::string_view("softCurrency");
    json::Value changed = rules;
    changed.Set("tournamentPaymentType", currency);
    core::ReplaceFile(file, json::Write(changed));
    Create();
    SetBalance(isCoins ? "hardCurrency" : "softCurrency", 7);
    SetBalance(currency, 350);
    ASSERT_TRUE(SignsUp(false));
    // The currency of a tournament that has begun stays the same.
    core::ReplaceFile(file, json::Write(rules));
    const auto play = [&](const char* name, bool wins, bool isTryAgain) {
      protos::MatchEndedArg match;
      match.set_matchid(name);
      (wins ? match.add_winnerteam() : match.add_loserteam())->set_publicid(id);
      services->Change([&] { return Of().BeginMatch(isTryAgain); });
      return RecordMatch(*services, match, EndedMatchKind::Tournament).payload().players().at(id);
    };
    for (const bool wins : {true, false}) {
      const auto result = play(wins ? "won" : "lost", wins, false);
      EXPECT_EQ(isCoins ? result.softcurrencydelta() : result.hardcurrencydelta(), wins ? 80 : -50);
      EXPECT_EQ(isCoins ? result.softcurrency() : result.hardcurrency(), wins ? 80 : 30);
      EXPECT_EQ(isCoins ? result.hardcurrency() : result.softcurrency(), 7);
    }
    EXPECT_THROW(Of().CheckMatch(false), Refusal);

    SetBalance("softCurrency", 50);
    SetBalance("hardCurrency", 30);
    const auto again = play("won again", true, true);
    EXPECT_EQ(isCoins ? again.softcurrencydelta() : again.hardcurrencydelta(), 80);
    EXPECT_EQ(again.hardcurrency(), isCoins ? 20 : 100);
  }
}

TEST_F(TournamentsTest, AResultCountsThoughTheNextMatchHasBegun) {
  SetBalance("softCurrency", 300);
  SetBalance("hardCurrency", 30);
  ASSERT_TRUE(SignsUp(false));
  const auto begin = [&](const char* match, bool isTryAgain) {
    services->Change([&] {
      KeepTerms(Find(), match, Of().BeginMatch(isTryAgain).terms);
      return true;
    });
  };
  const auto end = [&](const char* name, int32_t points) {
    protos::MatchEndedArg match;
    match.set_matchid(name);
    match.set_winnerpoints(points);
    match.add_winnerteam()->set_publicid(id);
    RecordMatch(*services, match, EndedMatchKind::Tournament);
  };
  Win(1);
  begin("first", false);
  begin("again", true);
  end("first", 4);
  EXPECT_EQ(Wallet(Find()).Balance("hardCurrency"), 30);
  end("again", 6);
  EXPECT_EQ(Wallet(Find()).Balance("hardCurrency"), 20);
  const auto score = [&] { return Of().ScoreCard(id)[0]["scoreByMatch"]; };
  EXPECT_EQ(score().Size(), 2);

  begin("late", false);
  json::Value record = Find().data["tournament"];
  record.Set("event", record["event"].Int() + 1);  // the player has signed up for the next tournament
  Find().data.Set("tournament", record);
  end("late", 5);
  EXPECT_EQ(Find().data["tournament"]["rounds"], record["rounds"]);
}

TEST_F(TournamentsTest, ATourOfTheTurnMayBeFootball) {
  const auto file = documents / "tournaments.json";
  json::Value rules = json::ParseFile(file), tours = json::Array();
  for (json::Value tour : rules["tours"].Items()) {
    tour.Set("footballTournament", json::Object({{"GoalScoreMultiplier", 2}}));
    tours.Add(tour);
  }
  rules.Set("tours", tours);
  core::ReplaceFile(file, json::Write(rules));
  SetBalance("softCurrency", 300);
  ASSERT_TRUE(SignsUp(false));
  EXPECT_EQ(services->Change([&] { return Of().BeginMatch(false); }).pointsPerGoal, 2);
  const json::Value sent = Of().Answer()["signedTournament"]["tournament"]["footballTournament"];
  EXPECT_EQ(sent["GoalScoreMultiplier"], 2);
}

TEST_F(TournamentsTest, PlayersWithTooFewMatchesDontReachTheFinal) {
  SetBalance("softCurrency", 300);
  EXPECT_EQ(Of().CountMatchesLeft(), 5);
  ASSERT_TRUE(SignsUp(false));
  Win(5);
  EXPECT_EQ(Of().CountMatchesLeft(), 0);
  MoveTo(42);
  const auto file = documents / "tournaments.json";
  const json::Value rules = json::ParseFile(file);
  json::Value stricter = rules;
  for (const char* rule : {"minMatches", "matches"}) stricter.Set(rule, 6);
  core::ReplaceFile(file, json::Write(stricter));
  services->Change([] { return 0; });
  EXPECT_EQ(RoundsReached(), 1);
  core::ReplaceFile(file, json::Write(rules));
  services->Change([] { return 0; });
  EXPECT_EQ(services->Change([&] { return RoundsReached(); }), 2);
  core::ReplaceFile(file, json::Write(stricter));
  services->Change([] { return 0; });
  EXPECT_EQ(Of().ScoreCard(id).Size(), 2) << "whoever plays in the final stays there";
}

TEST_F(TournamentsTest, AllSeeTheSameStandingsThoughOperatorsChangeTheRules) {
  SetBalance("softCurrency", 300);
  ASSERT_TRUE(SignsUp(false));
  const auto loaded = services->documents.RetainVersion("", 0);  // as a game that keeps running does
  const auto file = documents / "tournaments.json";
  json::Value rules = json::ParseFile(file), leagues = json::Array();
  for (const json::Value& league : rules["leagues"].Items())
    if (league["type"] != json::Value("junior")) leagues.Add(league);
  rules.Set("leagues", leagues);
  rules.Set("qualified", 5);
  core::ReplaceFile(file, json::Write(rules));
  const json::Value standings = services->Change([&] { return Of().Bracket(""); });
  EXPECT_EQ(standings["qualificationSize"], 5);
  {
    const Documents::Reading reading(services->documents, *loaded);
    EXPECT_EQ(Of().Bracket(""), standings);
  }

  // The player goes on in the league that was removed.
  Win(4);
  protos::MatchEndedArg match;
  match.set_matchid("last");
  match.set_winnerpoints(7);
  match.add_winnerteam()->set_publicid(id);
  services->Change([&] { return Of().BeginMatch(false); });
  EXPECT_TRUE(
      RecordMatch(*services, match, EndedMatchKind::Tournament).payload().players().at(id).has_matchchest());
  MoveTo(42);
  EXPECT_EQ(services->Change([&] { return RoundsReached(); }), 2);
  MoveTo(68);
  const json::Value prize =
      services->Change([&] { return Of().Claim(metagame::TournamentRoundType::Final); });
  EXPECT_GT(prize["reward"]["softCurrency"].Int(), 0);
}

TEST_F(TournamentsTest, EachPlaceOfTheFinalHasItsPrizeThoughNoMatchWasPlayed) {
  SetBalance("softCurrency", 300);
  ASSERT_TRUE(SignsUp(false));
  Win(5);
  for (const int64_t hour : {42, 68}) {
    MoveTo(hour);
    services->Change([&] { return RoundsReached(); });
  }
  // Rules that operators save now apply to the next tournament.
  const auto file = documents / "tournaments.json";
  core::ReplaceFile(
      file, core::Replace(core::ReadFile(file).value(), R"("entryCost": 300)", R"("entryCost": 5000)"));
  const json::Value answer =
      services->Change([&] { return Of().Claim(metagame::TournamentRoundType::Final); });
  EXPECT_EQ(answer["reward"]["softCurrency"], 75);
}

// When the back end starts, it deletes old rows of `groups`, even if their players may still come back.
TEST_F(TournamentsTest, PlayersWhoReturnAfterMonthsStillGetTheirPrize) {
  for (const int64_t hour : {42, 68}) {  // before and after they have seen that they are in the final
    SCOPED_TRACE(hour);
    event = FindEvent(*services, "tournament", 1);
    MoveTo(1);
    Create();
    SetBalance("softCurrency", 300);
    ASSERT_TRUE(SignsUp(false));
    Win(5);
    MoveTo(hour);
    if (hour == 42) services->Change([&] { return RoundsReached(); });
    services->clock.Move(120 * 86400);
    services->database.Run("DELETE FROM groups");
    EXPECT_EQ(services->Change([&] { return RoundsReached(); }), 2);
    EXPECT_EQ(Of().ScoreCard(id)[0]["scoreByMatch"].Size(), 5);
    const json::Value answer =
        services->Change([&] { return Of().Claim(metagame::TournamentRoundType::Final); });
    EXPECT_EQ(answer["reward"]["softCurrency"], 75);
  }
}

TEST_F(TournamentsTest, NobodyPaysForACupWithTooLittleTimeToAdvance) {
  SetBalance("softCurrency", 300);
  MoveTo(39);
  EXPECT_FALSE(SignsUp(false));
  EXPECT_EQ(Wallet(Find()).Balance("softCurrency"), 300);
  MoveTo(38);
  EXPECT_TRUE(SignsUp(false));
}

TEST_F(TournamentsTest, OperatorsSayWhoMayEnterALeague) {
  const auto file = documents / "tournaments.json";
  const std::string rules = core::ReadFile(file).value();
  const struct {
    const char *league, *from, *to;
    bool canEnter;
  } cases[] = {{"rookie1", "", "", false},
               {"rookie1", R"("tours": [)", R"("signUpWithPlayerMaxLeague": true, "tours": [)", true},
               {"junior1", R"("junior",)", R"("junior", "entryBlocked": true,)", false}};
  for (const auto& [league, from, to, canEnter] : cases) {
    core::ReplaceFile(file, core::Replace(rules, from, to));
    Create();
    SetBalance("softCurrency", 300);
    Find().data.Set("league", json::Object({{"type", league},
                                            {"maxLeagueType", "junior1"},
                                            {"leaderboardId", "group"},
                                            {"week", FindEvent(*services, "player_league").number},
                                            {"earnings", 0}}));
    EXPECT_EQ(SignsUp(false), canEnter) << league << to;
  }
}

TEST_F(TournamentsTest, RivalsMayEnterTheCupInWhichTheyPlay) {
  const metagame::MetagameConfigCollection& configs = services->documents.Configs();
  const std::shared_ptr<const foundation::IClock> clock(std::shared_ptr<void>(), &services->clock);
  const auto cup = metagame::Tournament::Read(Of().Answer()["nextTournament"], clock, *configs.EventsConfig);
  const int32_t fewest =
      configs.TourConfig->GetTourById(configs.EventsConfig->MinTournamentTourId).MinTrophies;
  for (const metagame::TournamentLeague& league : cup.Leagues) {
    SCOPED_TRACE(league.Type);
    Find().data.Set("tournament", json::Object({{"event", event.number},
                                                {"league", league.Type},
                                                {"group", 3},
                                                {"rounds", json::Array({json::Object()})}}));
    const json::Value players = Of().Bracket("")["players"];
    EXPECT_EQ(players.Size(), 20);
    for (const json::Value& row : players.Items()) {
      const auto number = Population::FindInhabitant(row["publicId"].Text());
      if (!number) continue;
      const int32_t trophies = Population::TrophiesOf(*number);
      EXPECT_GE(trophies, fewest);
      EXPECT_TRUE(cup.IsEnrollable(league, {PlayerLeague::TypeOf(*number, *services),
                                            configs.TourConfig->GetReachedTour({trophies, trophies}),
                                            *configs.EventsConfig, *configs.TourConfig}))
          << trophies;
    }
  }
}

TEST_F(TournamentsTest, AFreeCupPaysItsPrizesAllTheSame) {
  const auto file = documents / "tournaments.json";
  core::ReplaceFile(file, core::Replace(core::ReadFile(file).value(), R"("entryCost": 300)",
                                        R"("entryCost": 0, "prizeUnit": 800)"));
  SetBalance("softCurrency", 0);
  ASSERT_TRUE(SignsUp(false));
  Win(5);
  for (const int64_t hour : {42, 68}) {
    MoveTo(hour);
    services->Change([&] { return RoundsReached(); });
  }
  const json::Value answer =
      services->Change([&] { return Of().Claim(metagame::TournamentRoundType::Final); });
  EXPECT_EQ(answer["reward"]["softCurrency"], 200);
}

}  // namespace backend
