#include "modes/bullseye/bullseye_gameplay_camera.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "presentation/camera/gameplay_camera.h"

namespace modes {
namespace {

struct BullseyeGameplayCameraTest : core::EngineTest {};

TEST_F(BullseyeGameplayCameraTest, TheLastShotStaysUntilTheMatchCameraIsAskedFor) {
  auto& game = core::SceneObject::Create("GameplayCamera").Add<presentation::GameplayCamera>();
  game.SetMode(match::CameraMode::RallyCamera);
  auto& bullseye = BullseyeGameplayCamera::Create(game);
  core::Frame::Step(1 / 60.0, 60);
  EXPECT_FALSE(bullseye.IsAnimating());
  const auto eye = [&] { return game.Camera().GetTransform().Position(); };
  const core::Vector3 match = eye();

  constexpr core::Vector3 target{2, 0, 7};
  bullseye.PlaySlowUpdateTarget(target);
  bullseye.PlaySlow();
  core::Frame::Step(1 / 60.0, 60);
  EXPECT_TRUE(bullseye.IsAnimating());
  EXPECT_LT(Distance(eye(), target), 10);
  core::Frame::Step(1 / 60.0, 60);
  EXPECT_FALSE(bullseye.IsAnimating());
  EXPECT_LT(Distance(eye(), target), 10);

  constexpr core::Vector3 player{-1.07f, 0, -14.2f}, head{-1.07f, 1.9f, -14.2f}, rings{0, 0, 7};
  std::optional<core::Vector3> last;
  for (const auto play : {&BullseyeGameplayCamera::PlayIntro, &BullseyeGameplayCamera::PlayStarting}) {
    (bullseye.*play)();
    EXPECT_TRUE(bullseye.IsAnimating());
    core::Frame::Step(1 / 60.0);
    EXPECT_LT(Distance(eye(), last.value_or(eye())), 0.1f) << "it is one way";
    for (const core::Vector3 point : {player, head, rings}) {
      const core::Vector3 seen = game.Camera().WorldToViewport(point);
      EXPECT_GT(seen.z, 0);
      EXPECT_TRUE(core::Rect(0, 0, 1, 1).Contains({seen.x, seen.y}));
    }
    core::Frame::Step(1 / 60.0, 240);
    last = eye();
  }
  EXPECT_LT(Distance(*last, match), 0.01f);
  bullseye.SetMainCamera();
  core::Frame::Step(1 / 60.0, 120);
  EXPECT_FALSE(bullseye.IsAnimating());
  EXPECT_LT(Distance(eye(), match), 0.5f);
}

}  // namespace
}  // namespace modes
