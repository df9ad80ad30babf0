/*
 * Moves players and a ball about a scene and checks which virtual camera a GameplayCamera prefers,
 * where its eye stands and what stays in the picture. The fixture sets the camera up in rally mode
 * for a player at z -12 and steps one frame before a test begins. The tests change transforms or
 * modes, step frames so that the camera can respond, and then read the eye's position or viewport
 * coordinates, in which 0 to 1 lies inside the picture.
 */
#include "presentation/camera/gameplay_camera.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "presentation/camera/court_interest_points.h"
#include "presentation/camera/gameplay_virtual_camera.h"

namespace presentation {
namespace {

using core::Frame;
using core::Vector3;
using match::CameraMode;

struct GameplayCameraTest : core::EngineTest {
  GameplayCameraTest() {
    render::Screen::SetResolution(540, 1170);
    camera.SetInterestPointsFactory(std::make_shared<RudaraCourtInterestPointsFactory>());
    camera.Setup(match::CourtSide::DeuceCourt, match::HalfCourtSide::Negative);
    camera.SetPlayerTransform(player);
    camera.SetOpponentTransform(At({-2, 0, 12}));
    camera.SetMode(CameraMode::RallyCamera);
    camera.SetLookAt({0, 0, 6.4f});
    camera.SetFollow(player.Position());
    Frame::Step();
  }
  static core::Transform& At(Vector3 place) {
    core::Transform& point = core::SceneObject::Create("Point").GetTransform();
    point.SetPosition(place);
    return point;
  }
  Vector3 Eye() const { return camera.Camera().GetTransform().Position(); }

  // Member initializers run before the constructor body, which is why the body can already set
  // this camera up and hand it the player.
  GameplayCamera& camera = core::SceneObject::Create("GameplayCamera").Add<GameplayCamera>();
  core::Transform& player = At({1, 0, -12});
};

TEST_F(GameplayCameraTest, TheLatestModeIsShown) {
  const auto& serving = camera.ServingCamera();
  const auto& rally = camera.RallyCamera();
  camera.SetMode(CameraMode::ServingCamera);
  const int shown = serving.Priority();
  EXPECT_GT(shown, rally.Priority());
  camera.SetMode(CameraMode::ServingCamera);
  // Choosing the mode that is already shown must not raise its priority any further.
  EXPECT_EQ(serving.Priority(), shown);
  camera.SetMode(CameraMode::RallyCamera);
  // Rally has to beat both the earlier and the present priority of the serving camera, so it wins
  // whether or not serving was lowered.
  EXPECT_GT(rally.Priority(), std::max(shown, serving.Priority()));

  camera.SetEnabled(false);
  camera.SetMode(CameraMode::ServingCamera);
  EXPECT_EQ(camera.Mode(), CameraMode::DisabledCamera);
  EXPECT_EQ(std::pair(serving.Priority(), rally.Priority()), std::pair(0, 0));
}

TEST_F(GameplayCameraTest, GoesToItsPlaceSoftlyUnlessItCuts) {
  Frame::Step(1 / 60.0, 300);
  const Vector3 rally = Eye();
  player.SetPosition({-3, 0, -12});
  camera.SetFollow(player.Position());
  camera.SetMode(CameraMode::ServingCamera);
  // The cut has to cover the whole way in the next frame: more than 2 units at once, then less
  // than 0.3 over the following two seconds.
  camera.Cut();
  Frame::Step();
  const Vector3 serve = Eye();
  EXPECT_GT(Distance(serve, rally), 2);
  Frame::Step(1 / 60.0, 120);
  EXPECT_LT(Distance(Eye(), serve), 0.3f);

  camera.SetMode(CameraMode::RallyCamera);
  // Without a cut, the first frame may move the eye by less than 0.3 only, while a second more
  // must take it beyond 0.5.
  Frame::Step();
  EXPECT_LT(Distance(Eye(), serve), 0.3f);
  Frame::Step(1 / 60.0, 60);
  EXPECT_GT(Distance(Eye(), serve), 0.5f);
}

TEST_F(GameplayCameraTest, StandsWhereTheConfigurationSays) {
  struct Nearer final : configuration::ReleaseRuntimeConfiguration {
    float MaxCameraDistance() const override { return 12; }
  };
  Frame::Step(1 / 60.0, 300);
  const Vector3 usual = Eye();
  camera.SetAttributes(Nearer());
  Frame::Step(1 / 60.0, 300);
  EXPECT_LT(Distance(Eye(), {}), Distance(usual, {}) - 3);
}

TEST_F(GameplayCameraTest, NeverLosesThePlayer) {
  core::Transform& ball = At({0, 1, -10});
  camera.StartTracking(ball);
  for (const auto& [runsTo, ballFliesTo] : {std::pair(Vector3(7, 0, -13), Vector3(0, 0, -10)),
                                            {{-7, 0, -11}, {9, 0, -16}},
                                            {{0, 0, -18}, {-9, 0, -14}},
                                            {{2, 0, -3}, {-6, 0, -15}}}) {
    const Vector3 from = player.Position(), ballFrom = ball.Position();
    // Counting from 1 to 90 ends each run exactly on its target, where the next run then starts.
    for (int frame = 1; frame <= 90; ++frame) {
      player.SetPosition(Lerp(from, runsTo, float(frame) / 90));
      ball.SetPosition(Lerp(ballFrom, ballFliesTo, float(frame) / 90));
      Frame::Step();
      for (const Vector3 part : {Vector3(0.4f, 0, 0), {-0.4f, 0, 0}, {0, 1.8f, 0}}) {
        const Vector3 seen = camera.Camera().WorldToViewport(player.Position() + part);
        ASSERT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1)
            << ToString(seen) << " at " << frame;
      }
    }
  }
}

TEST_F(GameplayCameraTest, NeverLeapsAfterABall) {
  Frame::Step(1 / 60.0, 300);
  const Vector3 usual = Eye();
  core::Transform& ball = At({1, 1, -10});
  // Viewport width of the eight units from x -4 to 4 at z -6, which shrinks as the camera backs
  // off and grows as it comes near.
  const auto width = [&] {
    const auto seen = [&](float x) { return camera.Camera().WorldToViewport({x, 0, -6}).x; };
    return seen(4) - seen(-4);
  };
  float before = width(), farthest = 0;
  const auto watch = [&](Vector3 velocity) {
    for (int frame = 0; frame < 20; ++frame) {
      // At 0.05 s a frame, a z velocity of -25 carries the ball 1.25 units, so from -10 it passes
      // the player's -12 in the second frame.
      ball.SetPosition(ball.Position() + velocity * 0.05f);
      Frame::Step(0.05);
      const float now = width();
      // The exchange hands back the last width and stores this one. A width going from 0.50 to
      // 0.52 gives 1.04 and passes, while 0.53 gives 1.06 and fails.
      EXPECT_NEAR(now / std::exchange(before, now), 1, 0.05f) << "after frame " << frame;
      farthest = std::max(farthest, Distance(Eye(), usual));
    }
  };
  camera.StartTracking(ball);
  watch({2, 0, -25});  // past the player
  // A camera that stood still would pass the width checks too, so it must be seen to have moved.
  EXPECT_GT(farthest, 1);
  ball.SetPosition({0, 1, 0});  // struck back at the last moment
  camera.StartTracking(ball);
  // The last width was taken before the ball jumped back to z 0, so the first frame here also
  // checks the camera's answer to that jump.
  watch({12, 0, 0});  // far to the side
  camera.StartRelaxing();
  camera.SetRelaxingNormalizedTime(1);
  Frame::Step();
  EXPECT_LT(Distance(Eye(), usual), 0.1f);
}

TEST_F(GameplayCameraTest, SeesWhereBallsGoThatAPlayerBesideTheCourtStrikes) {
  for (const float side : {-1.f, 1.f}) {
    player.SetPosition({side * 7, 0, -9});
    camera.SetFollow(player.Position());
    Frame::Step(1 / 60.0, 300);
    for (const Vector3 corner : {Vector3(4, 0, 11), {-4, 0, 11}}) {
      const Vector3 seen = camera.Camera().WorldToViewport(corner);
      EXPECT_TRUE(seen.x > 0 && seen.x < 1) << ToString(seen) << " from " << side;
    }
  }
}

}  // namespace
}  // namespace presentation
