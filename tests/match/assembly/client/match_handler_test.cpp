#include "match/assembly/client/match_handler.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "match/assembly/client/i_match_presentation.h"
#include "match/assembly/client/match_build_context.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/shipped_content.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/messages/equipped_messages.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/gameplay_content.h"

namespace match {
namespace {

// Everything around a match. It logs the calls that it gets.
struct Dependencies final : IMatchScreen,
                            IEndMatchController,
                            IMatchNavigation,
                            IMatchRewardHandler,
                            IMatchAnalytics,
                            IPostMatchRefresh,
                            IMatchPresentation {
  void PresentLoading(std::string_view requester) override { Log("+" + std::string(requester)); }
  void DismissLoading(std::string_view requester) override { Log("-" + std::string(requester)); }
  void PresentConnectionError(std::string_view, std::function<void()> action) override {
    Log("retry?");
    retry = std::move(action);
  }
  void PresentDisconnectedError(std::string_view, std::function<void()> action) override {
    Log("leave?");
    leave = std::move(action);
  }
  void OnMatchEnded() override { Log("ended"); }
  void PresentEndMatch() override { Log("end-screen"); }

  void SetupActions(std::function<void()> unloadGameplay, std::function<void()> exitAction) override {
    unload = std::move(unloadGameplay);
    exit = std::move(exitAction);
  }
  void SetupResults(const core::OrderedMap<std::string, EndMatchPlayerResult>& results) override {
    Log("results:" + std::to_string(results.size()));
  }
  void ShowTapToContinue() override { Log("tap"); }
  bool VictoryAnimationCompleted() const override { return true; }
  void ShowEmoji(int32_t, const std::string&) override {}
  void ShowSpeech(int32_t, const std::string&) override {}

  void ExitMatch() override { Log("exit"); }
  void Leave() override { Log("left"); }
  void Cancel() override { Log("restart"); }
  void RequestPresentMatchWarning(std::string_view textKey) override { Log(std::string(textKey)); }

  void StartRecording() override { knowsMatch = true; }
  void ReceivePositionWaitTime(const std::vector<int32_t>&) override { EXPECT_TRUE(knowsMatch); }
  void MatchCancelled() override { knowsMatch = false; }
  void CurrencyReSyncEvent(const EndMatchPlayerResult&, bool wonMatch) override {
    Log(wonMatch ? "won" : "lost");
    throw std::runtime_error("nobody listens");
  }
  void SendRecordedEvents() override { Log("sent"); }
  void HandleReward(const MatchEndedMessage& message) override {
    Log("rewards:" + std::to_string(message.Result.at("ann").Score));
  }
  void Refresh(const EndMatchPlayerResult&, std::function<void()> action) override {
    Log("refresh");
    decided = std::move(action);
  }

  void CreateCharacterVisual(MatchBuildContext&, const PlayerGameplayProfile& profile, GameEntity&) override {
    Log("character:" + profile.Name);
  }
  void DestroyGameplayObjects() override { Log("destroyed"); }

  void Log(const std::string& what) { log += what + " "; }
  std::string TakeLog() { return std::exchange(log, {}); }
  std::string log;
  bool knowsMatch = false;  // reports about a match must come before it is forgotten
  std::function<void()> retry, leave, unload, exit, decided;
};

struct MatchHandlerTest : public ::testing::Test {
  void SetUp() override {
    // The old handler's destructor removes callbacks from a transport that the next handler shares, so it
    // must run first.
    handler.reset();
    core::Frame::Reset();
  }
  void TearDown() override {
    handler.reset();
    around->retry = around->leave = around->unload = around->exit = around->decided = nullptr;
    core::Frame::Reset();
  }

  void Handle(MatchData match, std::shared_ptr<GameplayClient> client) {
    static const MatchFactory factory{ClientMatchContent(ShippedContent().Server)};
    handler = core::Make<MatchHandler>(factory.CreateClientMatch({.Match = std::move(match),
                                                                  .PublicId = "ann",
                                                                  .Client = std::move(client),
                                                                  .Presentation = around}),
                                       MatchHandler::Dependencies{.Screen = around,
                                                                  .EndMatch = around,
                                                                  .Navigation = around,
                                                                  .Rewards = around,
                                                                  .Refresh = around,
                                                                  .Analytics = around});
  }

  std::shared_ptr<Dependencies> around = std::make_shared<Dependencies>();
  std::shared_ptr<MatchHandler> handler;
};

TEST_F(MatchHandlerTest, LeadsAMatchFromItsStartThroughTheResult) {
  LocalMatchOptions options;
  options.Seed = 4;
  options.Player.PlayerId = "ann";
  options.Player.Name = "Ann";
  options.Opponent = CreateLocalOpponent(ShippedContent(), "tutorial");
  options.Opponent.Name = "Bot";
  const auto server = CreateLocalMatch(ShippedContent(), std::move(options));
  server->Connect([&](const MatchData& match) { Handle(match, server->Client()); });
  for (int frame = 0; frame < 20; ++frame) core::Frame::Step();
  ASSERT_TRUE(handler);
  ASSERT_TRUE(handler->Match().Loop().IsRunning());
  EXPECT_EQ(around->TakeLog(), "character:Ann character:Bot -loading ");

  // Ann doesn't play, so she loses.
  const logging::Capture log;
  for (int frame = 0; frame < 60 * 600 && !handler->MatchEnded(); ++frame) core::Frame::Step();
  EXPECT_EQ(around->TakeLog(), "sent lost rewards:0 results:2 ended end-screen refresh ");
  around->decided();
  around->exit();
  EXPECT_EQ(around->TakeLog(), "tap exit ");

  around->unload();
  handler->Destroy();
  EXPECT_EQ(around->TakeLog(), "destroyed ");
  EXPECT_FALSE(handler->Match().Loop().IsRunning());
}

// The test plays the server at the other end of the connection.
struct MatchConnectionTest : MatchHandlerTest {
  void SetUp() override {
    Prepare();
    transport->Receive({GameplayMsg::StartMatch, StartGameMessage()});
    core::Frame::Step();
    around->TakeLog();
  }
  void Prepare() {
    MatchHandlerTest::SetUp();
    MatchData match;
    match.P1 = {.Id = 2, .PlayerId = "bob", .Team = Team::A};
    match.P2 = {.Id = 1, .PlayerId = "ann", .Team = Team::B};
    for (PlayerGameplayProfile* profile : {&match.P1, &match.P2})
      profile->AttributesWrapper = ShippedContent().Server.Gameplay->Presets.Get("average");
    const auto client = std::make_shared<GameplayClient>(ConnectionInfo(), transport);
    client->Connect("token", nullptr, nullptr, nullptr, false);
    Join();
    Handle(match, client);
  }
  void Join() {
    transport->Accept();
    transport->Receive({GameplayMsg::PrepareMatch, PrepareMatchMessage()});
  }

  std::shared_ptr<testing::FakeGameClient> transport = std::make_shared<testing::FakeGameClient>();
};

TEST_F(MatchConnectionTest, ALostConnectionIsRetriedUntilThePlayerCanOnlyLeave) {
  transport->Lose();
  EXPECT_EQ(around->TakeLog(), "+match_client ");
  for (int attempt = 1; attempt <= MatchHandler::MaximumConnectionRetries; ++attempt) {
    transport->onConnected = nullptr;
    transport->Fail(1, "");
    EXPECT_EQ(around->TakeLog(), "retry? ");
    around->retry();
    core::Frame::Step(0.1, 39);
    EXPECT_FALSE(transport->onConnected);  // waits before the next attempt
    core::Frame::Step(0.1, 2);
    ASSERT_TRUE(transport->onConnected);
    EXPECT_EQ(around->TakeLog(), "+match_client ");
  }
  transport->Fail(1, "");
  around->leave();
  EXPECT_EQ(around->TakeLog(), "leave? left ");
}

TEST_F(MatchConnectionTest, ComesBackAfterAPause) {
  handler->OnApplicationPause(true);
  EXPECT_FALSE(transport->connected);
  EXPECT_EQ(around->TakeLog(), "");
  handler->OnApplicationPause(false);
  Join();
  EXPECT_EQ(around->TakeLog(), "+match_client -match_client ");

  const logging::Capture log;
  transport->Receive({GameplayMsg::EndMatch, MatchEndedMessage()});
  around->TakeLog();
  handler->OnApplicationPause(true);
  EXPECT_TRUE(transport->connected);  // the connection stays, because the opponent may ask for a rematch
}

// The server may have missed that the player is ready, or the player may have missed the start.
TEST_F(MatchConnectionTest, SaysAgainThatThePlayerIsReadyAfterALossBeforeTheStart) {
  Prepare();
  transport->Lose();
  Join();
  EXPECT_EQ(transport->sent.back().Code(), GameplayMsg::ReadyForMatch);
  transport->Receive({GameplayMsg::StartMatch, StartGameMessage()});
  EXPECT_TRUE(handler->Match().Loop().IsRunning());
}

TEST_F(MatchConnectionTest, EndsWithoutRewardsWhenTheServerCancelsOrSendsNoResult) {
  const logging::Capture log;
  transport->Receive({GameplayMsg::EndMatch, MatchEndedMessage()});
  EXPECT_EQ(around->TakeLog(), "sent results:0 ended end-screen tap ");
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  EXPECT_EQ(around->TakeLog(), "");

  SetUp();
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  EXPECT_EQ(around->TakeLog(), "match_server_canceled sent -match_client -loading restart ");

  SetUp();
  // The match has ended, but its result can't be booked.
  handler->Match().Contexts().gameState.CreateEntity().AddEndGame(Team::A, {});
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  EXPECT_EQ(around->TakeLog(), "match_result_delayed sent -match_client -loading restart ");

  SetUp();  // the match's last point is known, but the device hasn't played up to it yet
  GameStateRemoteStateComponent last;
  last.ScoreTeamB = 99;
  transport->Receive({GameplayMsg::StateChangeGameState, last});
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  EXPECT_EQ(around->TakeLog(), "match_result_delayed sent -match_client -loading restart ");
}

}  // namespace
}  // namespace match
