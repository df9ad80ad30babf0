/*
 * Checks how the server's simulation follows the inputs of clients and what it sends back as
 * corrections. The shared fixture freezes the clocks of both players and the ball, so a test sees
 * exactly which of them an input has moved. One group of tests feeds approved inputs and reads the
 * resulting clocks, movement and strokes. The other lets inputs be refused or a resync be
 * requested, then decodes the prepared messages and compares recipients and ticks.
 */
#include "match/model/components/expected_receiver_component.h"
#include "match/model/components/last_ball_synchronization_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/network_writer_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/components/resync_recipient_component.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/network_writer.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

using core::Vector3;

// As on the server, the clocks of players and ball don't advance by themselves.
class ServerMatch : public ::testing::Test {
 protected:
  explicit ServerMatch(std::initializer_list<const char*> systems) : world(systems) {
    for (GameEntity* entity : {&one, &two, &ball}) {
      entity->isClockable(false);
      entity->AddReceivedInputServerTimestamp(0);
      entity->AddLastBallSynchronization(0);
    }
    // The global clock stays clockable, so stepping the world still advances the server's own time
    // while the entities above stand still.
    GameEntity& clock = world.contexts.game.CreateEntity();
    clock.AddClock(0);
    clock.isGlobalClock(true);
    clock.isClockable(true);
    GameStateEntity& inbounds = world.contexts.gameState.CreateEntity();
    inbounds.AddInboundsArea(1);
    inbounds.AddRect(world.rules->GetRallyInboundsRect(Team::A));
  }

  // Without this flag an input is expected to have no effect on the simulation, which the first
  // test shows with player 2.
  InputEntity& Approved() {
    InputEntity& input = world.Input();
    input.isApproved(true);
    return input;
  }

  // Members are initialized in this order: the world must exist before players and ball are added
  // to it, and the constructor's body then finds all three ready.
  MatchWorld world;
  GameEntity& one = world.AddPlayer(1, {0, 0, -12});
  GameEntity& two = world.AddPlayer(2, {0, 0, 12});
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -18});
};

class ServerSimulation : public ServerMatch {
 protected:
  ServerSimulation() : ServerMatch({"ServerSimulationSystem"}) {}
};

TEST_F(ServerSimulation, PlayerCatchesUpWithTheInput) {
  Approved().AddPreMoveInput({3, 1, {2, 0, -12}});
  world.Input().AddPreMoveInput({9, 2, {2, 0, 12}});  // not approved
  world.Step();
  // One world step takes the player's clock from 0 straight to the input's tick 3.
  EXPECT_EQ(one.clock().Tick, 3);
  ASSERT_TRUE(one.hasMovement());
  // The clock jumps three ticks but the player has moved for just one. The start is x = 0 and the
  // target lies along x, so x alone is the distance covered.
  EXPECT_FLOAT_EQ(one.position().Position.x,
                  one.movement().Speed * world.contexts.time.FixedStep);  // one step
  EXPECT_EQ(two.clock().Tick, 0);
  EXPECT_EQ(ball.clock().Tick, 0);

  // This input is too late.
  Approved().AddPreMoveInput({3, 1, {-2, 0, -12}});
  world.Step();
  // The clock already stands at 3, so a second input for tick 3 changes neither the clock nor the
  // target.
  EXPECT_EQ(one.clock().Tick, 3);
  EXPECT_EQ(one.movement().TargetPosition, (Vector3{2, 0, -12}));
}

TEST_F(ServerSimulation, SilentStrikerMeetsTheBall) {
  const Vector3 strokePoint{1, 1, -12};
  // Player and ball hold the same contact at tick 20, and the input below comes at 17, so the
  // swing begins before the ball arrives.
  one.AddStrokeContact(20, 20, strokePoint, StrokeType::Forehand | StrokeType::Ground, {}, false);
  ball.AddStrokeContact(20, 20, strokePoint, StrokeType::Forehand | StrokeType::Ground, {}, false);
  ball.AddExpectedReceiver(1);
  Approved().AddPreStrokeInput({17, 1, {1, {}, {}, 0.7f, {0, 0, 1}, 450, 0.2f, 1, 1, 1}});
  world.Step();
  EXPECT_EQ(one.clock().Tick, 17);
  // The ball's clock moves along with the player expected to receive it, while the other player's
  // stays.
  EXPECT_EQ(ball.clock().Tick, 17);
  EXPECT_EQ(two.clock().Tick, 0);

  ASSERT_TRUE(one.hasStroking());
  // Copied before the next step, so the later check compares with the tick planned when the swing
  // began.
  const int32_t collision = one.stroking().CollisionTick;
  const auto delays = world.contexts.timeout.GetEntitiesWithStrokeDelay(1);
  TimeoutEntity& delay = delays.Single();
  // The wait is counted from the input's tick: a collision at tick 20 would give a delay of 3.
  EXPECT_EQ(delay.strokeDelay().TicksDuration, collision - 17);

  // This input shows that the player's client has already simulated the stroke.
  Approved().AddPreTimeToOpponentStrikeInput({18, 1, 1});
  world.Step();
  // The input of tick 18 ends the wait early. The clock goes on to the collision tick rather than
  // stopping at 18, and the ball passes from player 2 to player 1, starting at the contact point.
  EXPECT_TRUE(delay.isExpired());
  EXPECT_EQ(one.clock().Tick, collision);
  EXPECT_EQ(ball.owner().Id, 1);
  EXPECT_EQ(ball.flightState().InitialPosition(), strokePoint);
}

class Corrections : public ServerMatch {
 protected:
  Corrections() : ServerMatch({"BallVirtualSimulationSystem", "PlayerVirtualSimulationSystem"}) {}

  struct Message {
    int32_t recipient, tick;
    bool operator==(const Message&) const = default;
  };
  // Returns the recipient of each prepared message with the tick of the state in it, or −1 if it has no
  // content.
  std::vector<Message> Messages() {
    std::vector<Message> messages;
    for (RemoteStateEntity* state : world.contexts.remoteState.GetEntities().GetEntities()) {
      Message& message = messages.emplace_back(state->resyncRecipient().RecipientId, -1);
      // A state without a writer keeps the tick -1 set above.
      if (!state->hasNetworkWriter()) continue;
      const auto bytes = state->networkWriter().writer->ToArray();
      ByteReader reader(bytes);
      // A player's message has a boolean ahead of the entity's data. It must be read first, or
      // deserialization would start at the wrong place.
      if (reader.ReadMessageType() == GameplayMsg::StateChangePlayer) reader.ReadBoolean();
      // The snapshot stays in the same context as the prepared states, so empty the context before
      // calling Messages a second time in a test.
      RemoteStateEntity& snapshot = world.contexts.remoteState.CreateEntity();
      EntityNetworkSerializer::Deserialize(snapshot, reader, *world.config->WorldConstants);
      // Reading must end exactly at the last byte, which shows that writer and reader agree on the
      // layout.
      EXPECT_TRUE(reader.EndOfData());
      EXPECT_EQ(snapshot.hasBall(), state->hasResyncBall());
      message.tick = snapshot.clock().Tick;
    }
    return messages;
  }

  // The input is left unapproved, and its tick is on its clock; the callbacks below put 0 in the
  // input's own tick.
  void Refuse(int32_t tick, const auto& add) {
    InputEntity& input = world.Input();
    input.AddOwner(1);
    input.AddClock(tick);
    add(input);
  }
};

TEST_F(Corrections, RefusedInputsBringTheBallOfTheirTick) {
  const auto stroke = [](InputEntity& input) {
    input.AddPreStrokeInput({0, 1, {1, {}, {}, 0, {}, 0, 0, 0, 0, 0}});
  };
  const auto toss = [](InputEntity& input) { input.AddPreThrowInput({0, 1}); };
  const auto receive = [](InputEntity& input) { input.AddPreReceiveBallInput({0, 1, 1}); };
  ball.clock().Tick = 112;
  one.clock().Tick = 103;
  one.lastBallSynchronization().Tick = 112;
  Refuse(120, stroke);
  Refuse(100, toss);
  Refuse(105, receive);
  world.Step();
  // The stroke at 120 brings the ball of tick 120. The toss at 100 is behind the player's clock of
  // 103, and the ball stays at 112. The receive input at 105 is 2 past that clock, and the ball
  // comes 2 past 112, at 114.
  EXPECT_EQ(Messages(), (std::vector<Message>{{1, 120}, {1, 112}, {1, 114}}));
  // The ball is moved ahead for the message alone; the real one keeps its tick.
  EXPECT_EQ(ball.clock().Tick, 112);

  for (RemoteStateEntity& state : world.contexts.remoteState.GetEntities()) state.Destroy();
  one.AddServing(1);
  Refuse(120, stroke);
  world.Step();
  // While the player is serving, a message is still prepared for the recipient, but without
  // content.
  EXPECT_EQ(Messages(), (std::vector<Message>{{1, -1}}));
}

TEST_F(Corrections, WhoeverAsksGetsTheServersPresent) {
  world.Step(5);
  two.receivedInputServerTimestamp().ServerTick = 4;
  two.clock().Tick = 40;
  Approved().AddPreResyncInput(2);
  world.Step();
  // The server is at tick 6. Player 2's last input came at server tick 4, so 40 + (6 - 4) = 42,
  // and the ball moves by the same 2 from 0. Player 1 has timestamp and clock 0 and gets 6.
  EXPECT_EQ(Messages(), (std::vector<Message>{{2, 2}, {2, 6}, {2, 42}}));  // ball, player 1, player 2
}

}  // namespace
}  // namespace match::testing
