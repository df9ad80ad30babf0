#include "engine/core/time.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_shade_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_shade.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/trajectory_visual.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;

struct BallSystemsTest : core::EngineTest {
  static void Show(testing::PresentationWorld& world, GameEntity& ball) {
    auto& visual = *world.assets.CreateBallVisual().Get<BallVisual>();
    ball.AddBallVisual(&visual, {});
    ball.AddBallPhysics(world.assets.CreateBallPhysics().Get<BallPhysics>());
    ball.AddWarpedParametricTime(0, 0, 0, 0, 0);
  }
};

TEST_F(BallSystemsTest, ABallThatLeavesTheCourtFliesOnAsABody) {
  testing::PresentationWorld world({"BallPhysicsVisualSystems"});
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 6, 20});
  Show(world, ball);
  core::Frame::Step();
  const float step = world.contexts.time.FixedStep;
  const auto& flight = ball.flightState().Trajectory();
  // The body starts where this step has the ball, not where it was last drawn: slow frames have many steps.
  const Vector3 shown = flight.PositionAtTime(2) + Vector3::Up * world.config->Parameters.BallRadius();
  ball.warpedParametricTime() = {2, 2, 2 + 1.5f * step, 0, 0};

  world.Step();
  EXPECT_FALSE(ball.isPhysics()) << "nobody is to receive it";
  world.AddPlayer(2, {0, 0, 12}).AddReceiver(1);
  world.Step();
  ASSERT_TRUE(ball.isPhysics());
  const BallPhysics& body = *ball.ballPhysics().Value;
  EXPECT_EQ(body.LastPosition(), shown);
  EXPECT_NEAR(body.RigidBodyPosition().z - shown.z,
              flight.VelocityAtTime(2).z * 1.5f * float(core::Time::Delta()), 0.02f)
      << "as fast as it was shown";

  ball.isInGame(false);
  world.Step();
  EXPECT_TRUE(ball.isPhysics());
  world.gameState.AddStartRally(1);
  world.Step();
  EXPECT_FALSE(ball.isPhysics());
  EXPECT_FALSE(body.GetObject().IsActive());
}

TEST_F(BallSystemsTest, ABounceSoundsAsHardAsItIsAtAnyTimeWithinAStep) {
  const std::pair<float, float> heights[] = {{2, 0.75f}, {0.5f, 0.4f}, {0.1f, 0.25f}};
  for (const auto& [height, expected] : heights)
    for (const float before : {0.005f, 0.025f, 0.045f}) {  // time between the last step and the bounce
      SCOPED_TRACE(::testing::Message() << height << " m, " << before << " s");
      testing::PresentationWorld world({"BallSoundRequestSystem"});
      GameEntity& ball = world.AddBall(1, {0, height, 2}, {0, 0, 10});
      Show(world, ball);
      std::vector<float> heard;
      const auto listening = ball.ballVisual().Visual->BallHitEvent.Add(
          [&](core::SceneObject&, float strength, std::string_view) { heard.push_back(strength); });
      const float last = ball.flightState().Trajectory().TimeTillNthBounce(1) - before;
      const float step = world.contexts.time.FixedStep;
      ball.warpedParametricTime() = {last, last + step, last + 2 * step, 0, 0};
      world.Step();
      EXPECT_EQ(heard, std::vector{expected});
    }
}

TEST_F(BallSystemsTest, ABounceBeforeTheServeIsHeardOnce) {
  testing::PresentationWorld world({"BallSoundRequestSystem"});
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {});
  Show(world, ball);
  ball.RemoveFlightState();
  GameEntity& server = world.AddPlayer(1, {0, 0, -12});
  server.AddCharacterVisual(&CharacterGameplayVisual::Create({}, 1, nullptr), 1, core::Vector2{});
  const int32_t start = world.NextTick();
  server.AddServeBounceAnimation(start, start + 2, start + 3, start + 4, start + 8, nullptr);
  std::vector<int32_t> heard;
  const auto listening = ball.ballVisual().Visual->BallHitEvent.Add(
      [&](core::SceneObject&, float, std::string_view) { heard.push_back(server.clock().Tick - start); });
  world.Step(9);
  EXPECT_EQ(heard, std::vector{5});
}

TEST_F(BallSystemsTest, ABallThatCrossedTheNetLeavesAMarkForThreeSeconds) {
  for (const float forward : {20.f, 3.f}) {
    testing::PresentationWorld world({"FixedTimerSystems", "BallShadeSystem"});
    std::vector<const core::SceneObject*> marks;
    for (const auto& shade : world.assets.CreateBallShades()) {
      world.contexts.game.CreateEntity().AddBallShade(shade);
      shade->GetObject().SetActive(false);
      marks.push_back(&shade->GetObject());
    }
    const auto shown = [&] { return std::ranges::count_if(marks, &core::SceneObject::IsActive); };
    GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 6, forward});
    Show(world, ball);
    const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);

    ball.warpedParametricTime() = {bounce - 0.06f, bounce - 0.01f, 0, 0, 0};
    world.Step();
    EXPECT_EQ(shown(), 0);
    ball.warpedParametricTime() = {bounce - 0.01f, bounce + 0.04f, 0, 0, 0};
    world.Step();
    const int expected = forward > 10 ? 1 : 0;
    EXPECT_EQ(shown(), expected);
    ball.warpedParametricTime() = {bounce + 0.04f, bounce + 0.09f, 0, 0, 0};
    world.Step(59);
    EXPECT_EQ(shown(), expected);
    world.Step();
    EXPECT_EQ(shown(), 0);
  }
}

TEST_F(BallSystemsTest, ForcesOfTrails) {
  for (const auto& [speed, force] : {std::pair(10.f, BallTrailForce::Weak),
                                     {26, BallTrailForce::Medium},
                                     {36, BallTrailForce::Strong},
                                     {46, BallTrailForce::SuperStrong},
                                     {50, BallTrailForce::Special}})
    EXPECT_EQ(BallVisual::MapTrailForce({0, 90, speed}, 50, 1.4f), force) << speed;
}

// The preview of a flight ends where the ball first touches something.
TEST_F(BallSystemsTest, PreviewsEndAtTheNetOrTheBounce) {
  testing::PresentationWorld world({});
  const auto& over = world.AddBall(1, {0, 1, -11}, {0, 6, 20}).flightState().Trajectory();
  const BallTrajectoryPreview whole(30, over);
  EXPECT_FLOAT_EQ(whole.Steps.back().Time, over.TimeTillNthBounce(1));
  EXPECT_NEAR(float(whole.Steps.size()), whole.Steps.back().Time * 30, 2);

  const auto& stopped = world.AddBall(1, {0, 0.4f, -4}, {0, 2, 20}).flightState().Trajectory();
  const BallTrajectoryPreview half(30, stopped);
  EXPECT_NEAR(half.Steps.back().Position.z, 0, 0.2f);
  EXPECT_GE(half.Steps.size(), 10u) << "short flights are drawn finely, too";
}

}  // namespace
}  // namespace presentation
