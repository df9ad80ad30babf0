#include "match/assembly/server/gameplay_match_server.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/netcode/server/server_cheats.h"
#include "match/simulation/config/gameplay_content.h"

using namespace match;

namespace {

struct Host : IMatchHost {
  void Send(const Packet& packet, std::span<const int32_t> connections) override {
    for (const int32_t connection : connections) {
      sent += std::to_string(connection) + ":" + std::to_string(static_cast<int>(packet.Code())) + " ";
      last.emplace(packet);
    }
  }
  void ReportResult(const MatchResult& r,
                    std::function<void(std::optional<MatchEndedMessage>)> answered) override {
    result = r;
    answer = std::move(answered);
  }
  void ReportCancelled(const MatchData&, const std::vector<std::string>& absent) override {
    ++cancelled;
    missing = absent;
  }
  std::optional<PlayerGameplayProfile> WithString(const PlayerGameplayProfile& profile,
                                                  const std::string& itemId,
                                                  const std::string& packId) override {
    if (!itemId.starts_with("string")) return std::nullopt;
    PlayerGameplayProfile changed = profile;
    changed.EquippedItems = {{itemId, 0, ItemType::STRING}};
    changed.ConsumablePackId = packId;
    return changed;
  }
  std::string Sent() { return std::exchange(sent, ""); }

  std::string sent;
  std::optional<Packet> last;
  std::optional<MatchResult> result;
  std::function<void(std::optional<MatchEndedMessage>)> answer;
  int cancelled = 0;
  std::vector<std::string> missing;
};

class MatchServer : public ::testing::Test {
 protected:
  void SetUp() override {
    core::Frame::Reset();
    static const auto content = ServerMatchContent::Load("content");
    ServerMatch::Settings settings;
    settings.Match.MatchId = "m1";
    settings.Match.Seed = 5;
    settings.Match.PointsToWinGame = 5;
    settings.Match.DisconnectionForfeitAllowed = true;
    for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
      const bool first = player == &settings.Match.P1;
      player->Id = first ? 1 : 2;
      player->Team = first ? Team::A : Team::B;
      player->PlayerId = first ? "ann" : "bob";
      player->AccessToken = player->PlayerId + "'s token";
      player->AttributesWrapper = content.Gameplay->Presets.Get("average");
    }
    settings.Services.Provide(cheats);
    server->CreateMatch(content, std::move(settings));
    server->OnInputs.Add<&Listener::HearInputs>(listener.get());
  }
  void TearDown() override {
    server.reset();
    core::Frame::Reset();
  }
  struct Listener : core::Object {
    size_t inputs = 0;
    void HearInputs(InputMessage& message) { inputs += message.Inputs.size(); }
  };
  void JoinBoth() {
    for (const int16_t id : {1, 2}) {
      server->AddConnection(id, 10 + id);
      server->ReceivedJoinMatch(10 + id, false);
    }
    host->Sent();
  }
  MatchEnd End(int a, int b) {
    MatchEnd end;
    end.Teams = {{{Team::A, a, {}}, {Team::B, b, {}}}};
    return end;
  }

  std::shared_ptr<Host> host = std::make_shared<Host>();
  std::shared_ptr<ServerCheats> cheats;  // null as on servers for players
  std::shared_ptr<Listener> listener = std::make_shared<Listener>();
  std::shared_ptr<GameplayMatchServer> server = core::Make<GameplayMatchServer>(host, MatchServerTimes());
};

struct DevelopmentServer : MatchServer {
  DevelopmentServer() { cheats = std::make_shared<ServerCheats>(); }
};

}  // namespace

TEST_F(MatchServer, LetsInWhoeverHasATokenAndPreparesWhenBothAreThere) {
  EXPECT_EQ(server->FindByToken("ann's token")->Id, 1);
  EXPECT_EQ(server->FindByToken("ann"), nullptr);
  EXPECT_EQ(server->FindByToken(""), nullptr);
  server->AddConnection(1, 11);
  server->ReceivedJoinMatch(11, true);
  server->ReceivedJoinMatch(11, true);
  EXPECT_EQ(host->Sent(), "");
  server->AddConnection(2, 12);
  server->ReceivedJoinMatch(12, false);
  EXPECT_EQ(host->Sent(), "11:4000 12:4000 ");
  ByteReader reader(host->last->Body());
  const auto prepare = reader.ReadMessage<PrepareMatchMessage>();
  EXPECT_EQ(prepare.GameIds.at("bob"), 2);
  EXPECT_EQ(prepare.StartDelay, 9);
  server->Update(100);
  EXPECT_EQ(host->cancelled, 0);
}

TEST_F(MatchServer, IsCancelledWhenTheSecondPlayerNeverJoins) {
  server->AddConnection(1, 11);
  server->ReceivedJoinMatch(11, false);
  server->Update(14.9);
  EXPECT_EQ(host->Sent(), "");
  server->Update(0.2);
  EXPECT_EQ(host->Sent(), "11:4030 ");
  EXPECT_EQ(host->cancelled, 1);
  EXPECT_EQ(host->missing, std::vector<std::string>{"bob"});
  EXPECT_TRUE(server->CanBeDestroyed());
}

TEST_F(MatchServer, StartsWhenBothAreReadyOrTheWaitIsOver) {
  JoinBoth();
  server->ReceivedReadyForMatch(11);
  server->Update(22.9);
  EXPECT_FALSE(server->HasStarted());
  server->Update(0.2);
  EXPECT_TRUE(server->HasStarted());
  server->ReceivedReadyForMatch(12);  // the match has begun, so the late player is told separately
  EXPECT_EQ(host->Sent(), "12:4010 ");
}

// Games of earlier releases don't say again that they are ready, but ask whether the match has begun.
TEST_F(MatchServer, StartsOnceTwoGamesOfAnEarlierReleaseHaveReturned) {
  JoinBoth();
  server->ReceiveMatchRejoinCheck(11);
  EXPECT_FALSE(server->HasStarted());
  server->ReceiveMatchRejoinCheck(12);
  EXPECT_TRUE(server->HasStarted());
  EXPECT_EQ(host->Sent(), "11:5020 12:5020 ");
}

// Otherwise two strangers could hold a room of the server for ever.
TEST_F(MatchServer, EndsThoughBothPlayersStaySilent) {
  JoinBoth();
  double minutes = 0;
  for (constexpr double step = 0.1; !server->CanBeDestroyed() && minutes < 20; minutes += step / 60) {
    server->Update(step);
    core::Frame::Step(step);
  }
  EXPECT_LT(minutes, 14);
}

TEST_F(MatchServer, NobodyStartsAMatchWithoutTheirOpponent) {
  server->AddConnection(1, 11);
  server->ReceivedJoinMatch(11, false);
  for (int i = 0; i < 3; ++i) server->ReceivedReadyForMatch(11);
  EXPECT_FALSE(server->HasStarted());
  server->AddConnection(2, 12);
  server->ReceivedJoinMatch(12, false);
  for (int i = 0; i < 3; ++i) server->ReceivedReadyForMatch(11);
  EXPECT_FALSE(server->HasStarted());
  server->ReceivedReadyForMatch(12);
  EXPECT_TRUE(server->HasStarted());
}

// Strangers can watch a match and leave again any number of times. If each got a new number, the numbers
// would wrap around to those of the players, who would then hear nothing more.
TEST_F(MatchServer, NewSpectatorsGetTheNumbersOfThoseWhoHaveLeft) {
  std::vector<int16_t> numbers;
  const auto note = server->OnSpectatorJoin.Add([&](int16_t number) { numbers.push_back(number); });
  for (const int32_t connection : {21, 22}) server->AddSpectatorConnection(connection);
  server->RemoveConnection(21);
  for (const int32_t connection : {23, 24}) server->AddSpectatorConnection(connection);
  EXPECT_EQ(numbers, (std::vector<int16_t>{3, 4, 3, 5}));
}

TEST_F(MatchServer, AppliesBothChoicesOfStringsOnceAndOnlyStrings) {
  JoinBoth();
  EquippingMessage choice;
  choice.PlayerId = 1;
  choice.ItemId = "string of gold";
  server->ReceivedEquipped(11, choice);
  server->ReceivedEquipped(12, choice);  // the choice of another player
  choice.PlayerId = 2;
  choice.ItemId = "racket";
  server->ReceivedEquipped(12, choice);
  server->Update(4.1);
  EXPECT_EQ(host->Sent(), "11:1500 12:1500 ");
  EXPECT_EQ(server->Match().P1.EquippedItems.at(0).Id, "string of gold");
  server->Update(10);
  EXPECT_EQ(host->Sent(), "");

  // Bob has missed the answer and asks again.
  choice.ItemId = "string of silver";
  server->ReceivedEquipped(12, choice);
  EXPECT_EQ(host->Sent(), "12:1500 ");
  ByteReader reader(host->last->Body());
  EXPECT_EQ(reader.ReadMessage<EquippedMessage>().PlayerItemIds.at(1), "string of gold");
  EXPECT_TRUE(server->Match().P2.EquippedItems.empty());
}

TEST_F(MatchServer, RelaysOnlyTheSendersOwnInputs) {
  JoinBoth();
  ForfeitInputComponent own, foreign;
  own.OwnerId = 1;
  foreign.OwnerId = 2;
  InputMessage message({own, foreign, own});
  logging::Capture log;
  server->ReceivedInputs(11, message);
  EXPECT_EQ(listener->inputs, 2u);
  InputMessage spectators({own});
  server->ReceivedInputs(99, spectators);
  EXPECT_EQ(listener->inputs, 2u);
}

// The server keeps each input until the match ends, so a single player could take all of its memory.
TEST_F(MatchServer, RefusesAFloodOfInputs) {
  JoinBoth();
  const auto send = [&](int32_t connection, int16_t player, size_t count) {
    ForfeitInputComponent input;
    input.OwnerId = player;
    InputMessage message(std::vector<InputPayload>(count, input));
    server->ReceivedInputs(connection, message);
  };
  send(11, 1, 1000);
  EXPECT_THROW(send(11, 1, 1), PacketError);
  EXPECT_EQ(listener->inputs, 1000u);
  send(12, 2, 1);
  server->Update(1);
  send(11, 1, 30);
  EXPECT_EQ(listener->inputs, 1031u);
}

// The server tells both players of each join. One who joins again and again could cut off the opponent.
TEST_F(MatchServer, RefusesAFloodOfJoinsAndLetsThePlayerInLater) {
  JoinBoth();
  server->ForceStart();
  int32_t connection = 20;
  for (int i = 0; i < 19; ++i) server->AddConnection(1, ++connection);
  host->Sent();
  for (int i = 0; i < 50; ++i) EXPECT_THROW(server->AddConnection(1, ++connection), PacketError);
  EXPECT_EQ(host->Sent(), "");
  server->AddConnection(2, 22);
  server->Update(1);
  server->AddConnection(1, ++connection);
  EXPECT_THROW(server->AddConnection(1, ++connection), PacketError);
}

TEST_F(MatchServer, ReportsTheResultAndAnswersThePlayers) {
  JoinBoth();
  server->ForceStart();
  host->Sent();
  server->SendMatchEnd(End(4, 5));
  server->SendMatchEnd(End(0, 5));
  EXPECT_EQ(host->result->Winner.PlayerId, "bob");
  EXPECT_EQ(host->result->WinnerPoints, 5);
  EXPECT_EQ(host->result->LoserPoints, 4);
  host->answer(MatchEndedMessage());
  EXPECT_EQ(host->Sent(), "11:4020 12:4020 ");
  server->PreparingMatch(12);
  EXPECT_EQ(host->Sent(), "12:4020 ");
  server->RemoveConnection(11);
  EXPECT_FALSE(server->CanBeDestroyed());
  server->RemoveConnection(12);
  EXPECT_TRUE(server->CanBeDestroyed());
}

// A player may hide the game for a call, for instance. Bots leave as soon as they have the result.
TEST_F(MatchServer, APlayerWhoReturnsWithinAMinuteOfTheEndGetsTheResult) {
  for (const bool comesBack : {true, false}) {
    if (!comesBack) {  // the same with another match
      server = core::Make<GameplayMatchServer>(host, MatchServerTimes());
      SetUp();
    }
    JoinBoth();
    server->ForceStart();
    server->RemoveConnection(11);
    server->SendMatchEnd(End(0, 5));
    host->answer(MatchEndedMessage());
    server->RemoveConnection(12);
    server->Update(30);
    EXPECT_FALSE(server->CanBeDestroyed());
    if (comesBack) {
      server->AddConnection(1, 21);
      host->Sent();
      server->ReceivedJoinMatch(21, false);
      EXPECT_EQ(host->Sent(), "21:4000 ");
      server->PreparingMatch(21);
      EXPECT_EQ(host->Sent(), "21:4020 ");
      server->ReceivedReadyForMatch(21);  // only now does a game that was started again listen
      EXPECT_EQ(host->Sent(), "21:4010 21:4020 ");
      server->RemoveConnection(21);
    } else {
      server->Update(31);
    }
    EXPECT_TRUE(server->CanBeDestroyed());
  }
}

TEST_F(MatchServer, AReturningWinnerGetsTheResultEvenIfBothPlayersWereAway) {
  JoinBoth();
  server->ForceStart();
  for (const int connection : {11, 12}) server->RemoveConnection(connection);
  server->SendMatchEnd(End(0, 5));
  host->answer(MatchEndedMessage());
  server->Update(50);
  EXPECT_FALSE(server->CanBeDestroyed());
  server->AddConnection(2, 22);
  server->ReceivedJoinMatch(22, false);
  host->Sent();
  server->ReceivedReadyForMatch(22);
  EXPECT_EQ(host->Sent(), "22:4010 22:4020 ");
  server->Update(11);
  EXPECT_TRUE(server->CanBeDestroyed());
}

TEST_F(MatchServer, LookingAtTheResultKeepsNoRoom) {
  JoinBoth();
  server->ForceStart();
  server->SendMatchEnd(End(5, 0));
  server->Update(100);  // the back end takes its time to answer
  host->answer(MatchEndedMessage());
  server->Update(59);
  EXPECT_FALSE(server->CanBeDestroyed());
  server->Update(2);
  EXPECT_TRUE(server->CanBeDestroyed());
  EXPECT_EQ(host->cancelled, 0);
}

TEST_F(MatchServer, AFailedReportCancelsTheMatchForThePlayers) {
  JoinBoth();
  server->ForceStart();
  host->Sent();
  server->SendMatchEnd(End(5, 0));
  host->answer(std::nullopt);
  EXPECT_EQ(host->Sent(), "11:4030 12:4030 ");
}

TEST_F(MatchServer, APlayerWhoLeavesForfeitsUnlessTheyReturnInTime) {
  JoinBoth();
  server->ForceStart();
  host->Sent();
  const auto forfeits = [&] { return server->HasEnded(); };
  server->RemoveConnection(11);
  EXPECT_EQ(host->Sent(), "12:5010 ");
  server->Update(19);
  server->AddConnection(1, 21);
  server->ReceivedJoinMatch(21, false);
  server->Update(19);
  EXPECT_FALSE(forfeits());
  EXPECT_EQ(host->Sent(), "12:5000 12:4000 21:4000 ");

  server->RemoveConnection(12);
  server->RemoveConnection(21);
  server->Update(20.1);
  ASSERT_TRUE(host->result);
  EXPECT_TRUE(host->result->IsDisconnection);
  EXPECT_EQ(host->result->WinnerPoints, 0);
  EXPECT_TRUE(server->CanBeDestroyed());
}

TEST_F(MatchServer, AReturningPlayerStopsOnlyTheirOwnForfeit) {
  JoinBoth();
  server->ForceStart();
  for (const int connection : {11, 12}) server->RemoveConnection(connection);
  server->Update(10);
  server->AddConnection(1, 21);
  server->ReceivedJoinMatch(21, false);
  server->Update(10.1);
  EXPECT_EQ(server->Contexts().input.GetGroup(InputMatcher::PreForfeitInput).Single().owner().Id, 2);
}

TEST_F(MatchServer, ReplaysAlsoEndWithTheForfeitOfAnAbsentPlayer) {
  JoinBoth();
  server->ForceStart();
  const auto play = [&](double seconds) {
    for (double time = 0; time < seconds && !host->result; time += 0.05) core::Frame::Step(0.05);
  };
  play(3);
  server->RemoveConnection(11);
  server->Update(20.1);
  play(60);
  ASSERT_TRUE(host->result);
  const auto replay = std::make_shared<Replay>(
      ExtractReplay(server->Contexts(), server->Match(), GameplayRemoteConfig(), ReplayOutcome()));
  const match::testing::Rerun rerun(replay);
  match::testing::RunToItsEnd(rerun.Match, *rerun.Server);
  const GameStateEntity& state =
      rerun.Match.Contexts().gameState.GetGroup(GameStateMatcher::EndGame).Single();
  EXPECT_EQ(state.endGame().Forfeiters, std::vector<int32_t>{1});
  EXPECT_EQ(state.endGame().Winner, Team::B);
}

TEST_F(DevelopmentServer, TheTargetsOfACheatAreRelativeToItsSender) {
  using Message = GameplayFeaturesCheatMessage;
  using Players = std::vector<int16_t>;
  const std::pair<int32_t, Players> cases[] = {
      {Message::NoOne, {}}, {Message::Me, {2}}, {Message::Opponent, {1}}, {Message::Everyone, {2, 1}}};
  for (const auto& [target, players] : cases) {
    SCOPED_TRACE(target);
    Message message;
    message.AccessToken = "bob's token";
    message.AddTriggerToTarget = message.RemoveTriggerToTarget = message.RemoveSignatureMoveToTarget =
        message.MakeTargetMaxStackSmaller = message.AddSignatureToTarget = target;
    message.MakeTargetHaveStrongestDeck = target;
    message.WhichSignatureMoveToAdd = int32_t(SignatureMoveType::CantKeepUp);
    server->ReceivedCheats(message);
    for (auto* meant : {&cheats->TriggersToAdd, &cheats->TriggersToRemove, &cheats->SignatureMovesToRemove,
                        &cheats->SmallerMaxStacks})
      EXPECT_EQ(std::exchange(*meant, {}), players);
    EXPECT_EQ(std::exchange(cheats->SignatureMovesToAdd, {}).size(), players.size());
    const Players strongestFirst = target == Message::Opponent ? Players{1, 2} : Players{2, 1};
    EXPECT_EQ(std::exchange(cheats->StrongestDecks, {}), target ? strongestFirst : Players());
    EXPECT_EQ(cheats->DeckPowerForEveryone, target == Message::Everyone);
  }
}

TEST_F(DevelopmentServer, ClientsHearOfNewStatsWhenTheMatchStarts) {
  GameplayFeaturesCheatMessage message;
  message.AccessToken = "ann's token";
  message.StatsOverride = true;
  message.StatsOverrideInfo = R"({"speed":5})";
  server->ReceivedCheats(message);
  message.AccessToken = "nobody's token";
  message.StatsOverrideInfo = "";
  server->ReceivedCheats(message);
  JoinBoth();
  server->SendStartGame();
  ByteReader reader(host->last->Body());
  const auto start = reader.ReadMessage<StartGameMessage>();
  EXPECT_EQ(start.StatsOverrides, (core::OrderedMap<int16_t, std::string>{{1, R"({"speed":5})"}}));
}

TEST_F(MatchServer, EachLineOfItsLogNamesTheMatchAndBothPlayers) {
  const logging::Capture log(logging::Level::Information);
  JoinBoth();
  EquippingMessage choice;
  choice.PlayerId = 1;
  choice.ItemId = "no string";
  server->ReceivedEquipped(11, choice);
  choice.ItemId = "string of gold";
  server->ReceivedEquipped(11, choice);
  server->ReceivedJoinMatch(99, false);
  server->ReceivedReadyForMatch(11);
  server->ReceiveMatchRejoinCheck(12);
  InputMessage inputs({ForfeitInputComponent(1, 2)});
  server->ReceivedInputs(11, inputs);
  EXPECT_EQ(log.Lines().size(), 7u);
  for (const std::string& line : log.Lines())
    EXPECT_NE(line.find(R"("MatchId":"m1","Players":["ann","bob"])"), std::string::npos) << line;
}
