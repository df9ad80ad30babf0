#include "analytics/rudara_analytics.h"
#include "app/client/local_matchmaking_client.h"
#include "app/client/online_match_test.h"
#include "backend/matches/found_match_message.h"
#include "backend/wallet.h"
#include "engine/core/time.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/session_clients.h"
#include "protos/create_match_response.pb.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/match/online_match.h"

namespace app {
namespace {

// The back end dies during a search. After its return, the same game finds a match at the next search.
TEST_F(SeasonedPlayersMatchTest, PlayersFindMatchesAgainWhenTheBackEndIsBack) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(60);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchmakingView/Sheet/Cancel"); }));
  backEnd.reset();
  t.Step(1);
  LetBotsCome(0);
  ASSERT_TRUE(BringBackEndBack());
  ASSERT_TRUE(Until([&] { return !t.Shown("MatchmakingView"); }));
  ASSERT_TRUE(UntilTryingAgain([&] { return IsHome() && !t.Shown("GenericPopupView"); }));
  Enter();
}

// A search would give up a match that still runs. Without the back end, the game can't tell whether one does,
// so it doesn't search.
TEST_F(SeasonedPlayersMatchTest, PressingPlayOnALostConnectionLeadsBackHome) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto control = [&](const char* controls) {
    core::ReplaceFile(options.data / "controls.json", controls);
  };
  control(R"({"answers": {"metagame.matchInfoHandler.getMatchInfo": {"silent": true}}})");
  t.Step(2);
  const core::Ref<session::GameInitializer> session = game->Session();
  t.Click("content/Play");
  // The game may send other requests before it asks whether a match is running. The connection must be lost
  // after that question and before its answer.
  ASSERT_TRUE(Until([&] { return wasAskedForMatch && t.Shown("LoadingView"); }));
  control("{}");
  session->Services()->MetagameClient->ForceDisconnect();
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  EXPECT_EQ(t.Read("ShortLivedMessage"), "Check your connection and try again.");
  ASSERT_TRUE(UntilTryingAgain([&] { return IsHome() && !t.Shown("GenericPopupView"); }));
  EXPECT_TRUE(session) << "the game hasn't started anew";
  EXPECT_FALSE(t.Shown("MatchmakingView"));
  Enter();
}

// The back end may leave a match to the player's own device, but it still decides about the rewards.
struct MatchOnDeviceTest : OnlineMatchTest {
  MatchOnDeviceTest() {
    json::Value characters = json::ParseFile(content / "characters.json");
    characters.Set(kNewCard, characters.Members().begin()->value);
    core::ReplaceFile(content / "characters.json", json::Write(characters));
    backEnd->GetServices().ReloadDocuments();  // before the game logs in
  }
  void Play();
  static constexpr const char* kNewCard = "0a1b2c3d-0000-4000-8000-000000000001";  // the program lacks it
};
void MatchOnDeviceTest::Play() {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  matchServer->End();
  protos::CreateMatchArg match = LocalMatchmakingClient::TestMatch();
  match.set_type("normalMatch");
  match.mutable_teama(0)->set_publicid(Account().id);
  match.mutable_teamb(0)->mutable_items(0)->set_id(kNewCard);
  json::Value found = backend::FoundMatchMessage(match, protos::CreateMatchResponse(), {});
  found.Set("localMatchOnly", true);
  for (const char* ofServer : {"protocolConfig", "gameplayConfig"}) found.Set(ofServer, nullptr);
  const auto services = game->Session()->Services();
  backEnd->GetServices().matches.Enter(Account().id, found);
  ui::MatchSearch search =
      ui::MatchSearch::OfTour(services, services->Configs->TourConfig->GetTourById("Tour1"));
  search.Match = metagame::FoundMatch::Read(found, "Tour1", *services->Clients->Matchmaking.Factory);
  Matches().Play(std::move(search)).Forget();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  EXPECT_EQ(Matches().Match()->Match().Opponent().BotSkill, "easy");
  t.Step(1);
}

TEST_F(MatchOnDeviceTest, NeedsNoServer) {
  Play();
  // By the back end's clock, the match has only just begun, and results of matches that were too short are
  // refused.
  backEnd->GetServices().clock.Move(60);
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));  // the loss may be booked late
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), Player().SoftCurrency);
}

TEST_F(MatchOnDeviceTest, IsOverThoughTheConnectionWasLostDuringIt) {
  Play();
  backEnd->GetServices().clock.Move(60);
  LoseConnection();
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));
}

TEST_F(MatchOnDeviceTest, IsOverWhenItsResultIsRefused) {
  Play();
  backEnd->GetServices().clock.Move(-60);  // the match seems to end before it began, so its result is refused
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Click("GenericPopupView/Button2");
  std::string told;
  ASSERT_TRUE(Until([&] {
    if (t.Shown("ShortLivedMessage")) told = t.Read("ShortLivedMessage");
    return IsHome() && !told.empty();
  }));
  EXPECT_EQ(told, "This match couldn't be counted.");
  EXPECT_FALSE(log.Contains("Invalid queued request")) << "the game has started over";
  EXPECT_EQ(backEnd->GetServices().matches.Of(Account().id), json::Object())
      << "the next login leads into it";
}

// The back end dies during a match, which is played to its end. Its result counts later.
TEST_F(OnlineMatchTest, AMatchOutlivesTheBackEnd) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  backEnd.reset();
  const double pause = core::Time::Now() + 45;
  ASSERT_TRUE(Until([&] { return core::Time::Now() > pause || !IsPlaying(); }));
  ASSERT_TRUE(IsPlaying());
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Click("GenericPopupView/Button2");
  // The back end must stay away until now: otherwise it might still take the result, and the player would see
  // the end of the match as usual.
  ASSERT_TRUE(Until([&] { return log.Contains("metagame.matchmakingRemote.matchEnded"); }));
  ASSERT_TRUE(Until([&] { return !t.Shown("GameplayScoresView"); }));

  ASSERT_TRUE(BringBackEndBack());
  std::string told;
  ASSERT_TRUE(UntilTryingAgain([&] {
    if (t.Shown("ShortLivedMessage")) told = t.Read("ShortLivedMessage");
    return IsHome() && !told.empty();
  }));
  EXPECT_EQ(told, "We can't save your match result right now. It will count as soon as we can.");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));
  EXPECT_EQ(Player().SoftCurrency, 950);
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), 950);
}

// The connection is lost while the court loads, perhaps because the server has given the match up.
TEST_F(OnlineMatchTest, AConnectionLostWhileTheCourtLoadsIsRestoredOrLeadsHome) {
  for (const bool isGivenUp : {false, true}) {
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    const auto services = game->Session()->Services();
    metagame::MatchmakingClient matchmaking(metagame::MatchmakingMode::Default,
                                            services->Clients->Matchmaking);
    const core::Task<metagame::FoundMatch> found = matchmaking.RequestMatch("Tour1", json::Object());
    ASSERT_TRUE(Until([&] { return found.IsEnded(); }));
    ui::MatchSearch search =
        ui::MatchSearch::OfTour(services, services->Configs->TourConfig->GetTourById("Tour1"));
    search.Match = found.Get();
    const auto client = found.Get().Client;
    Matches().Play(std::move(search)).Forget();
    ASSERT_TRUE(Until([&] { return t.Shown("MatchmakingView"); }));
    ASSERT_TRUE(Until([&] { return t.Shown("LoadingView"); }));
    ASSERT_FALSE(Matches().Match());
    client->Disconnect();
    if (isGivenUp) matchServer->Router()->CancelMatches();
    ASSERT_TRUE(Until([&] { return isGivenUp ? IsHome() : IsPlaying(); }));
    if (isGivenUp) continue;
    GiveUp();
    t.Click("EndMatchView/Continue");
  }
}

// The game dies and is started again while its match goes on.
TEST_F(OnlineMatchTest, ARestartResumesTheMatch) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  const auto score = [&] { return t.Read("player/score") + ":" + t.Read("opponent/score"); };
  const std::string nothing = score();
  ASSERT_TRUE(Until([&] { return score() != nothing; }));
  const auto match = [&] { return Matches().Match()->Match().Match().MatchId; };
  const std::string before = match();
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying() && score() != nothing; }));
  EXPECT_EQ(match(), before);
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// The player has equipped another string during the match. It waits for the next match.
TEST_F(SeasonedPlayersMatchTest, PlayersComeBackWithTheirString) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  const std::string playing = match::StringOf(Matches().Match()->Match().LocalPlayer());
  const auto inDeck = [&] {
    return Caches().PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING]->ItemId;
  };
  const auto& owned = Caches().PlayerInventoryCache->Inventory();
  const auto other = std::ranges::find_if(owned, [&](const auto& item) {
    return item.first != playing &&
           game->Session()->Services()->Configs->ItemsConfig->GetItemConfig(item.first).IsString();
  });
  ASSERT_NE(other, owned.end());
  const core::Task<> equipping =
      ui::CreateItemClient(game->Session()->Services())->EquipItem(other->first, "test");
  ASSERT_TRUE(Until([&] { return equipping.IsEnded(); }));
  ASSERT_NE(inDeck(), playing);

  std::string equipped;
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "EquippedNewCard")
          equipped +=
              event.Parameters["Location"].Text() + ": " + event.Parameters["EquippedCardName"].Text() + " ";
      });
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  EXPECT_EQ(match::StringOf(Matches().Match()->Match().LocalPlayer()), playing);
  EXPECT_EQ(inDeck(), playing);
  EXPECT_TRUE(equipped.ends_with("Match init: " + playing + " ")) << equipped;
}

TEST_F(OnlineMatchTest, GivingUpRightAfterTheReturnLoses) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  Start();
  ASSERT_TRUE(UntilInRealTime([&] { return IsPlaying(); }));
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));  // the loss may be booked late
  EXPECT_EQ(Account().data["numberOfLosses"].Int(), 1);
}

// The game doesn't know the match's type, or the match's server has died. The back end believes for an hour
// that the match goes on.
TEST_F(OnlineMatchTest, AMatchThatCantBeJoinedIsExplainedAndTheNextCanBePlayed) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  int errors = 0;
  const core::Connection reported = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { errors += event.Name == "ErrorOnMatchmaking"; });
  for (const auto& [key, value] :
       {std::pair<const char*, json::Value>{"matchType", "matchOfTomorrow"}, {"port", cluster::FreePort()}}) {
    SCOPED_TRACE(key);
    Enter();
    const std::string id = Account().id;
    json::Value running = backEnd->GetServices().matches.Of(id);
    running.Set(key, value);
    backEnd->GetServices().matches.Enter(id, running);
    Start();
    ASSERT_TRUE(UntilInRealTime([&] { return t.Shown("ShortLivedMessage"); }));
    EXPECT_EQ(t.Read("ShortLivedMessage"), "The match is over or can't be reached.");
    EXPECT_EQ(errors, key == std::string("port") ? 1 : 0)
        << "what it can't play at all is no error of matchmaking";
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    t.Step(2);
    t.Click("content/Play");
    ASSERT_TRUE(UntilInRealTime([&] { return t.Shown("MatchmakingView"); }));
    ASSERT_TRUE(Until([&] { return IsPlaying(); }));
    GiveUp();
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return IsHome(); }));
  }
}

}  // namespace
}  // namespace app
