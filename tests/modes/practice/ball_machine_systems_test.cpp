/*
 * Steps a small match world with a ball machine and one ball, and checks when the machine throws,
 * which command it uses and whom a new ball sets free. A test adds commands, then asks for a ball
 * or lets a stroke or a miss do so, and steps the world. The outcome is read from the ball's
 * flight and owner, or from the timers of requests that still wait.
 */
#include "modes/practice/ball_machine_systems.h"

#include "match/model/components/ball_machine_command_component.h"
#include "match/model/components/ball_machine_state_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/minigame_ball_machine_interval_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/practice_systems.h"
#include "presentation/presentation_world.h"

namespace modes {
namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using T = match::TimeoutMatcher;

// A match with only a ball machine. The test itself strikes the balls.
struct MachineWorld : match::testing::MatchWorld {
  MachineWorld()
      : MatchWorld({"FixedTimerSystems", "BallMachineSystems", "FixedLateDestroySystem"}, 7,
                   [](match::SystemRegistry& registry, core::Services&) {
                     presentation::RegisterPresentationSystems(registry);
                     match::RegisterFixedTimerSystems(registry);
                     RegisterPracticeSystems(registry);
                   }) {
    // The members below are initialized before this body runs, so the machine exists here. A
    // thrown ball gets the machine's player id 2 as owner in place of 1, which shows the tests
    // whether it was thrown.
    machine.AddBallMachine(Vector3{0, 1.2f, 0});
    machine.AddPosition(Vector3{0, 0, 15});
    machine.AddPlayer(2, {});
  }
  GameEntity& Command(int32_t orderId, int32_t repetitions) {
    GameEntity& command = contexts.game.CreateEntity();
    command.AddBallMachineCommand(orderId);
    command.AddBallMachineRepetitions(repetitions);
    return command;
  }
  // Returns the ball's upward speed, by which the tests tell the commands apart.
  float UpwardSpeed() const { return ball.flightState().InitialVelocity().y; }
  std::vector<int32_t> Waiting() {
    std::vector<int32_t> ticks;
    for (match::TimeoutEntity& request : contexts.timeout.GetGroup(T::BallMachineRequest))
      if (request.hasFixedTimer()) ticks.push_back(request.fixedTimer().Ticks);
    return ticks;
  }

  GameEntity& machine = contexts.game.CreateEntity();
  GameEntity& ball = AddBall(1, {0, 1, -11}, {0, 4, 20});
};

struct BallMachineSystemsTest : core::EngineTest {};

TEST_F(BallMachineSystemsTest, ThrowsWhatItsCommandsSayInTheirOrder) {
  MachineWorld world;
  // The commands are created as 3, 1, 2 but must be used by order id. Id 1 has two repetitions, so
  // four balls rise at 1, 1, 2 and 3. The fifth request finds no command left, and the ball keeps
  // its last flight.
  for (const int32_t orderId : {3, 1, 2})
    world.Command(orderId, orderId == 1 ? 2 : 1).AddBallMachineVelocity(Vector3{0, float(orderId), -25});
  std::vector<float> thrown;
  for (int i = 0; i < 5; ++i) {
    RequestBall(world.contexts, 1, 1);
    world.Step();
    thrown.push_back(world.UpwardSpeed());
  }
  EXPECT_EQ(thrown, (std::vector<float>{1, 1, 2, 3, 3})) << "at last nothing is left";
  EXPECT_EQ(world.ball.owner().Id, 2);
}

TEST_F(BallMachineSystemsTest, WhatExpiresWhileItIsStoppedIsLost) {
  MachineWorld world;
  world.Command(0, 9).AddBallMachineVelocity(Vector3{0, 1, -25});
  world.machine.AddBallMachineState(true);
  // This timer of one tick runs out while the machine is stopped. Repetitions are left, so an
  // unchanged owner after three more steps means that the request was dropped, not put off.
  RequestBall(world.contexts, 1, 1);
  world.Step();
  world.machine.ballMachineState().StopBallMachine = false;
  world.Step(3);
  EXPECT_EQ(world.ball.owner().Id, 1);
}

// After a stroke, the next ball comes when the struck one lands. All other requests are dropped.
TEST_F(BallMachineSystemsTest, FollowsTheStroke) {
  MachineWorld world;
  RequestBall(world.contexts, 1, 50);
  RequestBall(world.contexts, 1, 60);
  world.Strike(1);
  world.Step();
  EXPECT_EQ(world.Waiting(), std::vector<int32_t>());
  world.contexts.game.CreateEntity().AddStrokeCollision(1, 1, 1);
  world.contexts.game.CreateEntity().AddBallMachineCommandDelay(5);
  world.Step();
  const float bounce = world.ball.flightState().Trajectory().TimeTillNthBounce(1);
  // The bounce time is cut down to whole ticks of 0.05 s, and the command delay of 5 is added. A
  // bounce at 1.23 s would give 24 + 3 + 5 = 32.
  EXPECT_EQ(world.Waiting(), std::vector{int32_t(bounce / 0.05f) + 3 + 5});
}

TEST_F(BallMachineSystemsTest, KeepsItsLeastInterval) {
  MachineWorld world;
  world.gameState.clock().Tick = 110;
  world.machine.AddMinigameBallMachineInterval(0, 40);
  const BallMachineSchedule schedule(world.contexts);
  EXPECT_EQ(schedule.CalculateFixedTimer(10), 10) << "it hasn't thrown yet";
  // The schedule was built before this change, so it must read the component at each call. A
  // launch at tick 100 and an interval of 40 allow the next one at tick 140, which is 30 after
  // tick 110. So 10 is raised to 30, while 31 is late enough and stays.
  world.machine.minigameBallMachineInterval().LastLaunchTick = 100;
  EXPECT_EQ(schedule.CalculateFixedTimer(10), 30);
  EXPECT_EQ(schedule.CalculateFixedTimer(31), 31);
}

// A player who lets a ball pass gets the next one at its second bounce, or earlier or later if the minigame
// says so.
TEST_F(BallMachineSystemsTest, DoesNotWaitForAStrokeForEver) {
  MachineWorld world;
  const BallMachineStrokeFailRequestCreateSystem system(world.contexts, world.remoteConfig);
  const auto& flight = world.ball.flightState().Trajectory();
  const int32_t first = core::SecondsToTicks(flight.TimeTillNthBounce(1), 0.05f),
                second = core::SecondsToTicks(flight.TimeTillNthBounce(2), 0.05f);
  EXPECT_EQ(system.GetTimeoutTicksDuration(world.ball, 1), second);
  // Doubling before or after rounding to ticks can differ by one, hence the tolerance. The small
  // factor below can't bring the next ball before the first bounce.
  EXPECT_NEAR(system.GetTimeoutTicksDuration(world.ball, 2), 2 * second, 1);
  EXPECT_EQ(system.GetTimeoutTicksDuration(world.ball, 0.1f), first);

  world.ball.AddBallScore(0, 0, 0, 0, 0, 0);
  world.Receive(1);
  world.Step();
  EXPECT_EQ(world.Waiting(), std::vector{second});
}

// Players who give up a ball are held by their animation until the next ball comes.
TEST_F(BallMachineSystemsTest, ANewBallFreesPlayersWhoGaveUp) {
  MachineWorld world;
  world.Command(0, 9).AddBallMachineVelocity(Vector3{0, 1, -25});
  GameEntity &gaveUp = world.contexts.game.CreateEntity(), &held = world.contexts.game.CreateEntity();
  gaveUp.AddPlayer(3, {});
  held.AddPlayer(4, {});
  // Both players are locked, but only this one has the fly-by flag, and the throw may unlock only
  // players who have it.
  gaveUp.isFlyBy(true);
  for (GameEntity* player : {&gaveUp, &held}) player->isLockedMovement(true);
  RequestBall(world.contexts, 1, 1);
  world.Step();
  EXPECT_FALSE(gaveUp.isFlyBy());
  EXPECT_FALSE(gaveUp.isLockedMovement());
  EXPECT_TRUE(held.isLockedMovement()) << "that was somebody else's wish";
}

// The machine's head turns to where the ball will go, so both must use the same random numbers.
TEST_F(BallMachineSystemsTest, RandomShotsLandInThePlayersHalf) {
  MachineWorld world;
  world.machine.AddTeam(match::Team::B);
  match::GameStateEntity& area = world.contexts.gameState.CreateEntity();
  area.AddInboundsArea(2);
  area.AddRect(world.rules->GetRallyInboundsRect(match::Team::B));
  // Each throw uses up a repetition, so 20 are needed for the 20 passes. With fewer, the ball
  // would keep its old flight and the same landing would be checked again.
  world.Command(0, 20).isBallMachineRandom(true);
  for (int i = 0; i < 20; ++i) {
    RequestBall(world.contexts, 1, 1);
    world.Step();
    const Vector3 landing = world.ball.flightState().Trajectory().BouncePosition(1);
    EXPECT_TRUE(area.rect().Value.Contains({landing.x, landing.z})) << ToString(landing);
    EXPECT_LT(landing.z, 0);
  }
}

}  // namespace
}  // namespace modes
