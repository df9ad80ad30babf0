#include "app/client/online_match_test.h"

#include "analytics/rudara_analytics.h"
#include "app/client/seeker.h"
#include "backend/friends.h"
#include "backend/wallet.h"
#include "engine/core/application.h"
#include "engine/core/time.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/netcode/input_message.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/requests/party_match_request_handler.h"
#include "metagame/session_clients.h"
#include "ui/screens/match/online_match.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/social/friendly_match_popup.h"
#include "ui/sound/metagame_audio_collection.h"

extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();  // null without sanitizers

namespace app {
namespace {

TEST_F(OnlineMatchTest, ThirtyMatchesInARowLeaveNothingBehind) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  // A replay's link from the chat, where somebody has replaced the server's name with their own.
  const auto watch = [&] {
    const std::string& url = Account().data["matchHistory"].Items().front()["replayUrl"].Text();
    const auto fail = [] { ADD_FAILURE() << "a link from outside would restart the game"; };
    requests->ReplayRequestHandler->RequestReplay("http://127.0.0.1:1" + url.substr(url.rfind('/')),
                                                  Player().Name, fail, metagame::PostReplayScreen::Social);
  };
  const auto allocated = [] {
    return __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0;
  };
  size_t settled = 0;
  for (int round = 0; round < 30; ++round) {
    SCOPED_TRACE(round);
    Enter();
    const core::Ref<ui::OnlineMatch> match(Matches().Match().get());
    if (round == 29) watch();  // ignored during a match
    GiveUp();
    t.Click("EndMatchView/Continue");
    ASSERT_TRUE(Until([&] { return IsHome(); }));
    ASSERT_FALSE(match);
    if (round == 2) settled = allocated();
  }
  EXPECT_LT(double(allocated()), double(settled) * 1.02 + 1);
  EXPECT_TRUE(Until([&] { return Player().Losses == 30; }));

  hub->Show(ui::MainHubTab::Champions);
  watch();
  ASSERT_TRUE(Until([&] { return t.Shown("ReplayControlsView") && !t.Shown("LoadingView"); }));
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue"); }));
  EXPECT_FALSE(t.Shown("BagCard"));  // viewers get no rewards
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return hub && t.Shown("TabBar/MainMenu") && !t.Shown("LoadingView"); }));
  EXPECT_FALSE(IsHome());  // replays from the chat lead back to the chat's tab
  t.Click("TabBar/MainMenu");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_EQ(game->Session()->Services()->MetagameAudio->GetMusicState(), ui::MusicState::MainMenu);

  backEnd->GetServices().push(Caches().PlayerCache->PublicId(), "metagame.onSignatureMoveUpgradesAvailable",
                              json::Object({{"signatureMoveIDs", json::Array({"smash"})}}));
  EXPECT_TRUE(
      Until([&] { return Caches().PlayerInventoryCache->AvailableSignatureMoveUpgrades.contains("smash"); }));
  t.Press(input::Key::Back);
  EXPECT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));  // asks whether to quit the game
}

// The metagame's connection ends while the game is hidden, but a replay doesn't need it.
TEST_F(OnlineMatchTest, AReplayGoesOnAfterALookAtAnotherApp) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
  // Without these seconds, the replay would end before the player leaves it.
  ASSERT_TRUE(Until([end = core::Time::Now() + 3] { return core::Time::Now() > end; }));
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome() && Player().Losses == 1; }));
  requests->ReplayRequestHandler->RequestReplay(
      Account().data["matchHistory"].Items().front()["replayUrl"].Text(), Player().Name, nullptr,
      metagame::PostReplayScreen::MainMenu);
  ASSERT_TRUE(Until([&] {
    if (t.Shown("LoadingView")) t.Find("LoadingView");  // throws if a second one covers its hint and its bar
    return t.Shown("ReplayControlsView") && !t.Shown("LoadingView");
  }));
  for (const bool isHidden : {true, false}) core::Application::SetPaused(isHidden);
  bool isCovered = false;
  const double end = core::Time::Now() + 1;
  ASSERT_TRUE(Until([&] {
    isCovered |= t.Shown("LoadingView");
    return core::Time::Now() > end;
  }));
  EXPECT_FALSE(isCovered);
  t.Click("ReplayControlsView/Back");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  Enter();
}

// The entry fee changes hands once, and nothing else of the player's changes.
TEST_F(OnlineMatchTest, WinnersGetThePrizeAndLosersPay) {
  std::vector<std::string> events;
  const core::Connection reported = analytics::RudaraAnalytics::OnEventSubmit.Add(
      [&](const analytics::EventInfo& event) { events.push_back(event.Name); });
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_FALSE(hub->GetViewControllerByType<ui::ShopViewController>());
  LetBotsCome(60);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  Enter();
  ASSERT_TRUE(search.IsEnded());
  const match::ClientMatch::Settings his = std::move(search).Take();
  his.Client->SendReadyForMatch();
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return t.Shown("EndMatchView");
  }));
  const auto expect = [&](int64_t coins, int32_t gems) {
    EXPECT_TRUE(Until([&] { return Player().SoftCurrency == coins; })) << Player().SoftCurrency;
    EXPECT_EQ(Player().HardCurrency, gems);
    const backend::Wallet wallet(Account());
    EXPECT_EQ(wallet.Balance("softCurrency"), coins);
    EXPECT_EQ(wallet.Balance("hardCurrency"), gems);
  };
  expect(1050, 100);
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Continue"); }));
  EXPECT_FALSE(t.Shown("GameplayScoresView/player") || t.Shown("GameplayScoresView/shade"));
  EXPECT_EQ(t.Read("TrophiesCard/amount"), "+12");
  t.Step(3);
  EXPECT_EQ(t.Read("CoinsCard/amount"), "+100");
  t.Click("EndMatchView/Compare");
  ASSERT_TRUE(Until([&] { return t.Shown("ComparePlayerView"); }));
  t.Press(input::Key::Back);
  ASSERT_TRUE(Until([&] { return !t.Shown("ComparePlayerView"); }));
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_TRUE(hub->GetViewControllerByType<ui::ShopViewController>());  // unlocked by the first match
  for (const char* once : {"StartMatch", "GameplayLatency"})
    EXPECT_EQ(std::ranges::count(events, once), 1) << once;
  LetBotsCome(0);
  Enter();
  GiveUp();
  expect(1000, 100);
}

TEST_F(SeasonedPlayersMatchTest, ASearchIsCancelledAndTheNextLeadsIntoAMatchWithTheChosenString) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(60);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchmakingView/Sheet/Cancel"); }));
  t.Click("MatchmakingView/Sheet/Cancel");
  ASSERT_TRUE(Until([&] { return IsHome() && !t.Shown("MatchmakingView"); }));

  LetBotsCome(0);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown("MatchStrings/AllStrings"); }));
  EXPECT_FALSE(t.Shown("MatchmakingView/Sheet/Cancel"));
  const auto string = [&] {
    return Caches().PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING]->ItemId;
  };
  const std::string before = string();
  t.Click("MatchStrings/AllStrings");
  t.Step(1);
  t.Click("EquipStringPopupView/Cards[0]/Choice[1]/Equip");
  EXPECT_NE(string(), before);
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& matches = Matches();
  EXPECT_EQ(matches.Match()->Match().LocalPlayer().EquippedItems.back().Id, string());
  GiveUp();
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// When the program ends, scenes are destroyed before the screens that they belong to.
struct EndDuringMatchmakingTest : SeasonedPlayersMatchTest, testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, EndDuringMatchmakingTest,
                         testing::Values("MatchmakingView/Sheet/Cancel", "MatchStrings/AllStrings"));

TEST_P(EndDuringMatchmakingTest, LeavesNoErrorBehind) {
  const std::string shown = GetParam();
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(shown.ends_with("Cancel") ? 60 : 0);
  t.Step(2);
  t.Click("content/Play");
  ASSERT_TRUE(Until([&] { return t.Shown(shown); }));
  core::Frame::Reset();
  game = nullptr;
  EXPECT_FALSE(log.Contains("the object this refers to is gone"));
}

// Both players are told which strings are played with. A player who was disconnected hears it after
// returning.
TEST_F(OnlineMatchTest, APlayerWhoDisconnectsWhileStringsAreChosenStillPlays) {
  LetBotsCome(60);
  Seeker ann(backEnd->Port()), bob(backEnd->Port());
  core::CompletionSource<std::string> string;
  std::shared_ptr<match::GameplayClient> connection;
  ann.choose = [&](const match::ClientMatch::Settings& match) {
    connection = match.Client;
    return string.GetTask();
  };
  const auto hers = ann.FindMatch(), his = bob.FindMatch();
  ASSERT_TRUE(Until([&] { return connection != nullptr; }));
  connection->Disconnect();
  ASSERT_TRUE(Until([&] { return his.IsEnded(); }));
  EXPECT_FALSE(hers.IsEnded());
  connection->Reconnect();
  string.Complete(std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
  ASSERT_TRUE(Until([&] { return hers.IsEnded(); }));
  for (const std::string& player : {ann.id, bob.id})
    EXPECT_EQ(match::StringOf(*hers.Get().Match.FindProfile(player)),
              match::StringOf(*his.Get().Match.FindProfile(player)));
}

// Two friends play, and the loser asks for a rematch while the winner still celebrates.
TEST_F(OnlineMatchTest, FriendsPlayAgainOnceBothWantTo) {
  std::vector<std::string> started;  // the types of matches whose start was reported
  const core::Connection reported =
      analytics::RudaraAnalytics::OnEventSubmit.Add([&](const analytics::EventInfo& event) {
        if (event.Name == "StartMatch") started.push_back(json::ToText(event.Parameters["MatchType"]));
      });
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  const auto status = [&] { return backEnd->GetServices().players.Find(bob.id); };
  ASSERT_TRUE(Until([&] { return !bob.id.empty() && status(); }));
  backend::FriendsOf(Account()).Add(bob.id);
  backend::FriendsOf(*status()).Add(Account().id);
  const auto ask = [&](net::IMetagameAsyncClientQueue& queue, const char* method, const json::Value& wish) {
    const auto asked = queue.RequestAsync(std::string("metagame.friendsHandler.") + method, wish);
    EXPECT_TRUE(Until([&] { return asked.IsEnded(); }));
    return asked.Get();
  };
  // A challenged friend may join at any time, even while searching for another match.
  const json::Value challenge =
      ask(*game->Session()->Services()->ClientQueue, "createFriendMatch",
          json::Object(
              {{"friendPublicId", bob.id}, {"tourId", "Tour1"}, {"levelCap", 5}, {"allowAllStrings", true}}));
  ask(*bob.services->ClientQueue, "friendMatchJoin", json::Object({{"matchId", challenge["friendMatchId"]}}));
  Start();  // the restarted game leads into the match
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  match::ClientMatch::Settings his = std::move(search).Take();
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
    return !t.Shown("GameplayScoresView/player");
  }));

  metagame::MatchmakingClient matchmaking(metagame::MatchmakingMode::Default,
                                          bob.services->Clients->Matchmaking);
  const core::Task<metagame::FoundMatch> rematch = matchmaking.RequestRematch("Tour1", 0);
  ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Rematch"); }));
  EXPECT_FALSE(t.Shown("OpponentBalloon"));
  ASSERT_TRUE(Until([&] { return t.Shown("OpponentBalloon"); }));
  EXPECT_EQ(t.Read("OpponentBalloon"), "Rematch?");
  t.Click("EndMatchView/Rematch");
  ASSERT_TRUE(UntilInRealTime([&] { return rematch.IsEnded(); }));
  const auto entered = ui::EnterMatch(bob.services, rematch.Get());
  ASSERT_TRUE(UntilInRealTime([&] { return entered.IsEnded(); }));
  his = entered.Get();
  his.Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return t.Shown("GameplayScoresView/player") && IsPlaying(); }));
  EXPECT_EQ(started, std::vector<std::string>{"FriendMatch"});

  LoseConnection();
  const match::PlayerGameplayProfile& again = *his.Match.FindProfile(bob.id);
  ASSERT_TRUE(Until([&, tick = 0]() mutable {
    his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, again.Id)}));
    return t.Shown("EndMatchView/Rematch") && !t.Shown("LoadingView");
  }));
  t.Step(0.5);
  t.Click("EndMatchView/Rematch");
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
}

// A friend match's rules also hold for the rematch, and nobody wins or loses anything.
TEST_F(SeasonedPlayersMatchTest, FriendsPlayWithTheCardsThatTheyAgreedOn) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto string = [&] {
    return Caches().PlayerInventoryCache->ActiveDeck()[match::ItemType::STRING]->ItemId;
  };
  const std::string nylon(metagame::ItemConfigCollection::ROOKIE_STRING_ID), own = string();
  ASSERT_NE(own, nylon);
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  const auto account = [&] { return backEnd->GetServices().players.Find(bob.id); };
  ASSERT_TRUE(Until([&] { return !bob.id.empty() && account(); }));
  backend::FriendsOf(Account()).Add(bob.id);
  backend::FriendsOf(*account()).Add(Account().id);
  const int64_t coins = Player().SoftCurrency;
  const int32_t trophies = Player().Trophies;

  const auto challenge = bob.services->ClientQueue->RequestAsync(
      "metagame.friendsHandler.createFriendMatch", json::Object({{"friendPublicId", Account().id},
                                                                 {"tourId", "Tour1"},
                                                                 {"levelCap", 5},
                                                                 {"allowAllStrings", false}}));
  ASSERT_TRUE(Until([&] { return challenge.IsEnded() && t.Shown("FriendlyMatchPopupView/Accept"); }));
  // Otherwise this search would find Bob another match, and the player would wait in vain.
  const auto stopped =
      bob.services->ClientQueue->RequestAsync("metagame.matchmakingHandler.cancelMatchmaking");
  ASSERT_TRUE(Until([&] { return stopped.IsEnded(); }));
  t.Step(1);
  EXPECT_EQ(t.Read("MaxCardLevel/Option"), "Lv 5");
  t.Click("FriendlyMatchPopupView/Accept");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  match::ClientMatch::Settings his = std::move(search).Take();
  const auto play = [&] {
    his.Client->SendReadyForMatch();
    ASSERT_TRUE(Until([&] { return t.Shown("GameplayScoresView/player") && IsPlaying(); }));
    for (const std::string& id : {bob.id, Account().id})
      for (const match::PlayerItem& card : his.Match.FindProfile(id)->EquippedItems) EXPECT_LE(card.Level, 5);
    EXPECT_EQ(match::StringOf(*his.Match.FindProfile(Account().id)), nylon);
    const match::PlayerGameplayProfile& player = *his.Match.FindProfile(bob.id);
    ASSERT_TRUE(Until([&, tick = 0]() mutable {
      his.Client->SendInputs(match::InputMessage({match::ForfeitInputComponent(++tick, player.Id)}));
      return !t.Shown("GameplayScoresView/player");
    }));
    ASSERT_TRUE(Until([&] { return t.Shown("EndMatchView/Rematch"); }));
  };
  play();
  his.Client->Disconnect();
  ASSERT_TRUE(Until([&] { return !t.Shown("EndMatchView/Rematch"); }));
  metagame::MatchmakingClient matchmaking(metagame::MatchmakingMode::Default,
                                          bob.services->Clients->Matchmaking);
  const core::Task<metagame::FoundMatch> rematch = matchmaking.RequestRematch("Tour1", 5);
  // The balloon alone isn't enough: it may still say that the opponent has left.
  ASSERT_TRUE(Until([&] { return t.Shown("OpponentBalloon") && t.Shown("EndMatchView/Rematch"); }));
  t.Click("EndMatchView/Rematch");
  ASSERT_TRUE(UntilInRealTime([&] { return rematch.IsEnded(); }));
  const auto entered = ui::EnterMatch(bob.services, rematch.Get());
  ASSERT_TRUE(UntilInRealTime([&] { return entered.IsEnded(); }));
  his = entered.Get();
  play();
  t.Step(0.5);
  t.Click("EndMatchView/Continue");
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  EXPECT_EQ(string(), own) << "the next match isn't played with nylon";
  EXPECT_EQ(Player().SoftCurrency, coins);
  EXPECT_EQ(Player().Trophies, trophies);
  EXPECT_EQ(backend::Wallet(Account()).Balance("softCurrency"), coins);
}

// Players who challenge a friend often say so in another app. Meanwhile the game stands still, without a
// connection.
TEST_F(SeasonedPlayersMatchTest, AFriendAcceptsWhileTheChallengerLooksAtAnotherApp) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  LetBotsCome(600);
  Seeker bob(backEnd->Port());
  auto search = bob.FindMatch();
  const auto ask = [&](const std::string& route, json::Value wish) {
    return bob.services->ClientQueue->RequestAsync("metagame." + route, std::move(wish));
  };
  backend::Services& server = backEnd->GetServices();
  ASSERT_TRUE(Until([&] { return !bob.id.empty() && server.players.Find(bob.id); }));
  backend::FriendsOf(Account()).Add(bob.id);
  backend::FriendsOf(*server.players.Find(bob.id)).Add(Account().id);

  backend::Player& challenger = Account();
  const auto challenge = [&] {
    const json::Value open = challenger.data["friendMatches"];
    return open.IsArray() && open.Size() > 0 ? open[0] : json::Value();
  };
  hub->PresentViewController(
      ui::CreateFriendlyMatchPopupViewController(hub->Context(), {.PublicID = bob.id, .Name = "Bob"}));
  t.Step(1);
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return challenge().IsObject() && t.Shown("FriendlyMatchPopupView/Close"); }));
  // Bob stops searching, or the search would find another match.
  const auto stopped = ask("matchmakingHandler.cancelMatchmaking", json::Object());
  ASSERT_TRUE(Until([&] { return stopped.IsEnded(); }));

  const auto whileHidden = [&](const std::function<bool()>& holds) {
    return core::testing::Until(holds, [&] {
      core::DispatchQueue::Run();  // without frames of the game
      backEnd->Update();
    });
  };
  core::Application::SetPaused(true);
  ASSERT_TRUE(whileHidden([&] { return server.sessionsOf(challenger.id).empty(); }));
  const auto joining =
      ask("friendsHandler.friendMatchJoin", json::Object({{"matchId", challenge()["friendMatchId"]}}));
  ASSERT_TRUE(whileHidden([&] { return challenge()["joined"] == json::Array({bob.id}); }));
  core::Application::SetPaused(false);

  ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept") && !t.Shown("LoadingView"); }));
  t.Step(1);
  t.Click("FriendlyMatchPopupView/Accept");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  search.Get().Client->SendReadyForMatch();
  EXPECT_TRUE(Until([&] { return IsPlaying(); }));
}

TEST_F(OnlineMatchTest, PlayersWithTheSameLinkMeetInAMatch) {
  ASSERT_TRUE(Until([&] { return IsHome(); }));
  const auto find = [](Seeker& seeker, const char* code) {
    return seeker.FindMatch(metagame::MatchmakingMode::PartyMatch, "Tour3",
                            json::Object({{"matchCode", code}, {"configName", "default"}}));
  };
  Seeker stranger(backEnd->Port());
  const auto other = find(stranger, "deuce");  // waits first, but with another code
  ASSERT_TRUE(Until([&] { return !stranger.id.empty(); }));
  metagame::PartyMatchRequestHandler().SetPartyMatchRequest({.MatchCode = "ace", .ConfigName = "default"});
  Start();
  Seeker bob(backEnd->Port());
  const auto search = find(bob, "ace");
  ASSERT_TRUE(Until([&] { return search.IsEnded(); }));
  search.Get().Client->SendReadyForMatch();
  ASSERT_TRUE(Until([&] { return IsPlaying(); }));
  const auto& match = Matches().Match()->Match();
  EXPECT_EQ(match.Match().MatchType, "partyMatch");
  EXPECT_FALSE(other.IsEnded());
}

}  // namespace
}  // namespace app
