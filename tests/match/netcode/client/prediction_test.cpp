/*
 * Plays one match twice, in a server world and in a client world of player 1, and checks how the
 * client's prediction meets the server's states. Inputs go to both worlds at once, while a server
 * state becomes a packet that a test holds back and hands to the fake transport when it likes. The
 * client then compares the state with its own records during a step, takes over the server's
 * values where they differ and simulates the ticks since then again. The last tests cover which
 * recorded inputs may be repeated and how the game state is taken over.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/ecs/feature.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/score_component.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/input_context.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/client/fast_forward_systems.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/netcode/netcode_systems.h"
#include "match/rules/input/cleanup_systems.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/match_world.h"
#include "match/simulation/systems/add_system.h"

namespace match {
namespace {

// Turns override reports into plain strings, so that a test can compare the whole list at once.
// The parts are the kind, the local tick, the server's tick, the id and the reason, as in "player
// 4 4 1 First divergent component: Movement". The other two reports are ignored.
struct Overrides final : IGameplayAnalytics {
  void BallStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t ownerId,
                              const std::string& message) override {
    events.push_back("ball " + std::to_string(localTick) + " " + std::to_string(remoteTick) + " " +
                     std::to_string(ownerId) + " " + message);
  }
  void PlayerStateOverrideEvent(int32_t localTick, int32_t remoteTick, int32_t playerId,
                                const std::string& message) override {
    events.push_back("player " + std::to_string(localTick) + " " + std::to_string(remoteTick) + " " +
                     std::to_string(playerId) + " " + message);
  }
  void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
  void SetTimeScaleMonitoringResults(float, float, float) override {}
  std::vector<std::string> events;
};

using Events = std::vector<std::string>;

// The same match on a server and on the client of player 1. The server's states arrive when the test delivers
// them.
class PredictionTest : public ::testing::Test {
 protected:
  // The client alone marks player 1 as local. In the client, player 1 is therefore predicted and
  // corrected, while player 2 is an opponent that follows the server.
  PredictionTest() {
    transport->connected = true;
    AddPlayers(server);
    AddPlayers(client);
    Player(client, 1).isLocal(true);
  }

  static void AddPlayers(testing::MatchWorld& world) {
    world.AddPlayer(1, {0, 0, -10});
    world.AddPlayer(2, {0, 0, 10});
  }
  static GameEntity& Player(testing::MatchWorld& world, int32_t id) {
    return world.contexts.game.GetEntitiesWithPlayer(id).Single();
  }
  static GameEntity& Ball(testing::MatchWorld& world) {
    return world.contexts.game.GetEntitiesWithBall(1).Single();
  }
  // One coordinate is enough to compare the worlds, because the tests change positions and aim
  // moves along x alone.
  static float PlayerX(testing::MatchWorld& world, int32_t id = 1) {
    return Player(world, id).position().Position.x;
  }

  // Server and client get the input at once, as over an ideal network.
  void Move(float x) {
    // The tick is read from each world itself, so the move belongs to the tick that the next
    // Step() simulates there. The rally identifier 3 goes on the same input entity as the move and
    // is sent along with it.
    for (testing::MatchWorld* world : {&server, &client}) {
      InputEntity& input = world->Input();
      input.AddMoveInput(world->NextTick(), 1, {x, 0, -10});
      input.AddRallyIdentifier(3);
    }
  }
  // Both worlds advance by the same number of ticks, so their clocks stay equal until a test sets
  // a clock or steps one world alone.
  void Step(int32_t steps = 1) {
    server.Step(steps);
    client.Step(steps);
  }

  // The entity is written to bytes at once: a packet made before further steps still carries the
  // old tick and position, which is how the tests imitate latency. Just the player's message has
  // the wipeout flag, and it stands before the entity's data.
  static Packet StateOf(const GameEntity& entity, bool wipeout = false) {
    ByteWriter writer;
    writer.StartMessage(entity.hasPlayer() ? GameplayMsg::StateChangePlayer : GameplayMsg::StateChangeBall);
    if (entity.hasPlayer()) writer.Write(wipeout);
    EntityNetworkSerializer::Serialize(entity, writer);
    return Packet(writer);
  }

  // The returned function reads the fixture's transport and overrides through this, so whatever
  // world is built with it sends to the same fake transport and reports to the same list. It must
  // not be run after the fixture is gone.
  std::function<void(SystemRegistry&, core::Services&)> Netcode() const {
    return [this](SystemRegistry& registry, core::Services& services) {
      RegisterNetcodeSystems(registry);
      AddSystem<InputCleanupSystem>(registry);
      services.Provide(std::make_shared<GameplayClient>(ConnectionInfo(), transport));
      services.Provide<IGameplayAnalytics>(overrides);
    };
  }

  // The transport and the overrides have to stay above the client. Members are built in the order
  // of their declaration, and the client is given a function that reads both.
  std::shared_ptr<testing::FakeGameClient> transport = std::make_shared<testing::FakeGameClient>();
  std::shared_ptr<Overrides> overrides = std::make_shared<Overrides>();
  testing::MatchWorld server{{"SimulationSystems"}};
  // The systems of a client's step, starting in the middle: the next step's reconciliation runs at the end.
  testing::MatchWorld client{
      {"SimulationSystems", "LocalBallSystem", "ClientHistoryWriterSystems", "InputSerializerSystem",
       "InputCleanupSystem", "StateCleanupSystem", "DisableClockableSystem", "ClientReconciliationSystems",
       "EnableClockableSystem"},
      7,
      Netcode()};
};

TEST_F(PredictionTest, IsLeftAloneWhenTheServerAgrees) {
  for (int i = 0; i < 10; ++i) {
    Move(0.5f * static_cast<float>(i + 1));
    Step();
    // The state is four ticks old on arrival. In the first round it is of tick 1, arrives after
    // step 5 and is compared at the end of step 6.
    const Packet state = StateOf(Player(server, 1));
    Step(4);
    transport->Receive(state);
    Step();
  }
  EXPECT_EQ(overrides->events, Events());
  // Without this check, two players who never moved would pass the next line as well.
  EXPECT_NE(PlayerX(client), 0);
  EXPECT_EQ(PlayerX(client), PlayerX(server));
  EXPECT_EQ(client.contexts.history.Count(), 0u);  // the server has confirmed everything
}

TEST_F(PredictionTest, IsCorrectedAndCatchesUpWhenTheServerDiffers) {
  Step(3);
  // Just the server's player is moved, so the worlds differ from here on although they get the
  // same inputs.
  Player(server, 1).ReplacePosition({1, 0, -10});
  Move(3);
  Step();
  // This is the state of tick 4. Three more steps take both worlds to tick 7 before it arrives.
  const Packet state = StateOf(Player(server, 1));
  Step();
  Move(-3);  // not confirmed yet when the correction arrives
  Step(2);
  EXPECT_NE(PlayerX(client), PlayerX(server));

  // The following step simulates tick 8, finds the difference at tick 4 and repeats ticks 5 to 8
  // from the server's state. The move to -3 belongs to tick 6, so it has to be played again for
  // the positions to meet.
  transport->Receive(state);
  Step();
  EXPECT_EQ(overrides->events, Events{"player 4 4 1 First divergent component: Movement"});
  EXPECT_EQ(PlayerX(client), PlayerX(server));
  EXPECT_EQ(Player(client, 1).clock().Tick, 8);
  EXPECT_FALSE(Player(client, 1).hasFastForward());

  // The client has recorded the repeated ticks again, so the server confirms them without another correction.
  Move(0);
  Step();
  transport->Receive(StateOf(Player(server, 1)));
  Step(5);
  EXPECT_EQ(PlayerX(client), PlayerX(server));
  EXPECT_EQ(overrides->events.size(), 1u);
}

TEST_F(PredictionTest, AnImpossibleTickIsForgottenWithTheNextState) {
  Step(3);
  // The reference writes straight into the server's clock, so the real tick must be put back
  // before the server steps on.
  int32_t& tick = Player(server, 1).clock().Tick;
  const int32_t real = std::exchange(tick, 1'000'000);
  transport->Receive(StateOf(Player(server, 1)));
  // The highest tick is refused on receipt with a PacketError, while 1,000,000 is accepted and has
  // to be overruled by a later state.
  tick = INT32_MAX;
  EXPECT_THROW(transport->Receive(StateOf(Player(server, 1))), PacketError);
  tick = real;
  Step();
  const Packet state = StateOf(Player(server, 1));
  transport->Receive(state);
  Step();
  // After three steps the real tick is 3, and the next state is of tick 4. The client ends on
  // exactly that tick, though the server's clock has gone on to 5.
  EXPECT_EQ(Player(client, 1).clock().Tick, real + 1);  // not 1,000,000: half a day would be simulated
}

TEST_F(PredictionTest, AStateThatCannotBeSimulatedAgainFailsOnce) {
  struct Failing final : ecs::IExecuteSystem {
    int tries = 0;
    void Execute() override {
      ++tries;
      throw core::InvalidOperation("no contact");
    }
  };
  const auto failing = std::make_shared<Failing>();
  // This feature stands in for the simulation that the system repeats, so catching up fails at its
  // first tick.
  const auto systems = std::make_shared<ecs::Feature>();
  systems->Add(failing);
  FastForwardSystem again(client.contexts, client.contexts.game.GetGroup(GameMatcher::FastForward), systems);
  GameEntity& player = Player(client, 1);
  player.ReplaceFastForward(3);
  const InputEntity& input = client.contexts.input.CreateEntity();
  const logging::Capture log;
  // The exception has to stay inside Execute, or the test would end here. The second call finds
  // nothing left to repeat, so the count of tries stays at 1 and a failing state can't fail again
  // in later steps.
  again.Execute();
  again.Execute();
  EXPECT_EQ(failing->tries, 1);
  EXPECT_FALSE(player.isClockable());
  EXPECT_FALSE(input.isWaiting());  // otherwise no further input of the player would count
}

TEST_F(PredictionTest, AWipeoutForgetsTheInputsAheadOfIt) {
  Step(3);
  Player(server, 1).ReplacePosition({1, 0, -10});
  // The state is of tick 3 and is flagged as a wipeout. The move that follows is for tick 4, ahead
  // of the state.
  const Packet state = StateOf(Player(server, 1), true);
  Move(3);
  Step(2);
  ASSERT_GT(PlayerX(client), 0);
  transport->Receive(state);
  Step();
  // An ordinary correction would repeat the move and lead the player on towards x = 3. After a
  // wipeout the player stays at the server's x = 1, although the clock still catches up from tick
  // 3 to tick 6.
  EXPECT_EQ(PlayerX(client), 1);
  EXPECT_EQ(Player(client, 1).clock().Tick, 6);
  EXPECT_EQ(client.contexts.history.Count(), 0u);
}

TEST_F(PredictionTest, CatchingUpAnswersNoOldEvents) {
  for (testing::MatchWorld* world : {&server, &client}) {
    world->gameState.AddServe(1, 100);  // strokes are counted from this tick on
    world->Step();
    // The count is set by hand in both worlds, as nobody strikes here. It is the value that
    // catching up has to leave alone.
    Player(*world, 1).rallyPlayerStrokeCounter().count = 2;
  }
  Player(server, 1).ReplacePosition({1, 0, -10});
  transport->Receive(StateOf(Player(server, 1)));
  client.Step(3);
  // The server's position shows that the correction has taken place. Otherwise an ignored state
  // would leave the count at 2 too.
  ASSERT_EQ(PlayerX(client), 1);
  EXPECT_EQ(Player(client, 1).rallyPlayerStrokeCounter().count, 2);
}

TEST_F(PredictionTest, ACorrectionLosesNothingThatThePlayerHasJustAskedFor) {
  // Catching up and sending run in the same step here. The world shares the fixture's transport,
  // and the fixture's own client isn't stepped, so a packet found there comes from this world.
  testing::MatchWorld world{{"FastForwardPlayerSystem", "InputSerializerSystem"}, 7, Netcode()};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  player.isLocal(true);
  player.AddFastForward(3);
  // The emoji waits to be sent while the player still has ticks to catch up. If catching up
  // removed the waiting inputs, nothing would be left to send.
  world.Input().AddEmojiInput(1, 1, "smile");
  world.Step();
  EXPECT_FALSE(player.hasFastForward());
  EXPECT_EQ(transport->sent.size(), 1u);
}

TEST_F(PredictionTest, OpponentsFollowTheServerFromItsTick) {
  Step(2);
  Player(server, 2).ReplacePosition({4, 0, 10});
  transport->Receive(StateOf(Player(server, 2)));
  // A second state arrives before the first has been taken. The client takes one per step, in the
  // order of arrival, so neither is skipped.
  Player(server, 2).ReplacePosition({5, 0, 10});
  Player(server, 2).clock().Tick = 6;
  transport->Receive(StateOf(Player(server, 2), true));
  Step();
  EXPECT_EQ(PlayerX(client, 2), 4);
  // The opponent's clock had reached 3 and goes back to 2, the tick of the state. An opponent
  // isn't simulated forward again as the local player is.
  EXPECT_EQ(Player(client, 2).clock().Tick, 2);
  EXPECT_FALSE(Player(client, 2).hasResetPlayerVisual());
  Step();
  EXPECT_EQ(PlayerX(client, 2), 5);
  EXPECT_EQ(Player(client, 2).clock().Tick, 6);
  // The visual reset comes with the second state, the one that was sent as a wipeout.
  EXPECT_TRUE(Player(client, 2).hasResetPlayerVisual());
  // Both reports show local tick 3: the clock went back to 2 with the first state and reached 3
  // again in the next step. Nothing is recorded for opponents, hence the reason.
  EXPECT_EQ(overrides->events, (Events{"player 3 2 2 Tick not found", "player 3 6 2 Tick not found"}));
}

// Whoever joins again at the start of a rally gets their last state, and then the rally's, which may have a lower
// tick.
TEST_F(PredictionTest, TheServersLastStateCountsWhateverItsTick) {
  Step(2);
  const int32_t tick = Player(server, 1).clock().Tick;
  // Two states wait together: x = 4 at tick 6, then x = 0 at tick 2. The one that arrived last has
  // to win, although its tick is lower.
  for (const int32_t ahead : {4, 0}) {
    Player(server, 1).ReplacePosition({static_cast<float>(ahead), 0, -10});
    Player(server, 1).clock().Tick = tick + ahead;
    transport->Receive(StateOf(Player(server, 1), true));
  }
  Step(2);
  EXPECT_EQ(PlayerX(client), 0);
}

TEST_F(PredictionTest, TheLocalBallIsRecordedByFlightAndFliesOnFromACorrection) {
  // The balls differ just in the sideways velocity, 0 on the client and 1 on the server. That is a
  // difference in the flight itself, so it can be found however old the state is.
  client.AddBall(1, {0, 1, -10}, {0, 5, 20});
  server.AddBall(1, {0, 1, -10}, {1, 5, 20});
  Step();
  const Packet state = StateOf(Ball(server));
  Step(10);
  // Eleven steps have left a single record, because a ball is recorded once for a flight and not
  // once for a tick.
  EXPECT_EQ(client.contexts.history.GetEntitiesWithBall(1).Count(), 1u);

  transport->Receive(state);
  Step();
  EXPECT_EQ(overrides->events, Events{"ball 1 1 1 First divergent component: FlightState"});
  // Equal ticks and equal parametric times show that the ball was flown on to the present after
  // the correction, and not left at the state of tick 1.
  EXPECT_EQ(Ball(client).clock().Tick, Ball(server).clock().Tick);
  EXPECT_EQ(Ball(client).ball().ParametricTime, Ball(server).ball().ParametricTime);
  EXPECT_EQ(Ball(client).flightState().InitialVelocity(), Ball(server).flightState().InitialVelocity());

  // The same flight again isn't reported.
  transport->Receive(StateOf(Ball(server)));
  Step();
  EXPECT_EQ(overrides->events.size(), 2u);
}

TEST_F(PredictionTest, SendsTheInputsOfAStepTogetherAndOnce) {
  Move(1);
  client.Input().AddEmojiInput(client.NextTick(), 1, "smile");
  client.Input().AddForfeitInput(client.NextTick(), 2);  // another player's input
  // Three steps and a single packet: the inputs are sent in the first step and not again in the
  // next two.
  Step(3);
  ASSERT_EQ(transport->sent.size(), 1u);
  ByteReader body(transport->sent[0].Body());
  const auto message = body.ReadMessage<InputMessage>();
  ASSERT_EQ(message.Inputs.size(), 2u);
  // The emoji comes first although the move was added before it, so the order in the message isn't
  // the order of adding. The forfeit of player 2 is left out.
  EXPECT_EQ(std::get<EmojiInputComponent>(message.Inputs[0]).EmojiId, "smile");
  const auto& move = std::get<RallyIdentifiedInputMessage<MoveInputComponent>>(message.Inputs[1]);
  EXPECT_EQ(move.Rally, 3);
  EXPECT_EQ(move.Input.SimulationTick, 1);
}

TEST(FastForward, RepeatsOnlyWhatThePlayerMayStillDo) {
  using Record = void (*)(HistoryEntity&);
  using Situation = void (*)(GameEntity&);
  // The entries belong to player 1, and all but laterMove are for tick 1, the tick that the world
  // simulates in its single step.
  const Record move = [](HistoryEntity& entry) { entry.AddMoveInput(1, 1, {}); };
  const Record laterMove = [](HistoryEntity& entry) { entry.AddMoveInput(2, 1, {}); };
  const Record stroke = [](HistoryEntity& entry) {
    entry.AddStrokeInput(1, 1, {1, {}, {}, 1, {}, 0, 0, 1, 1, 1});
  };
  const Record noStroke = [](HistoryEntity& entry) { entry.AddNoStrokeInput(1, 1); };
  const Record toss = [](HistoryEntity& entry) { entry.AddThrowInput(1, 1); };
  const Record receive = [](HistoryEntity& entry) { entry.AddReceiveBallInput(1, 1, 1); };
  const Record drink = [](HistoryEntity& entry) { entry.AddBoosterInput(1, "drink", 1); };
  const Record time = [](HistoryEntity& entry) { entry.AddTimeToOpponentStrikeInput(1, 1, 0.5f); };
  const Record forfeit = [](HistoryEntity& entry) { entry.AddForfeitInput(1, 1); };

  const Situation any = [](GameEntity&) {};
  const Situation receiver = [](GameEntity& player) { player.AddReceiver(1); };
  const Situation inReach = [](GameEntity& player) {
    player.AddReceiver(1);
    // A contact is what separates this situation from receiver, and it decides whether a stroke or
    // letting the ball pass may be repeated.
    player.AddStrokeContact(1, 1, {}, StrokeType::Forehand, {}, false);
  };
  const Situation server = [](GameEntity& player) { player.AddServer(0); };
  const Situation serving = [](GameEntity& player) {
    player.AddServer(0);
    // The player is still the server but already has a service stroke under way, so a second toss
    // is refused.
    player.AddStroking(1, 0, 11, 2, StrokeType::Service, {}, {}, {}, 1, 1, 1, 1, 1);
  };
  const Situation stroker = [](GameEntity& player) { player.isStroker(true); };
  const Situation serviceReceiver = [](GameEntity& player) { player.isServiceReceiver(true); };
  const Situation timed = [](GameEntity& player) {
    player.isStroker(true);
    player.AddTimeToOpponentStrike(1);
  };
  const Situation thirsty = [](GameEntity& player) { player.AddBoosters(1, {{"drink", 2, 1}}); };
  // This differs from thirsty in the last number alone: with 2 of 2 the drink is used up, with 1
  // of 2 one is left.
  const Situation emptied = [](GameEntity& player) { player.AddBoosters(1, {{"drink", 2, 2}}); };
  const Situation refreshed = [](GameEntity& player) {
    player.AddBoosters(1, {{"drink", 2, 1}});
    // A drink is left here as well. It is the running timer that forbids it.
    player.AddFixedTimer(10);
  };

  const struct {
    const char* name;
    Record input;
    Situation situation;
    bool isRepeated;
  } cases[] = {
      {"a move", move, any, true},
      {"a move of another tick", laterMove, any, false},
      {"a stroke", stroke, inReach, true},
      {"a stroke out of reach", stroke, receiver, false},
      {"letting the ball pass", noStroke, inReach, true},
      {"letting it pass out of reach", noStroke, receiver, false},
      {"a toss", toss, server, true},
      {"a toss after the toss", toss, serving, false},
      {"a receive by who has struck", receive, stroker, true},
      {"a receive of a service", receive, serviceReceiver, true},
      {"a receive by anybody else", receive, any, false},
      {"a drink", drink, thirsty, true},
      {"a drink that is gone", drink, emptied, false},
      {"a drink too soon", drink, refreshed, false},
      {"a time", time, stroker, true},
      {"a time that stands already", time, timed, false},
      {"giving up", forfeit, any, false},
  };
  for (const auto& [name, input, situation, isRepeated] : cases) {
    SCOPED_TRACE(name);
    // Repeated inputs are recorded again.
    testing::MatchWorld world(
        {"FastForwardInputCreatorSystem", "ClientInputHistoryWriterSystem"}, 7,
        [](SystemRegistry& registry, core::Services&) { RegisterNetcodeSystems(registry); });
    GameEntity& player = world.AddPlayer(1, {0, 0, -10});
    player.isLocal(true);
    situation(player);
    // The entry is put into the history by hand, as if the player had made this input when the
    // tick was first simulated.
    input(world.contexts.history.CreateEntity());
    world.Step();
    // One entry is the one made above. A second appears just when the input was created again and
    // then written down by the history system.
    EXPECT_EQ(world.contexts.history.Count(), isRepeated ? 2u : 1u);
  }
}

TEST_F(PredictionTest, TheGameStateIsTheServers) {
  GameStateRemoteStateComponent record;
  record.SimulationTick = 40;
  // Both flags are set on purpose: while the serve is to be retried, the client shows the retry
  // and not the let.
  record.Let = record.RetryServe = true;
  record.ServingTimesTried = 1;
  record.ScoreTeamB = 3;
  transport->Receive({GameplayMsg::StateChangeGameState, record});
  Step();
  EXPECT_EQ(client.gameState.clock().Tick, 40);
  EXPECT_FALSE(client.gameState.isLet());
  EXPECT_TRUE(client.gameState.hasRetryServe());
  EXPECT_TRUE(client.gameState.isUpdateScore());
  EXPECT_EQ(client.gameState.score().ScoreTeamB, 3);

  // The flag is lowered by hand to see whether the next state raises it. That state has the same
  // score, so it must stay down.
  client.gameState.isUpdateScore(false);
  record.RetryServe = false;
  // The tick is still 40. A state of the same tick is taken over again, and with the retry gone
  // the let appears.
  transport->Receive({GameplayMsg::StateChangeGameState, record});
  Step();
  EXPECT_TRUE(client.gameState.isLet());
  EXPECT_FALSE(client.gameState.hasRetryServe());
  EXPECT_FALSE(client.gameState.isUpdateScore());
}

}  // namespace
}  // namespace match
