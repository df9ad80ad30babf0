/*
 * Checks how an entity's shared components travel from server to client and how a client's
 * prediction is compared with them. Serialize turns a game entity into bytes, Deserialize fills a
 * remote entity from them, and Overwrite copies the shared components onward to a history or game
 * entity. Divergents names the first difference between history and remote state, while
 * LogDiscrepancies describes the differences in words. Components that aren't shared must survive
 * all of this on the receiving side, and broken bytes must not leave a usable entity behind.
 */
#include "match/serializer/entity_network_serializer.h"

#include <gtest/gtest.h>

#include "match/model/components/ball_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_score_buff_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/history_context.h"
#include "match/model/random_buff_stats.h"
#include "match/model/remote_state_context.h"
#include "match/model/target_position.h"
#include "match/netcode/messages/byte_reader.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/simulation/trajectory/world_constants.h"

using namespace match;
using Serializer = EntityNetworkSerializer;

namespace {

class SnapshotTest : public ::testing::Test {
 protected:
  std::vector<uint8_t> Snapshot(const GameEntity& entity) {
    ByteWriter writer;
    Serializer::Serialize(entity, writer);
    return writer.ToArray();
  }
  // The fixture's world supplies what a snapshot leaves out of the flight constants, such as
  // MaxTimeToLand.
  void Read(RemoteStateEntity& entity, std::span<const uint8_t> bytes) {
    ByteReader reader(bytes);
    Serializer::Deserialize(entity, reader, world);
  }
  // Returns what differs between the client's prediction and the state that the server sent, or nullopt.
  std::optional<std::string> Compare(const GameEntity& predicted, const GameEntity& sent) {
    // The prediction is copied straight into the history, while the sent state goes through bytes.
    // A field that is lost on the way would therefore show up as a difference if it were compared.
    HistoryEntity& history = contexts.history.CreateEntity();
    RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
    Serializer::Overwrite(history, predicted);
    Read(remote, Snapshot(sent));
    // Both ways of comparing must agree on whether there is a difference at all.
    EXPECT_EQ(Serializer::LogDiscrepancies(history, remote).empty(),
              !Serializer::Divergents(history, remote));
    return Serializer::Divergents(history, remote);
  }
  // Carries four shared components: Owner, Ball, Let and FlightState. FlyBy is set to false and
  // doesn't count, which the count of 4 in a later test relies on.
  GameEntity& Ball(float time = 1) {
    GameEntity& ball = contexts.game.CreateEntity();
    ball.AddOwner(2);
    ball.AddBall(7, time, 0.034f);
    ball.isLet(true);
    ball.isFlyBy(false);
    // Gravity and terminal velocity differ from the fixture's own world, so a test can tell sent
    // values from those of the reader.
    auto world = std::make_shared<WorldConstants>(-9.8f, core::Vector3{0, -30, 0});
    ball.AddFlightState({1, 2, 3}, {4, 5, 6}, {0.7f, 0.5f, 0.7f}, world, 1.5f, 0.034f, 0.95f, {-5, 0, 10, 1},
                        StrokeType{9}, {0.034f, 3}, {0.1f, 0.5f});
    return ball;
  }

  RudaraContexts contexts{1};
  WorldConstants world{-1, {0, -1, 0}};
};

}  // namespace

TEST_F(SnapshotTest, TravelsInRisingOrderWithItsFields) {
  GameEntity& ball = contexts.game.CreateEntity();
  ball.AddOwner(2);
  ball.AddBall(7, 0.5f, 0);
  ball.AddSeed(1);  // not a shared component, so it isn't sent
  // Owner was added before Ball, yet its value 2 comes last, so the order of adding has no
  // influence on the bytes. The leading count is 2 because the seed is left out of it as well.
  const std::vector<uint8_t> expected = {2,    0, 3, 0, 7, 0,  0, 0, 0, 0, 0,
                                         0x3f, 0, 0, 0, 0, 51, 0, 2, 0, 0, 0};
  EXPECT_EQ(Snapshot(ball), expected);
}

TEST_F(SnapshotTest, ReadingLeavesExactlyTheSharedComponentsOfTheSnapshot) {
  world.MaxTimeToLand = 1.25f;
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  remote.AddSeed(5);
  remote.AddClock(9);
  GameEntity& ball = Ball();
  Read(remote, Snapshot(ball));
  EXPECT_TRUE(remote.hasSeed());
  // The snapshot has no clock, so reading it takes the old one away. The seed isn't shared, so its
  // absence from the snapshot means nothing and it stays.
  EXPECT_FALSE(remote.hasClock());
  EXPECT_TRUE(remote.isLet());
  EXPECT_EQ(remote.flightState().InitialVelocity(), core::Vector3(4, 5, 6));
  EXPECT_EQ(remote.flightState().BallParameters().mass, 1);  // isn't sent
  EXPECT_EQ(remote.flightState().Constants()->Gravity, -9.8f);
  EXPECT_EQ(remote.flightState().Constants()->MaxTimeToLand, 1.25f);  // the reader's own

  GameEntity& shown = contexts.game.CreateEntity();
  shown.AddClock(3);
  shown.AddSeed(8);
  // Overwrite follows the same rule as reading: the shared clock goes, the local seed stays.
  Serializer::Overwrite(shown, remote);
  EXPECT_FALSE(shown.hasClock());
  EXPECT_TRUE(shown.hasSeed());
  // The copy points to the same constants instead of getting its own.
  EXPECT_EQ(shown.flightState().Constants(), remote.flightState().Constants());
  EXPECT_EQ(Snapshot(shown), Snapshot(ball));
}

TEST_F(SnapshotTest, NamesTheFirstDivergentComponentAboveTheTolerance) {
  // The tolerance for this time lies at about 0.001: a gap of 0.0009 passes and one of 0.0011
  // doesn't.
  EXPECT_EQ(Compare(Ball(1), Ball(1.0009f)), std::nullopt);
  EXPECT_EQ(Compare(Ball(1), Ball(1.0011f)), "First divergent component: Ball");
  // NaN isn't equal even to itself, so a broken number is reported although both sides hold it.
  EXPECT_EQ(Compare(Ball(NAN), Ball(NAN)), "First divergent component: Ball");

  GameEntity& longer = Ball();
  longer.AddClock(1);
  EXPECT_EQ(Compare(Ball(), longer), "Divergent count: local=4, remote=5");

  GameEntity &one = contexts.game.CreateEntity(), &other = contexts.game.CreateEntity();
  one.AddDeckPower(1);
  other.AddDeckPower(1.0001f);
  // A gap of 0.0001 would pass for the ball's time, but DeckPower is compared more strictly.
  EXPECT_EQ(Compare(one, other), "First divergent component: DeckPower");
}

TEST_F(SnapshotTest, FlightsDivergeInTheSlightestChangeOfTerminalVelocity) {
  GameEntity& other = Ball();
  const auto& flight = other.flightState();
  // Ball parameters aren't sent, so a change in them must not count as a divergence.
  other.flightState().SetBallParameters({1, 1});
  EXPECT_EQ(Compare(Ball(), other), std::nullopt);
  // The change of 0.0005 is below what the ball's time tolerates, but the flight still has to
  // diverge.
  other.flightState().SetConstants(flight.Constants()->With(-9.8f, {0, -30.0005f, 0}));
  EXPECT_EQ(Compare(Ball(), other), "First divergent component: FlightState");
}

TEST_F(SnapshotTest, DifferencesInWords) {
  HistoryEntity& local = contexts.history.CreateEntity();
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  local.AddOwner(2);
  local.AddPlayer(1, {1, 2, 3});
  remote.AddPlayer(1, {1, 2, 3.002f});
  remote.AddClock(7);
  // Missing components are named in both directions, then a component that both have is printed
  // with all its fields, equal ones included. The last coordinate differs by 0.002, enough to be
  // reported.
  EXPECT_EQ(Serializer::LogDiscrepancies(local, remote),
            "Client has Owner but Server doesn't.\n"
            "Server has Clock but Client doesn't.\n"
            "PlayerComponent diverged:\nentity:remoteEntity\n"
            "1:1\n(1.0000, 2.0000, 3.0000):(1.0000, 2.0000, 3.0020)");
}

TEST_F(SnapshotTest, ListsCompareItemByItem) {
  GameEntity &one = contexts.game.CreateEntity(), &other = contexts.game.CreateEntity();
  one.AddBoosters(1, {{"drink", 3, 1}, {"cup", 1, 0}});
  other.AddBoosters(1, {{"cup", 1, 0}, {"drink", 3, 1}});
  EXPECT_EQ(Compare(one, one), std::nullopt);
  // The same two items in another order count as a divergence, as items are compared by position.
  EXPECT_EQ(Compare(one, other), "First divergent component: Boosters");
  other.ReplaceBoosters(1, {{"drink", 3, 1}});
  // The first items are equal here, so the length alone makes the difference. Trying both
  // directions makes sure that neither the longer nor the shorter list decides how far the
  // comparison goes.
  EXPECT_TRUE(Compare(one, other));
  EXPECT_TRUE(Compare(other, one));
}

TEST_F(SnapshotTest, FieldsOutsideOfSnapshotsKeepTheirValues) {
  GameEntity &server = contexts.game.CreateEntity(), &client = contexts.game.CreateEntity();
  server.AddSmash360(2, 0.5f, 40, true, 3, 4);
  // The client's first values differ from the server's, so a later match shows that they were
  // taken over. The flag is true on both sides but isn't sent: the remote entity reads false, and
  // the client must keep its own true.
  client.AddSmash360(1, 1, 1, true, 0, 0);
  auto drawn = std::make_shared<RandomBuffStats>();
  drawn->speed = 1.25f;
  // The drawn stats are sent by their contents, so the client can read the 1.25 from its own copy.
  // The first argument may be null.
  server.AddCharacterRandomBuffSkill(nullptr, 5, drawn, 6);
  server.AddTheTiger(std::make_shared<TargetPositions>(TargetPositions{{{1, 2}, 0.5f}, {{3, 4}, 1}}), 2, 3, 1,
                     9);
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  Read(remote, Snapshot(server));
  EXPECT_FALSE(remote.smash360().MinBallScoreIgnoresScoreBuff);
  Serializer::Overwrite(client, remote);
  EXPECT_TRUE(client.smash360().MinBallScoreIgnoresScoreBuff);
  EXPECT_EQ(client.smash360().MinBallScoreToActivate, 40);
  EXPECT_EQ(client.characterRandomBuffSkill().selectedRandomBuffStats->speed, 1.25f);
  EXPECT_EQ(client.theTiger().TargetPositions->at(1).center.y, 4);
}

TEST_F(SnapshotTest, AStrokeTheServerCountedCountsHereToo) {
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  GameEntity& player = contexts.game.CreateEntity();
  player.AddRallyPlayerStrokeCounter(3);
  // Going from 3 to 5 marks the stroke as counted, getting 5 again keeps the mark, and falling
  // back to 1 removes it. The order of the cases matters, because each starts from the count and
  // the mark that the last one left.
  for (const auto& [count, counted] : {std::pair(5, true), {5, true}, {1, false}}) {
    remote.ReplaceRallyPlayerStrokeCounter(count);
    Serializer::Overwrite(player, remote);
    EXPECT_EQ(player.isRallyPlayerStrokeCounted(), counted);
  }
}

TEST_F(SnapshotTest, AScoreBuffIsReadButNeverShared) {
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  Read(remote, std::vector<uint8_t>{2, 0, 13, 0, 0, 0, 0, 0x3f, 18, 0, 4, 0, 0, 0});
  EXPECT_EQ(remote.characterScoreBuff().Value, 0.5f);
  EXPECT_EQ(remote.clock().Tick, 4);
  GameEntity& player = contexts.game.CreateEntity();
  Serializer::Overwrite(player, remote);
  EXPECT_FALSE(player.hasCharacterScoreBuff());
  player.AddCharacterScoreBuff(2);
  // The player's buff of 2 isn't written into the snapshot, and a snapshot without this component
  // doesn't remove the one that was read earlier, so 0.5 stays.
  Read(remote, Snapshot(player));
  EXPECT_EQ(remote.characterScoreBuff().Value, 0.5f);
}

TEST_F(SnapshotTest, BrokenDataLeavesNoHalfFilledEntity) {
  const std::vector<uint8_t> whole = Snapshot(Ball());
  // Cuts the snapshot at each possible length, from no bytes at all to one byte too few. Each try
  // needs a new entity, because a failed read disables the one it was filling.
  for (size_t length = 0; length < whole.size(); ++length) {
    RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
    EXPECT_THROW(Read(remote, std::span(whole).first(length)), PacketError);
    EXPECT_FALSE(remote.IsEnabled());
  }
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
  // A component that isn't shared is refused with the same error as data that ends too early.
  EXPECT_THROW(Read(remote, std::vector<uint8_t>{1, 0, 1, 0, 0, 0, 0, 0}),
               PacketError);  // Agility isn't shared
}
