#include "modes/tutorial/tutorial_gameplay_camera.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/input/court_view.h"

namespace modes {
namespace {

struct TutorialGameplayCameraTest : core::EngineTest {};

TEST_F(TutorialGameplayCameraTest, FliesThereAndBackToWhereTheMatchCameraIsThen) {
  auto& game = core::SceneObject::Create("GameplayCamera").Add<presentation::GameplayCamera>();
  core::Transform& eye = game.Camera().GetTransform();
  auto& tutorial = TutorialGameplayCamera::Create(game);
  const core::Transform& shown = tutorial.TutorialCamera().GetTransform();
  EXPECT_FALSE(shown.GetObject().IsActive());
  EXPECT_GT(tutorial.TutorialCamera().depth, game.Camera().depth);
  EXPECT_LT(tutorial.TutorialCamera().depth, 0) << "the match's screen lies over it";

  tutorial.TutorialCameraEnable({0, 6, 2}, {80, 350, 0});
  EXPECT_LT(Distance(shown.Position(), eye.Position()), 1e-4f);
  core::Frame::Step(1 / 60.0, 33);
  EXPECT_TRUE(tutorial.IsTutorialCameraEnabled());
  const presentation::CourtView touched(game);
  EXPECT_LT(Distance(touched.Forward(), shown.Forward()), 1e-5f) << "taps go through it";
  EXPECT_LT(Distance(shown.Position(), {0, 6, 2}), 1e-3f);
  EXPECT_LT(Distance(shown.Forward(), core::Quaternion::Euler(80, 350, 0) * core::Vector3::Forward), 1e-3f);

  tutorial.TutorialCameraEnable({9, 6, 2}, {});
  core::Frame::Step(1 / 60.0, 5);
  const core::Vector3 now = eye.Position();
  tutorial.TutorialCameraDisable();
  EXPECT_FALSE(tutorial.IsTutorialCameraEnabled());
  EXPECT_LT(Distance(touched.Forward(), eye.Forward()), 1e-5f);
  core::Frame::Step(1 / 60.0, 14);
  EXPECT_TRUE(shown.GetObject().IsActive());
  core::Frame::Step(1 / 60.0, 4);
  EXPECT_LT(Distance(shown.Position(), now), 1e-3f);
  EXPECT_FALSE(shown.GetObject().IsActive());
}

}  // namespace
}  // namespace modes
