/*
 * Checks the parts of rendering that can be computed from the scene alone: projection, ownership
 * of materials, the order of cameras, baked poses and the checks of a mesh. Each test builds its
 * objects by hand and compares plain numbers, pointers or event names. The scene is shared by the
 * tests of the fixture, which therefore resets it after each of them.
 */
#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

// These tests have no graphics context: the scene side must work without one.

namespace render {
namespace {

using core::SceneObject;
using core::Vector2;
using core::Vector3;

class RenderSceneTest : public ::testing::Test {
 protected:
  // Objects made with SceneObject::Create aren't owned by the test. A camera left over from one
  // test would add its events to the list that the depth test compares.
  ~RenderSceneTest() override { core::Frame::Reset(); }
};

TEST_F(RenderSceneTest, CameraFindsPointsOnTheScreenAndBack) {
  auto& object = SceneObject::Create("Camera");
  object.GetTransform().SetPosition({1, 2, -3});
  object.GetTransform().SetRotation(core::Quaternion::Euler(20, 30, 0));
  Camera& camera = object.Add<Camera>();
  // Fixes the size in pixels, so that screen coordinates don't depend on a window.
  camera.targetTexture = std::make_shared<RenderTarget>(400, 200);
  const Vector3 ahead = object.GetTransform().Position() + object.GetTransform().Forward() * 5;
  for (const bool orthographic : {false, true})
    for (const core::Rect viewport : {core::Rect{0, 0, 1, 1}, core::Rect{0.5f, 0.25f, 0.5f, 0.5f}}) {
      camera.orthographic = orthographic;
      camera.viewport = viewport;
      // The point straight ahead falls on the middle of the viewport, not of the target. For the
      // second viewport that is x = (0.5 + 0.25) * 400 = 300 and y = (0.25 + 0.25) * 200 = 100.
      // The z is the distance ahead in world units, in both projections.
      const Vector3 center = camera.WorldToScreen(ahead);
      EXPECT_NEAR(center.x, (viewport.x + viewport.width / 2) * 400, 0.01);
      EXPECT_NEAR(center.y, (viewport.y + viewport.height / 2) * 200, 0.01);
      EXPECT_NEAR(center.z, 5, 0.001);

      // Right and up in the world must give larger x and y, so pixels count from the lower left.
      const Vector3 aside = ahead + object.GetTransform().Right() * 0.7f + object.GetTransform().Up() * 0.4f;
      const Vector3 pixel = camera.WorldToScreen(aside);
      EXPECT_GT(pixel.x, center.x);
      EXPECT_GT(pixel.y, center.y);
      EXPECT_LT(Distance(camera.ScreenToWorld(pixel), aside), 0.001f);
      // The ray gets no depth. The test finds the nearest place on it by projecting the point,
      // which relies on a direction of length 1.
      const core::Ray ray = camera.ScreenToRay({pixel.x, pixel.y});
      const float along = Dot(aside - ray.origin, ray.direction);
      EXPECT_LT(Distance(ray.At(along), aside), 0.001f);
      // 5 - 9 puts this point 4 units behind the camera, which a negative z tells.
      EXPECT_LT(camera.WorldToScreen(ahead - object.GetTransform().Forward() * 9).z, 0);
    }
}

// The first call of OwnMaterial gives the renderer a copy, and later calls return that same copy.
// Writing to it leaves the shared material and its other users untouched.
TEST_F(RenderSceneTest, RenderersShareMaterialsUntilTheyWriteTheirOwn) {
  const auto shared = std::make_shared<Material>();
  shared->SetFloat("_Unknown", 3);
  auto& first = SceneObject::Create("A").Add<MeshRenderer>(shared);
  auto& second = SceneObject::Create("B").Add<MeshRenderer>(shared);

  first.OwnMaterial().SetColor("_Color", core::Color::Black);
  first.OwnMaterial().SetFloat("_Unknown", 4);
  EXPECT_NE(first.SharedMaterials()[0], shared);
  EXPECT_EQ(second.SharedMaterials()[0], shared);
  EXPECT_EQ(shared->GetColor("_Color"), core::Color::White);
  EXPECT_EQ(shared->GetFloat("_Unknown"), 3);
  EXPECT_EQ(first.OwnMaterial().GetFloat("_Unknown"), 4);

  // Setting a shared material drops the renderer's own copy. The next copy starts from the shared
  // values, so the float is 3 again and not 4.
  first.SetSharedMaterial(shared);
  EXPECT_EQ(first.SharedMaterials()[0], shared);
  EXPECT_EQ(first.OwnMaterial().GetFloat("_Unknown"), 3);
}

TEST_F(RenderSceneTest, CamerasDrawByDepthAndReportIt) {
  std::vector<std::string> events;
  const auto add = [&](std::string name, float depth) -> Camera& {
    Camera& camera = SceneObject::Create(name).Add<Camera>();
    camera.depth = depth;
    return camera;
  };
  // Added in the reverse of the expected order, so that the depth and not the creation decides.
  // The disabled camera has the lowest depth and would come first if it were drawn.
  add("over", 2);
  add("under", 1);
  Camera& off = add("off", 0);
  off.SetEnabled(false);
  // The connections are declared after the list that their handlers write to, and so end before it
  // does.
  const auto before =
      Camera::AnyBeforeCulling().Add([&](Camera& c) { events.push_back("before " + c.GetObject().name); });
  const auto after =
      Camera::AnyAfterRendering().Add([&](Camera& c) { events.push_back("after " + c.GetObject().name); });
  Screen::Draw();
  EXPECT_EQ(events, (std::vector<std::string>{"before under", "after under", "before over", "after over"}));
}

TEST_F(RenderSceneTest, BakesThePoseOfASkeleton) {
  Solids solids;
  // Ties the ball to the second bone, the hand.
  solids.SetBone(1);
  solids.Hull({Knob::Ball({0, 1, 0}, 0.5f)}, Paint());
  auto mesh = std::make_shared<Mesh>(solids.Take("arm"));
  // A bind pose takes a vertex from the mesh into the space of its resting bone: the ball's centre
  // (0, 1, 0) becomes (0, 0, 0). The hand then carries it to (3, 2, 1).
  mesh->bindPoses = {core::Matrix4x4::Identity,
                     core::Matrix4x4::Translate({0, -1, 0})};  // the second bone rests at height 1
  auto& body = SceneObject::Create("Body");
  auto& root = SceneObject::Create("Root", &body.GetTransform());
  auto& hand = SceneObject::Create("Hand", &root.GetTransform());
  auto& renderer = body.Add<SkinnedMeshRenderer>();
  renderer.sharedMesh = mesh;
  renderer.bones = {&root.GetTransform(), &hand.GetTransform()};
  // The baked pose is relative to the body, so these 100 units mustn't appear in it.
  body.GetTransform().SetPosition({100, 0, 0});
  hand.GetTransform().SetLocalPosition({3, 2, 1});

  Mesh baked;
  renderer.BakePose(baked);
  EXPECT_EQ(baked.bounds.center, (Vector3{3, 2, 1}));
  EXPECT_TRUE(baked.bones.empty());

  // A copy follows its own skeleton.
  auto& copy = core::Instantiate(body);
  copy.GetTransform().Find("Root/Hand")->SetLocalPosition({0, 7, 0});
  // Bakes into the same mesh as before. The result replaces the earlier pose.
  copy.Get<SkinnedMeshRenderer>()->BakePose(baked);
  EXPECT_EQ(baked.bounds.center, (Vector3{0, 7, 0}));
  renderer.BakePose(baked);
  EXPECT_EQ(baked.bounds.center, (Vector3{3, 2, 1}));
}

TEST(Mesh, RefusesWhatDoesNotFitItsVertices) {
  Mesh mesh("broken");
  mesh.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
  // Three vertices have the indices 0 to 2, so 3 points past them. Packed checks this, not the
  // assignment.
  mesh.Triangles() = {0, 1, 3};
  EXPECT_THROW(mesh.Packed(), core::Format);
  mesh.Triangles() = {0, 1, 2};
  mesh.uv = {{0, 0}};
  EXPECT_THROW(mesh.Packed(), core::Format);
  // A list of texture coordinates may be empty, but if there is one, its length must match the
  // vertices.
  mesh.uv.clear();
  EXPECT_EQ(mesh.Packed().IndexCount(), 3u);
}

}  // namespace
}  // namespace render
