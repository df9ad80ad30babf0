#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/previous_rally_stroke_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/rally_stroke_counter_component.h"
#include "match/model/components/recover_movement_component.h"
#include "match/model/components/stroke_seed_component.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

TEST(Serve, ThrowPlansTheContactAboveTheServer) {
  const struct {
    float z;
    bool underarm;
    float height, relativeHeight, towardsNet;
  } cases[] = {{-12, false, 2.7f, 1.5f, 1}, {12, true, 0.3f, 0.3f / 1.8f, -1}};
  for (const auto& c : cases) {
    MatchWorld world({"ServeThrowSystem"});
    GameEntity& server = world.AddPlayer(1, {1, 0, c.z});
    world.Step(99);
    server.AddMovement({}, 0, {}, 4);
    server.isUnderarmServeAnimation(c.underarm);
    world.Input().AddThrowInput(world.NextTick(), 1);
    world.Step();
    EXPECT_FALSE(server.hasServing());  // this player doesn't serve

    server.AddServer(0);
    world.Input().AddThrowInput(world.NextTick(), 1);
    world.Step();
    const StrokeContactComponent& contact = server.strokeContact();
    EXPECT_EQ(contact.TicksFromInitialPosition, 16);
    EXPECT_EQ(contact.StrokeTick, 101 + 16);
    EXPECT_EQ(contact.StrokePoint, (core::Vector3{1, c.height, c.z}));
    EXPECT_EQ(contact.StrokeType, StrokeType::Service | StrokeType::Body | StrokeType::Medium |
                                      (c.underarm ? StrokeType::UnderarmServe : StrokeType::None));
    EXPECT_FLOAT_EQ(contact.ScoreVariables.BallRelativeHeight, c.relativeHeight);
    EXPECT_EQ(server.recoverMovement().Direction.z, c.towardsNet);
    EXPECT_TRUE(server.isLockedMovement() && !server.hasMovement());
  }
}

TEST(Serve, IsOverOnceAValidBallIsInPlay) {
  MatchWorld world({"CleanServeSystem"});
  GameEntity& server = world.AddPlayer(1, {0, 0, -12});
  server.AddServer(0);
  GameEntity& ball = world.AddBall(1, {0, 2.7f, -12}, {0, 0, 20});
  ball.AddStrokeCollision(1, 1, 1);
  world.Step();
  EXPECT_TRUE(server.hasServer());  // a fault
  ball.isValidTrajectory(true);
  ball.isLet(true);
  world.Step();
  EXPECT_TRUE(server.hasServer());
  ball.isLet(false);
  world.Step();
  EXPECT_FALSE(server.hasServer());
}

TEST(Serve, MissedLeavesNothingBehind) {
  MatchWorld world({"ServeThrowSystem", "PlayerServingMissSystem"});
  GameEntity& server = world.AddPlayer(1, {0, 0, -12});
  server.AddServer(0);
  GameEntity& ball = world.AddBall(1, {0, 1, -12}, {0, 5, 0});
  ball.AddServing(1);
  ball.AddStrokeContact(16, 17, {}, StrokeType::Service, {}, false);
  ball.AddExpectedReceiver(1);
  world.Input().AddThrowInput(world.NextTick(), 1);
  world.Step();
  EXPECT_TRUE(ball.isInGame());
  server.isMissedStroke(true);
  world.Step();
  EXPECT_FALSE(server.hasServing() || server.hasStrokeContact() || server.hasRecoverMovement() ||
               server.isLockedMovement() || server.isMissedStroke());
  EXPECT_FALSE(ball.isInGame() || ball.hasServing() || ball.hasStrokeContact() || ball.hasOwner() ||
               ball.hasFlightState() || ball.hasExpectedReceiver());
  EXPECT_TRUE(server.hasServer());
}

TEST(Roles, ChangeWithEveryStroke) {
  MatchWorld world({"PlayerRolesChangeSystem"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -12});
  player.AddServing(0);
  world.Strike(1);
  world.Step();
  EXPECT_TRUE(player.isStroker() && !player.hasServing());

  player.isServiceReceiver(true);
  world.Receive(1);
  world.Step();
  EXPECT_TRUE(player.hasReceiver() && player.isLockedMovement());
  EXPECT_FALSE(player.isStroker() || player.isServiceReceiver());
  EXPECT_EQ(world.contexts.timeout.GetEntities().Single().fixedTimer().Ticks, 3);

  player.isLockedMovement(false);
  world.Receive(1);  // once more for the same ball
  world.Step();
  EXPECT_FALSE(player.isLockedMovement());
  EXPECT_EQ(world.contexts.timeout.Count(), 1u);

  world.Strike(1);
  world.Step();
  EXPECT_TRUE(player.isStroker() && !player.hasReceiver());
}

TEST(StrokeCollision, EntersTheRallysStatisticsAndFreesThePlayer) {
  MatchWorld world({"PlayerStrokeSeedSystem", "PlayerStrokeCollisionSystem"});
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});
  ball.AddBallScore(0, 64, 0, 0, 0, 0);
  ball.AddStrokeContact(20, 20, {}, StrokeType::Forehand, {}, false);
  world.gameState.score().RallyLengths = {5};
  for (const int32_t id : {1, 2}) {
    GameEntity& player = world.AddPlayer(id, {});
    player.AddStrokeContact(20, 20, {}, StrokeType::Forehand, {}, false);
    player.AddRandomPolarInputType(false, 0, 0, 1.5f, 0);
    player.isLockedMovement(true);
    player.isStroker(id == 1);
    player.ReplaceClock(world.gameState.clock().Tick);
    world.Swing(player);
    world.Step();
    EXPECT_FALSE(player.isStroked());
    world.Step();
    EXPECT_TRUE(player.isStroked() && !player.isLockedMovement() && !player.hasStrokeContact());
    EXPECT_EQ(player.strokeSeed().StrokeSeed, id == 1 ? 1 + 1 : 2 + 2);  // advances by the number of players
  }
  const ScoreComponent& score = world.gameState.score();
  EXPECT_EQ(score.CurrentRallyLength, 1);  // only the striker's stroke counts
  EXPECT_EQ(score.LastStrokeBallScore, std::vector<float>({64, 64}));
  EXPECT_EQ(score.LastStrokeRadialError, std::vector<float>({1.5f, 1.5f}));
}

TEST(StrokeCounters, CountWhenTheBallChangesHands) {
  MatchWorld world({"StrokeCounterSystems"});
  GameEntity& first = world.AddPlayer(1, {});
  GameEntity& second = world.AddPlayer(2, {});
  GameEntity& rally = world.contexts.game.CreateEntity();
  rally.AddRallyStrokeCounter(0);
  GameEntity& ball = world.AddBall(1, {0, 1, -12}, {0, 5, 0});
  const auto counts = [&] {
    world.Step(2);
    return std::array{first.rallyPlayerStrokeCounter().count, second.rallyPlayerStrokeCounter().count,
                      rally.rallyStrokeCounter().Count};
  };
  using Counts = std::array<int32_t, 3>;
  ball.AddServing(1);
  EXPECT_EQ(counts(), (Counts{0, 0, 0}));  // tossed, but not struck
  ball.isService(true);
  EXPECT_EQ(counts(), (Counts{1, 0, 1}));
  ball.RemoveServing();
  EXPECT_EQ(counts(), (Counts{1, 0, 1}));
  ball.ReplaceOwner(2);
  EXPECT_EQ(counts(), (Counts{1, 1, 2}));
  ball.ReplaceOwner(1);
  EXPECT_EQ(counts(), (Counts{2, 1, 3}));
  second.rallyPlayerStrokeCounter().count = 2;  // the match server's count arrives before its ball
  second.isRallyPlayerStrokeCounted(true);
  ball.ReplaceOwner(2);
  EXPECT_EQ(counts(), (Counts{2, 2, 4}));
  ball.ReplaceOwner(1);
  EXPECT_EQ(counts(), (Counts{3, 2, 5}));

  world.gameState.isIntermission(true);
  world.Step();
  EXPECT_EQ(rally.previousRallyStrokeCounter().Count, 5);
  world.gameState.AddServe(1, 200);
  EXPECT_EQ(counts(), (Counts{0, 0, 0}));  // the old ball still belongs to the first player
  ball.ReplaceOwner(2);
  EXPECT_EQ(counts(), (Counts{0, 1, 1}));
}

// Simulations that look ahead run the whole feature, though most hold a single player and nothing else.
TEST(PlayerSimulation, NeedsNeitherBallNorRules) {
  MatchWorld world({"PlayerSimulationSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  world.Input().AddMoveInput(1, 1, {2, 0, -10});
  world.gameState.Destroy();
  world.Step(20);
  EXPECT_EQ(player.position().Position, (core::Vector3{2, 0, -10}));
}

}  // namespace
}  // namespace match::testing
