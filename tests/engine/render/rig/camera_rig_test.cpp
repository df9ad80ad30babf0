/*
 * Steps whole frames and reads where the camera ends up. The fixture puts a brain on a real
 * camera; a test adds virtual cameras with priorities, and the brain moves the camera to what the
 * winning one asks for. A change to a priority, a target or a volume shows in Eye() after the next
 * Frame::Step, so the checks follow a step. Expected places are exact where the path is linear and
 * loose where the camera moves softly.
 */
#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/rig/camera_aims.h"
#include "engine/render/rig/camera_bodies.h"
#include "engine/render/rig/camera_brain.h"
#include "engine/render/rig/camera_corrections.h"

namespace render {
namespace {

using core::Frame;
using core::SceneObject;
using core::Vector3;

struct CameraRigTest : core::EngineTest {
  CameraRigTest() { Screen::SetResolution(540, 1170); }
  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
  // Declared after the camera, because members are initialised in this order and the brain is
  // added to the camera's object.
  CameraBrain& brain = camera.GetObject().Add<CameraBrain>();

  static core::Transform& Point(Vector3 place) {
    auto& point = SceneObject::Create("Point").GetTransform();
    point.SetPosition(place);
    return point;
  }
  static VirtualCamera& At(Vector3 place, int priority) {
    auto& one = Point(place).GetObject().Add<VirtualCamera>();
    one.priority = priority;
    return one;
  }
  Vector3 Eye() const { return camera.GetTransform().Position(); }
};

// With the match's own values, the camera stands behind the player, looks at the court's middle and shows
// everything that matters.
TEST_F(CameraRigTest, FramesAMatch) {
  auto& player = Point({1, 0, -12.5f});
  auto& group = Point({}).GetObject().Add<TargetGroup>();
  // The first element names its type, from which the list takes the type of the braced ones. The
  // target at the player's place is a point of its own, so moving the player later changes what is
  // followed but not what is looked at.
  for (const auto& [place, weight, radius] : {std::tuple(Vector3(1, 0, -12.5f), 1.5f, 0.5f),
                                              {{-2.4f, 0, 12.5f}, 1.5f, 0.f},
                                              {{4.115f, 0, 6.4f}, 1.f, 0.f},
                                              {{-4.115f, 0, 6.4f}, 1.f, 0.f},
                                              {{-2, 0, -16}, 0.6f, 0.f},
                                              {{2, 0, -16}, 0.6f, 0.f}})
    group.targets.push_back({&Point(place), weight, radius});
  auto& rally = At({}, 10);
  rally.follow = &player;
  rally.lookAt = &group.GetTransform();
  rally.GetObject().Add<Transposer>();
  rally.GetObject().Add<GroupComposer>();
  auto& volume = Point({}).GetObject().Add<CameraVolume>();
  volume.box = core::Bounds::MinMax({-10, 1, -27}, {10, 16, -1});
  auto& confiner = rally.GetObject().Add<CameraConfiner>();
  confiner.volume = &volume;
  Frame::Step();
  const Vector3 there = Eye();
  EXPECT_LT(Distance(there, Vector3(1.7f, 9.3f, -23.3f)), 2) << ToString(there);
  for (const auto& target : group.targets) {
    // Targets of low weight only influence the camera. They lie behind the player and needn't be seen.
    if (target.weight < 1) continue;
    const Vector3 seen = camera.WorldToViewport(target.target->Position());
    EXPECT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << ToString(seen);
  }

  player.SetPosition({-3, 0, -12.5f});  // the camera follows softly, and arrives
  Frame::Step();
  EXPECT_LT(Distance(Eye(), there), 0.6f);
  // 200 frames are 3.3 seconds. The 30 frames after them prove that the camera rests and doesn't
  // creep on.
  Frame::Step(1 / 60.0, 200);
  const Vector3 arrived = Eye();
  EXPECT_LT(arrived.x, there.x - 2);
  Frame::Step(1 / 60.0, 30);
  EXPECT_LT(Distance(Eye(), arrived), 0.01f);
  // The wall moves from z = -27 to -20, past the camera, which stands near -23. The confiner puts
  // it on the wall within one frame, with no softness.
  volume.box = core::Bounds::MinMax({-10, 1, -20}, {10, 16, -1});
  Frame::Step();
  EXPECT_FLOAT_EQ(Eye().z, -20);
}

TEST_F(CameraRigTest, BlendsToTheHighestPriorityFromWhereverItStands) {
  // Linear over one second, so the share of the way equals the time passed.
  brain.defaultBlend = {core::Ease::Linear, 1};
  auto& a = At({0, 0, 0}, 1);
  auto& b = At({10, 0, 0}, 0);
  auto& c = At({10, 20, 0}, 0);
  Frame::Step(0.1);
  EXPECT_EQ(Eye(), Vector3());
  b.priority = 2;
  Frame::Step(0.5);
  EXPECT_EQ(Eye(), Vector3(5, 0, 0));
  // The new blend starts at (5, 0, 0), where the last one was interrupted, and not at b. Half way
  // from there to (10, 20, 0) is (7.5, 10, 0).
  c.priority = 3;
  Frame::Step(0.5);
  EXPECT_EQ(Eye(), Vector3(7.5f, 10, 0));
  Frame::Step(0.5);
  EXPECT_EQ(Eye(), Vector3(10, 20, 0));
  EXPECT_FALSE(brain.IsBlending());
  c.GetObject().Destroy();
  b.SetEnabled(false);
  a.lens.fieldOfView = 30;
  // Two seconds are longer than the blend, so the lens has fully arrived as well.
  Frame::Step(0.5, 4);
  EXPECT_EQ(brain.Shown(), &a);
  EXPECT_EQ(camera.fieldOfView, 30);
}

TEST_F(CameraRigTest, MixesByWeightsShakesAndRunsOnRails) {
  auto& mixer = Point({}).GetObject().Add<MixingCamera>();
  // Children of a mixer don't compete by themselves. In spite of priority 99 the mixture is shown:
  // (0 * 1 + 8 * 3) / 4 = 6.
  for (const Vector3 place : {Vector3(0, 0, 0), Vector3(8, 0, 0)})
    At(place, 99).GetTransform().SetParent(&mixer.GetTransform());
  mixer.SetWeight(0, 1);
  mixer.SetWeight(1, 3);
  Frame::Step();
  EXPECT_EQ(Eye(), Vector3(6, 0, 0));

  // Without blending, a single step shows the new camera.
  brain.defaultBlend.seconds = 0;
  auto& rail = At({}, 20);
  auto& path = Point({}).GetObject().Add<DollyPath>();
  path.points = {{0, 0, 0}, {4, 0, 0}, {8, 0, 0}};
  auto& dolly = rail.GetObject().Add<TrackedDolly>();
  dolly.path = &path;
  rail.GetObject().Add<ImpulseListener>();
  // The position counts points of the path: 1 is the second point, at x = 4. Position 5 lies
  // beyond the last point, so the camera stays at the end, at x = 8.
  for (const auto& [position, x] : {std::pair(0.f, 0.f), {1.f, 4.f}, {2.f, 8.f}, {5.f, 8.f}}) {
    dolly.position = position;
    Frame::Step();
    EXPECT_EQ(Eye(), Vector3(x, 0, 0)) << position;
  }
  auto& source = Point({}).GetObject().Add<ImpulseSource>();
  source.GenerateImpulseAt({}, Vector3::Up);
  float most = 0;
  for (int i = 0; i < 15; ++i) {
    Frame::Step();
    // The shake may swing both ways, hence the absolute value.
    most = std::max(most, std::abs(Eye().y));
  }
  EXPECT_GT(most, 0.05f);
  EXPECT_LT(most, 0.15f);
  // In the sixteenth frame the shake is over and leaves no remainder behind.
  Frame::Step();
  EXPECT_EQ(Eye(), Vector3(8, 0, 0));
}

}  // namespace
}  // namespace render
