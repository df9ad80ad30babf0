/*
 * Plays the matches of special events through the game's own screens against a local backend: boss
 * mode, the blitz, the club slam and a tournament. Where an event needs it, the fixture edits the
 * content documents or moves the server's clock so that the event is open. The tests then click
 * their way into a match and compare what the game shows with the account on the server. Several
 * restart the game with Start in the middle, to show that results, rewards and costs count once.
 * Whatever belongs to a match has to be fetched anew after such a restart.
 */
#include "analytics/rudara_analytics.h"
#include "app/client/online_match_test.h"
#include "app/client/seeker.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/tournaments.h"
#include "backend/wallet.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/input_message.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/events/blitz.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/session_clients.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "ui/screens/match/online_match.h"
#include "ui/screens/social/social_hub.h"

namespace app {
namespace {

struct BossModeMatchTest : SeasonedPlayersMatchTest {
  // The event's data arrives after the home screen, so both are awaited before the first click. A
  // failed ASSERT ends just this helper and not the test that called it.
  void OpenMenu() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->BossModeCache()->IsAvailable(); }));
    t.Step(2);
    t.Click("TabBar/Events");
    t.Step(3);
    t.Click("EventsListingView/BossMode");
    ASSERT_TRUE(Until([&] { return t.Shown("BossModeMainMenuView/Play"); }));
    t.Step(2);
  }
  void MeetGiant() {
    OpenMenu();
    t.Click("BossModeMainMenuView/Play");
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  }
};

TEST_F(BossModeMatchTest, AGiantIsMetOnTheDeviceAndLeftForTheMenu) {
  MeetGiant();
  const match::GameEntity& giant =
      Matches().Match()->Match().Contexts().game.GetGroup(match::GameMatcher::BossModeGiant).Single();
  const auto scale = [&] { return giant.characterVisual().Visual->GetTransform().LocalScale().x; };
  // The size is awaited rather than checked at once, because the visual need not have it when play
  // begins.
  ASSERT_TRUE(Until([&] { return scale() > 1.59f; }));
  t.Step(5);
  // Nobody can give up against a giant. Only players who stay away forfeit.
  t.Press(input::Key::Back);
  t.Step(1);
  EXPECT_FALSE(t.Shown("GenericPopupView"));
  const match::ClientMatch& played = Matches().Match()->Match();
  // Sends a forfeit for the local player at each check until the end screen can be left. The tick
  // has to live on between checks, so it is a variable of the mutable lambda and counts 1, 2, 3
  // and so on.
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    played.Client().SendInputs(
        match::InputMessage({match::ForfeitInputComponent(++tick, played.LocalPlayer().Id)}));
    return t.Shown("EndMatchView/Continue");
  }));
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("BossModeMainMenuView/Play"); }));
  // A defeat leaves the player at the first stage.
  EXPECT_EQ(Account().data["bossMode"]["stage"].Int(), 1);
}

// A slow giant with large targets.
struct SmallGiantTest : BossModeMatchTest {
  // The values are taken out one inside the other and changed separately. Each must then be set in
  // its parent, from the giant outwards to the calendar, or the change would not reach the file.
  SmallGiantTest() {
    json::Value calendar = json::ParseFile(content / "event_calendar.json"), event = calendar.At("boss_mode"),
                metadata = event.At("metadata"), stage = metadata.At("stages").Items().front(),
                giant = stage.At("giant");
    giant.Set("dynamicCourtTargets", json::Parse(R"([{"center": {"x": 0, "z": 8}, "scale": 6},
                                                     {"center": {"x": 0, "z": 8}, "scale": 6}])"));
    giant.Set("botInitialStats", json::Parse(R"({"Agility": 0.5})"));
    giant.Set("botFinalStats", json::Parse(R"({"Agility": 0.1})"));
    stage.Set("giant", giant);
    // Just the first stage is kept, so the changed giant is the one that is met.
    metadata.Set("stages", json::Array({stage}));
    event.Set("metadata", metadata);
    calendar.Set("boss_mode", event);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
    backEnd->GetServices().ReloadDocuments();  // the rules of matches would otherwise wait for a restart
  }
};

// The game is closed twice: during a match, and after the next one before the reward was shown.
TEST_F(SmallGiantTest, PaysOnceIfBeaten) {
  std::vector<json::Value> reports;
  // Gathers the game's own reports of finished giant matches. Their number shows whether a match
  // was reported twice or not at all, and the connection spans the restarts below.
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "BossModeMatchFinished") reports.push_back(event.Parameters);
      });
  MeetGiant();
  // Closes the game in the middle of the first match and starts another one.
  Start();
  MeetGiant();
  // By the time the second match is on, the interrupted one has been reported, marked as killed.
  ASSERT_EQ(reports.size(), 1);
  EXPECT_EQ(reports[0]["appWasKilled"].Bool(), true);

  // Noted after the interrupted match, so the reward of the second is measured by itself.
  const int64_t coins = Player().SoftCurrency;
  const match::ClientMatch& match = Matches().Match()->Match();
  const match::GameEntity& giant = match.Contexts().game.GetGroup(match::GameMatcher::BossModeGiant).Single();
  backEnd->GetServices().clock.Move(60);
  int32_t hits = 0;
  // Who wins by points depends on chance, so the giant gives up after the first hit.
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    // The hits are read only until the second report arrives, so the variable keeps the last count
    // from before it and can be compared with the reported one. The forfeit carries the opponent's
    // id, which makes the player the winner.
    if (reports.size() == 1 && (hits = giant.bossModeGiant().TargetsHit) > 0)
      match.Client().SendInputs(
          match::InputMessage({match::ForfeitInputComponent(++tick, match.Opponent().Id)}));
    return t.Shown("EndMatchView/Continue");
  }));
  ASSERT_EQ(reports.size(), 2);
  // The report holds the hits as text with a JSON array, one number for each rally. For [0,1,1]
  // the sum would be 2, which must equal the hits seen on the giant.
  const json::Value rallies = json::Parse(reports[1]["giantTargetHits"].Text());
  int64_t reportedHits = 0;
  for (const json::Value& rally : rallies.Items()) reportedHits += rally.Int();
  EXPECT_EQ(reportedHits, hits);
  EXPECT_GT(hits, 0);
  // The server keeps the reward on the account until the game collects it.
  EXPECT_TRUE(Until([&] { return Account().data["bossMode"]["rewards"].Size() == 1; }));
  // The match history keeps both players' cards as they were in the match, including signature moves.
  const json::Value played = Account().data["matchHistory"][0];
  EXPECT_TRUE(played["isBossMode"].Bool());
  EXPECT_EQ(played["winnerTeam"][0]["publicId"].Text(), Account().id);
  EXPECT_GE(played["winnerTeam"][0]["items"].Size(), 8);
  EXPECT_EQ(played["loserTeam"][0]["name"].Text(), "Bruno");
  EXPECT_GE(played["loserTeam"][0]["items"].Size(), 8);

  // The game is restarted before anybody clicks Continue, so the reward has not been shown.
  // Opening the menu must then collect it.
  Start();
  OpenMenu();
  ASSERT_TRUE(Until([&] { return Player().SoftCurrency == coins + 200; }));
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins + 200);
  // The list is empty once the 200 coins are paid, so another visit finds nothing left to collect.
  EXPECT_EQ(Account().data["bossMode"]["rewards"].Size(), 0);
  // Neither the restart nor the collected reward may report the second match again.
  EXPECT_EQ(reports.size(), 2);
}

// Here the blitz is open all week.
struct BlitzTest : OnlineMatchTest {
  BlitzTest() : OnlineMatchTest("seasoned_player") {
    json::Value calendar = json::ParseFile(content / "event_calendar.json");
    json::Value blitz = calendar.At("blitz");
    blitz.Set("openHour", 0);
    calendar.Set("blitz", blitz);
    core::ReplaceFile(content / "event_calendar.json", json::Write(calendar));
  }
};

TEST_F(BlitzTest, SignsUpAndPlaysFromTheListOfEvents) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  ASSERT_TRUE(Until([&] { return Caches().EventsCache->BlitzCache()->IsAvailable(); }));
  t.Step(2);
  t.Click("TabBar/Events");
  t.Step(3);
  t.Click("EventsListingView/Blitz");
  ASSERT_TRUE(Until([&] { return t.Shown("BlitzMainView/Play"); }));
  t.Step(1);
  const int64_t coins = Player().SoftCurrency;
  // Writes the replies that the backend gives in place of its own, by the name of the call. The
  // whole file is replaced each time, so an empty object ends the failure.
  const auto answer = [&](const json::Value& answers) {
    core::ReplaceFile(options.data / "controls.json", json::Write(json::Object({{"answers", answers}})));
  };
  const std::string failed = "Something went wrong. Please try again.";
  // The first attempt to sign up fails on the server. The player must see the message and be able
  // to press the same button again.
  answer(json::Object({{"metagame.blitzHandler.signUpBlitz", json::Object({{"code", "DOZ-500"}})}}));
  t.Click("BlitzMainView/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage") && t.Read("ShortLivedMessage") == failed; }));
  answer(json::Object());
  t.Click("BlitzMainView/Play");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "blitzMatch");
  Start();  // restarts the game during the match
  // Nothing is clicked after the restart: the game has to return to the running match by itself.
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("BlitzMainView/Play"); }));
  // Neither the failed attempt nor the one that worked may have cost coins.
  EXPECT_EQ(Player().SoftCurrency, coins);
  EXPECT_EQ(Account().data.At("blitz").At("league").Text(), "rookie");
}

// The player has founded a club, whose slam has just begun.
struct ClubSlamMatchTest : SeasonedPlayersMatchTest {
  ClubSlamMatchTest() {
    using backend::ContestWeek;
    backend::Services& server = backEnd->GetServices();
    // The search begins well after the present, so that even the moment two days before the slam
    // still lies ahead of the clock.
    const ContestWeek week =
        ContestWeek::Next(backend::ContestKind::Slam, server.clock.Now() + 2 * ContestWeek::kSeconds);
    // The clock moves by a difference, so a point in time is first turned into one.
    const auto moveTo = [&](int64_t time) { server.clock.Move(time - server.clock.Now()); };
    // The club is founded two days before the slam begins, and only then does the clock pass its
    // start. The test relies on this when it waits until the player is eligible to earn points.
    moveTo(week.start - 2 * 86'400);
    Start();
    Await([&] { return IsHome(); });
    const auto founding = game->Session()->Services()->Clients->Club->CreateClub(
        {.Name = "Net Nudgers", .Badge = "badge-crown-blue", .Language = "en"});
    Await([&] { return founding.IsEnded(); });
    json::Value tutorials = Account().data["tutorials"];
    tutorials.Set("club_slam_tutorial", json::Object({{"step", 1}}));
    Account().data.Set("tutorials", tutorials);
    // Grants a single booster, which the test switches on before its match.
    const std::string doublePoints(metagame::MetagameBoostersConfig::kDoubleSPBoosterId);
    backend::Wallet(Account()).Grant(server, metagame::PackReward{.Boosters = {{doublePoints, 1}}});
    moveTo(week.start + 60);
    // The second start lets the game load the slam, the tutorial's progress and the booster, all
    // of which were changed on the server.
    Start();
  }
  // ASSERT_TRUE returns from the function that it stands in, which a constructor doesn't allow.
  // The constructor therefore waits through this method.
  void Await(const std::function<bool()>& holds) { ASSERT_TRUE(Until(holds)); }
};

TEST_F(ClubSlamMatchTest, AChosenChampionPlaysForDoublePoints) {
  ASSERT_TRUE(Until([&] { return IsHome() && Caches().ClubSlamCache->Cycle().EligibleToEarnPoints; }));
  t.Step(2);
  t.Click("TabBar/Social");
  const auto social = hub->GetViewControllerByType<ui::SocialHubViewController>();
  ASSERT_TRUE(Until([&] {
    // The tab is asked for again at each check, so a request that comes too early doesn't matter.
    social->GoTo(ui::SocialTab::ClubSlam);
    return t.Shown("ClubSlamTabView");
  }));
  t.Step(1);
  t.Click("ClubSlamTabView/Character0");
  t.Until([&] { return t.Shown("ClubSlamLineupView/CHARACTER"); });
  t.Step(1);
  t.Click("ClubSlamLineupView/CHARACTER");
  const std::string bruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185";
  t.Until([&] { return t.Shown("EquipChampionView"); });
  t.Click("EquipChampionView/" + bruno);
  // Looks the deck up at each call, because the choices below change it.
  const auto deck = [&] { return Caches().ClubSlamLineupCache->ActiveDeckOf(0); };
  ASSERT_TRUE(Until([&] { return deck()->CharacterItemId() == bruno; }));
  // The recommended deck arrives some time after the confirmation. Comparing it with these cards
  // tells when it has.
  const std::vector<std::string> before = deck()->ItemIds();
  t.Step(1);
  t.Click("ClubSlamLineupView/BestDeck");
  t.Until([&] { return t.Shown("DeckRecommendationView"); });
  t.Step(1);
  t.Click("DeckRecommendationView/Confirm");
  ASSERT_TRUE(Until([&] { return deck()->ItemIds() != before; }));
  const std::vector<std::string> best = deck()->ItemIds();
  t.Step(1);
  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("ClubSlamTabView"); });

  t.Click("Courts/Hard1");
  t.Step(1);
  t.Click("DoublePoints/Switch");
  t.Step(1);
  // Confirms the use of the booster. This has to come before Play, or the match would count once.
  t.Click("GenericPopupView/Button2");
  t.Step(1);
  t.Click("ClubSlamCourtSelectPopupView/Play");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const match::ClientMatch& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "clubSlamMatch");
  // The match must be played with the deck that was put together for the slam, so each of its
  // cards has to be among those of the player.
  for (const std::string& card : best)
    EXPECT_TRUE(std::ranges::count(match.LocalPlayer().EquippedItems, card, &match::PlayerItem::Id)) << card;
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamTabView") && !t.Shown("LoadingView"); }));
  EXPECT_EQ(t.Read("Courts/Hard1/Prize"), "Again");
  backend::Services& server = backEnd->GetServices();
  const backend::ClubContest contest(server, backend::ContestKind::Slam,
                                     *backend::Clubs(server).Of(Account()));
  // The defeat is worth 10 points and the booster doubles them, which makes 20.
  EXPECT_EQ(contest.PointsOf(Account().id), 2 * 10);

  // A defeat that the game hasn't heard of: the next match there costs gems.
  server.Change([&] {
    backend::ClubSlamDay(server, Account()).Play(metagame::ClubSlamCourt::Clay, /*hasWon=*/false);
    // The message carries no details, so the game has to fetch the new state before the label of
    // the court can change.
    server.push(Account().id, "metagame.onLateMatchResult", json::Object());
    return true;
  });
  EXPECT_TRUE(Until([&] { return t.Read("Courts/Clay/Prize") == "Again"; }));
}

// A tournament that has just begun, with a single match in each round.
struct TournamentMatchTest : SeasonedPlayersMatchTest {
  TournamentMatchTest() {
    json::Value rules = json::ParseFile(content / "tournaments.json");
    for (const char* rule : {"matches", "minMatches"}) rules.Set(rule, 1);
    core::ReplaceFile(content / "tournaments.json", json::Write(rules));
    backend::Services& server = backEnd->GetServices();
    // Moves the clock to one hour after the start: the start plus 3600 seconds, less the present
    // time.
    server.clock.Move(backend::FindEvent(server, "tournament", 1).start + 3600 - server.clock.Now());
    Start();
  }
  void SignUp() {
    ASSERT_TRUE(Until([&] { return IsHome() && Caches().EventsCache->TournamentCache()->IsAvailable(); }));
    t.Step(2);
    t.Click("TabBar/Events");
    t.Step(3);
    t.Click("EventsListingView/Tournament");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentSignUpView/SignUp"); }));
    t.Step(1);
    t.Click("TournamentSignUpView/SignUp");
    ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView/Button2"); }));
    t.Step(1);
    t.Click("GenericPopupView/Button2");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentView/Play"); }));
    t.Step(1);
  }
  // Signs another player up directly on the server, as that player has no screens to click
  // through.
  void EnterAsWell(Seeker& other) {
    const auto tooEarly = other.FindMatch(metagame::MatchmakingMode::Tournament);
    // A search without signing up must fail. Waiting for it also gives the server time to meet the
    // player, whom the code below looks up and uses without a check.
    ASSERT_TRUE(Until([&] { return tooEarly.HasFailed(); }));
    backend::Services& server = backEnd->GetServices();
    server.Change([&] {
      // Takes the league of this account, so that the two can meet.
      backend::Tournaments(server, *server.players.Find(other.id))
          .SignUp(Account().data["tournament"]["league"].Text(), /*useGems=*/false, {});
      return true;
    });
  }
  // Restarts the game during a match and waits until it has found its way back without a click.
  void KillIt() {
    Start();
    ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  }
  void Return() {
    // A coach's overlay can lie over the end screen, so it is clicked away whenever it shows.
    ASSERT_TRUE(Until([&] {
      if (t.Shown("CoachOverlayView/Background")) t.Click("CoachOverlayView/Background");
      return t.Shown("EndMatchView/Continue");
    }));
    t.Step(1);
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return t.Shown("TournamentView/Match") && !t.Shown("LoadingView"); }));
    t.Step(1);
  }
  // Looks the round up at each call, so the result shows what the server holds at that moment.
  const json::Value& Round() { return Account().data["tournament"]["rounds"].Items().front(); }
};

TEST_F(TournamentMatchTest, AMatchCountsAndCostsOnceIfTheProgramDies) {
  // Waits for the game to show the expected balance, then compares the server's, so the two must
  // agree as well.
  const auto expect = [&](int64_t coins, int32_t gems) {
    EXPECT_TRUE(Until([&] { return Player().SoftCurrency == coins && Player().HardCurrency == gems; }))
        << Player().SoftCurrency << " coins, " << Player().HardCurrency << " gems";
    EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins);
    EXPECT_EQ(backend::Wallet(Account()).Balance("hardCurrency"), gems);
  };
  SignUp();
  // Read after signing up, so whatever that cost is not part of the comparison.
  const int64_t coins = Player().SoftCurrency;
  const int32_t gems = Player().HardCurrency;
  const int64_t wins = Account().data["numberOfWins"].Int();
  // The long delay keeps bots away and leaves bob as the opponent. The zero further down lets a
  // bot come at once.
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  EnterAsWell(bob);
  auto search = bob.FindMatch(metagame::MatchmakingMode::Tournament, "TournamentHard",
                              json::Object({{"isTryAgainMatch", false}}));
  t.Click("TournamentView/Play");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  const match::ClientMatch::Settings his = std::move(search).Take();
  // Bob has no game that would do this for him, and the match waits for both sides.
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  // The game dies and returns, and only then does bob give up, so the win falls to the restarted
  // game.
  KillIt();
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return t.Shown("EndMatchView");
  }));
  Return();
  EXPECT_EQ(t.Read("TournamentView/Match"), "Match 1 of 1");
  EXPECT_EQ(Round()["scores"].Size(), 1u);
  EXPECT_EQ(Account().data["numberOfWins"].Int(), wins + 1);
  // The first match costs nothing beyond signing up, even though the game was started twice for
  // it.
  expect(coins, gems);

  // The next try costs gems.
  LetBotsCome(0);
  t.Click("TournamentView/TryAgain");
  ASSERT_TRUE(Until([&] { return t.Shown("TournamentTryAgainView/TryAgain"); }));
  t.Step(1);
  t.Click("TournamentTryAgainView/TryAgain");
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  KillIt();
  GiveUp();
  Return();
  // The second match takes the place of the first: the round still has one score, and one is
  // counted as burned.
  EXPECT_EQ(Round()["scores"].Size(), 1u);
  EXPECT_EQ(Round()["burned"].Int(), 1);
  // The try costs 10 gems, and the restart during its match must not take them again.
  expect(coins, gems - 10);
}

}  // namespace
}  // namespace app
