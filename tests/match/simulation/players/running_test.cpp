#include "engine/core/ref.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/pending_automatic_walk_component.h"
#include "match/model/components/stamina_speed_component.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/match_world.h"
#include "match/simulation/players/automatic_walk_drawer.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

TEST(Running, TakesThePlayerToTheTapAndStops) {
  MatchWorld world({"MoveSystem", "PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  const float& x = player.position().Position.x;
  world.Input().AddMoveInput(world.NextTick() + 1, 1, {-9, 0, -10});  // ignored: for a later tick
  world.Input().AddMoveInput(world.NextTick(), 1, {1.9f, 0, -10});
  world.Step();
  EXPECT_FLOAT_EQ(x, 0.2f);
  world.Step(3);
  EXPECT_FLOAT_EQ(x, 0.8f);
  world.Step(5);
  EXPECT_TRUE(player.hasMovement());
  world.Step();
  EXPECT_FLOAT_EQ(x, 1.9f);
  EXPECT_FALSE(player.hasMovement());
}

TEST(Running, IsSlowerAwayFromTheNet) {
  for (const int32_t id : {1, 2}) {
    const float net = id == 1 ? 1 : -1;  // the net's direction
    const std::pair<core::Vector3, float> ways[] = {{{0, 0, net}, 4}, {{1, 0, 0}, 4}, {{0, 0, -net}, 3.4f}};
    for (const auto& [way, speed] : ways) {
      MatchWorld world({"MoveSystem"});
      const GameEntity& player = world.AddPlayer(id, {0, 0, -10 * net});
      world.Input().AddMoveInput(world.NextTick(), id, player.position().Position + way);
      world.Step();
      EXPECT_FLOAT_EQ(player.movement().Speed, speed) << id << " " << ToString(way);
    }
  }
}

TEST(Running, EndsWithTheMatch) {
  MatchWorld world({"PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  player.AddMovement({0, 0, -10}, 0, {5, 0, -10}, 4);
  world.gameState.AddEndGame(Team::A, {});
  world.Step();
  EXPECT_FALSE(player.hasMovement());
}

TEST(RunOut, FollowsTheWayToTheBallWithinTheWalkArea) {
  MatchWorld world({"PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  GameStateEntity& area = world.contexts.gameState.CreateEntity();
  area.AddWalkArea(1);
  area.AddRect({-8, -17.5f, 16, 16.5f});
  const auto runOut = [&] {
    player.AddRecoverMovement({0, 0, 1}, 1);
    world.Strike(1);
    world.Step();
    return player.movement().TargetPosition.z;
  };
  world.Swing(player);
  EXPECT_FLOAT_EQ(runOut(), -9.5f);
  area.ReplaceRect({-8, -17.5f, 16, 7.7f});
  EXPECT_FLOAT_EQ(runOut(), -9.8f);
  world.Strike(1);  // once more for the same ball
  world.Step();
  EXPECT_FLOAT_EQ(player.movement().TargetPosition.z, -9.8f);
}

TEST(AutomaticWalk, WaitsForTheReturnOnTheLineFromTheMiddle) {
  MatchWorld world({"PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {3, 0, -11});
  GameEntity& ball = world.AddBall(1, {3, 1, -11}, {-4, 4, 20});
  ball.isValidTrajectory(true);
  ball.AddStrokeCollision(1, 1, 1);
  world.Swing(player);
  world.Step();
  ball.RemoveStrokeCollision();
  const core::Vector3 wait = player.pendingAutomaticWalk().WalkPosition;
  const core::Vector3 landing = ball.flightState().Trajectory().BouncePosition(1);
  EXPECT_NEAR(wait.x / (wait.z + 9), landing.x / (landing.z + 9), 1e-4f);
  EXPECT_LT(std::abs(wait.x), 1.5f);

  world.Step(9);
  EXPECT_FALSE(player.hasMovement());
  world.Step();
  EXPECT_TRUE(player.isJogging());
  EXPECT_FLOAT_EQ(player.movement().Speed, 4 * 0.6f);
  EXPECT_FLOAT_EQ(player.staminaSpeed().Value, 4 * 0.6f * 0.5f);
  player.RemoveStroking();
  world.Step(60);
  EXPECT_EQ(player.position().Position, wait);
}

TEST(AutomaticWalk, IsOffInGuidedModes) {
  MatchWorld world({"PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {3, 0, -11});
  world.AddBall(1, {3, 1, -11}, {-4, 4, 20}).AddStrokeCollision(1, 1, 1);
  world.Swing(player);
  player.isDisablePendingAutomaticWalkBehaviour(true);
  world.Step();
  EXPECT_FALSE(player.hasPendingAutomaticWalk());
}

struct WalkDrawer final : core::Object, IAutomaticWalkDrawer {
  void Draw(core::Vector3 strokePosition, core::Vector3 targetPosition, core::Vector3 walkPosition,
            core::Vector3 offsetPosition) override {
    stroke = strokePosition;
    target = targetPosition;
    wait = walkPosition;
    offset = offsetPosition;
  }
  core::Vector3 stroke, target, wait, offset;
};

TEST(AutomaticWalk, StaysAfterAFaultThatLandsBeforeTheSwingEnds) {
  MatchWorld world({"PlayerMovementSystems"});
  GameEntity& player = world.AddPlayer(1, {3, 0, -11});
  const auto drawer = core::Make<WalkDrawer>();
  player.AddAutomaticWalkDebug(drawer);
  world.AddBall(1, {3, 1, -11}, {0, -5, 5}).AddStrokeCollision(1, 1, 1);
  world.Swing(player);
  world.Step();
  EXPECT_EQ(player.pendingAutomaticWalk().WalkPosition, player.position().Position);
  // The debug drawing still shows where the player would have gone.
  EXPECT_EQ(drawer->target, player.position().Position);
  EXPECT_EQ(drawer->wait, (core::Vector3{1.5f, 0, -11}));
  EXPECT_EQ(drawer->stroke.y, 0);
  EXPECT_EQ(drawer->offset, (core::Vector3{0, 0, 9}));
}

TEST(LockedMovement, EndsWhenItIsTooLateToStrike) {
  MatchWorld world({"LockedMovementTimeoutCreateSystem", "LockedMovementRemoveSystem"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});
  ball.AddBallScore(0, 0, 0, 0, 0, 0);
  const auto timeouts = world.contexts.timeout.GetGroup(TimeoutMatcher::ResumeLockedMovement);
  for (const auto& [contactTicks, timeoutTicks] : {std::pair{1, 12}, std::pair{10, 20}}) {
    ball.ReplaceStrokeContact(contactTicks, 0, {}, StrokeType::Forehand, {}, false);
    world.Receive(1);
    world.Step();
    EXPECT_EQ(timeouts.Single().fixedTimer().Ticks, timeoutTicks);
    world.Strike(1);
    world.Step();
    EXPECT_TRUE(timeouts.IsEmpty());
  }

  ball.RemoveStrokeContact();  // the ball is out of reach, so the lock lasts until its second bounce
  world.Receive(1);
  world.Step();
  TimeoutEntity& timeout = timeouts.Single();
  EXPECT_EQ(timeout.fixedTimer().Ticks,
            core::SecondsToTicks(ball.flightState().Trajectory().TimeTillNthBounce(2), 0.05f));
  player.isLockedMovement(true);
  timeout.isExpired(true);
  world.Step();
  EXPECT_FALSE(player.isLockedMovement());
}

TEST(LockedMovement, OfAPractisingPlayerEndsWithItsTime) {
  MatchWorld world({"UnlockPlayerMovementSystem"});
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
  GameEntity& other = world.AddPlayer(2, {0, 0, 10});
  player.isLocal(true);
  for (GameEntity* each : {&player, &other}) each->isLockedMoveInput(true);
  TimeoutEntity& timeout = world.contexts.timeout.CreateEntity();
  timeout.isUnlockedPlayerMovement(true);
  world.Step();
  EXPECT_TRUE(player.isLockedMoveInput());
  timeout.isExpired(true);
  world.Step();
  EXPECT_FALSE(player.isLockedMoveInput());
  EXPECT_TRUE(other.isLockedMoveInput());
}

}  // namespace
}  // namespace match::testing
