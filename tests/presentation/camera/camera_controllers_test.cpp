#include "presentation/camera/camera_controllers.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/rig/camera_bodies.h"

namespace presentation {
namespace {

struct CameraControllersTest : core::EngineTest {
  CameraControllersTest() {
    camera.GetObject().tag = "MainCamera";
    camera.GetTransform().SetPosition({0, 8, -20});
    rig.followOffset = {0, 7, -5};
  }
  render::Camera& camera = core::SceneObject::Create("Eye").Add<render::Camera>();
  core::SceneObject& object = core::SceneObject::Create("Rig");
  render::Transposer& rig = object.Add<render::Transposer>();
  core::Transform& player = core::SceneObject::Create("Player").GetTransform();
};

TEST_F(CameraControllersTest, TheDepthGoesAlongWithThePlayer) {
  auto& depth = object.Add<GameplayCameraDepthController>();
  depth.Transposer = &rig;
  depth.PlayerAnchor = &player;
  depth.PlayerAtNetCameraDepth = -4;
  depth.PlayerAtEndCourtCameraDepth = -8;
  for (const auto& [z, expected] : {std::pair(0.f, -4.f), {-6, -6}, {12, -8}, {-20, -8}}) {
    player.SetPosition({0, 0, z});
    core::Frame::Step();
    EXPECT_FLOAT_EQ(rig.followOffset.z, expected) << z;
  }
}

TEST_F(CameraControllersTest, TheHeightFollowsTheFarEndUntilItIsSwitchedOff) {
  auto& height = object.Add<GamplayCameraHeightController>();
  height.Transposer = &rig;
  height.OpponentAnchor = &player;
  player.SetPosition({0, 20, 0});  // too high up in the picture
  core::Frame::Step(0.5);
  EXPECT_FLOAT_EQ(rig.followOffset.y, 6.5f);
  core::Frame::Step(10);
  EXPECT_FLOAT_EQ(rig.followOffset.y, height.MinHeight);
  height.Running = false;
  core::Frame::Step();
  EXPECT_FLOAT_EQ(rig.followOffset.y, 7);
}

TEST_F(CameraControllersTest, TheNearPlaneStaysInFrontOfTheCamera) {
  auto& view = object.Add<render::VirtualCamera>();
  auto& controller = object.Add<GameplayCameraNearPlaneController>();
  controller.VirtualCamera = &view;
  controller.NearPlaneBarrier = 1000;
  core::Frame::Step(1 / 60.0, 100);
  EXPECT_GT(view.lens.nearPlane, 0);
  controller.NearPlaneBarrier = 0;
  core::Frame::Step(1 / 60.0, 3);
  EXPECT_NEAR(view.lens.nearPlane, 0.35f, 0.01f);
}

}  // namespace
}  // namespace presentation
