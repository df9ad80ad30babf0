#include "match/model/components/court_properties_component.h"
#include "match/model/components/gameplay_camera_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/timer_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/game_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/camera/change_camera_anchor_system.h"
#include "presentation/camera/court_interest_points.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Vector3;
using match::CameraMode;
using match::GameEntity;

struct RecordingCamera : GameplayCamera {
  void StartTracking(core::Transform&) override { told += "track "; }
  void StartRelaxing() override { told += "relax "; }
  void SetRelaxingNormalizedTime(float time) override { relaxed = time; }
  std::string told;
  float relaxed = 0;
};

struct CameraSystemsTest : core::EngineTest {
  RecordingCamera& AddCamera(testing::PresentationWorld& world) {
    auto& camera = core::SceneObject::Create("GameplayCamera").Add<RecordingCamera>();
    camera.SetInterestPointsFactory(world.assets.CreateInterestPointsFactory());
    camera.Setup(match::CourtSide::DeuceCourt, match::HalfCourtSide::Negative);
    world.contexts.game.CreateEntity().AddGameplayCamera(false, &camera, {}, {}, CameraMode::RallyCamera);
    return camera;
  }
};

TEST_F(CameraSystemsTest, LetsGoOfABallThatLeftTheCourtOnceAPoint) {
  testing::PresentationWorld world(
      {"TimerSystem", "CameraFrameBallSystem", "CameraRelaxSystem", "TimerCleanupSystem"});
  world.contexts.time.FrameStep = 0.1f;
  RecordingCamera& camera = AddCamera(world);
  world.gameState.AddCourtProperties(core::Rect{-6, -14, 12, 28});
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 6, 20});
  ball.AddBallVisual(world.assets.CreateBallVisual().Get<BallVisual>(), {});
  ball.AddWarpedParametricTime(0, 0, 0, 0, 0);

  ball.AddStrokeCollision(1, 1, 1);
  world.Step();
  ball.RemoveStrokeCollision();
  world.Step();
  EXPECT_EQ(camera.told, "track ");
  const auto leaves = [&] {
    ball.warpedParametricTime() = {1, 1.5f, 0, 0, 0};
    world.Step();
    ball.warpedParametricTime() = {1.5f, 1.5f, 0, 0, 0};
  };
  leaves();
  world.Step(2);
  EXPECT_NEAR(camera.relaxed, 0.4f, 1e-4f);
  leaves();
  world.Step(5);
  EXPECT_EQ(camera.told, "track relax ");
  EXPECT_EQ(camera.relaxed, 1);
}

TEST_F(CameraSystemsTest, CutsToWhereThePlayerServesOrReceives) {
  for (const int32_t server : {1, 2}) {
    testing::PresentationWorld world({"ServeTeleportCameraSystem", "TeleportCameraSystem"});
    const RecordingCamera& camera = AddCamera(world);
    world.AddShownPlayer(1, {3, 0, -5}).isCameraAnchor(true);
    world.gameState.AddStartRally(server);
    world.Step(2);
    EXPECT_EQ(world.contexts.game.GetGroup(match::GameMatcher::TeleportCamera).Count(), 1u);
    EXPECT_EQ(camera.Mode(), server == 1 ? CameraMode::ServingCamera : CameraMode::RallyCamera);
    EXPECT_EQ(camera.LookAt(), world.config->Court->PositiveTPosition());
    EXPECT_LT(camera.Follow().z, -10);
  }
}

TEST_F(CameraSystemsTest, AReplayIsSeenFromEitherSide) {
  struct Flipper final : IReplayArenaFlipper {
    void FlipForPlayer(int32_t playerId) override { seenBy = playerId; }
    int32_t seenBy = 0;
  };
  const auto control = std::make_shared<ICameraSideControl>();
  const auto flipper = std::make_shared<Flipper>();
  testing::PresentationWorld world({"ChangeCameraAnchorSystem"}, [&](core::Services& services) {
    services.Provide(control);
    services.Provide<IReplayArenaFlipper>(flipper);
  });
  const RecordingCamera& camera = AddCamera(world);
  GameEntity& home = world.AddShownPlayer(1, {1, 0, -12});
  GameEntity& opponent = world.AddShownPlayer(2, {-1, 0, 12});
  home.isHomeTeam(true);
  home.isCameraAnchor(true);

  control->HomeSideCamera.Raise();  // the camera is already on this side
  world.Step();
  EXPECT_EQ(flipper->seenBy, 0);
  control->OpponentSideCamera.Raise();
  world.Step(2);
  EXPECT_EQ(flipper->seenBy, 2);
  EXPECT_TRUE(opponent.isCameraAnchor() && !home.isCameraAnchor());
  EXPECT_EQ(camera.Follow(), Vector3(-1, 0, 12));
  EXPECT_EQ(camera.LookAt(), world.config->Court->NegativeTPosition());
}

}  // namespace
}  // namespace presentation
