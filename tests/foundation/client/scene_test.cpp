/*
 * Checks the components that prepare and move a scene: joined meshes, baked positions, swaying,
 * particles, hidden scenery, cropping and the drag distance. The fixture supplies two materials
 * and a unit square, and Piece turns these into objects placed in world space, so that merged
 * vertices can be told apart by their numbers. Several components are added to an inactive object,
 * get their fields and are then switched on, as they work on activation; others act in the next
 * frame step or on a direct call.
 */
#include "engine/core/scene.h"

#include "engine/core/engine_test.h"
#include "engine/input/input.h"
#include "engine/render/effects.h"
#include "engine/render/renderer.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointers.h"
#include "foundation/client/drag_threshold.h"
#include "foundation/client/scene/mesh_positions.h"
#include "foundation/client/scene/mesh_tools.h"
#include "foundation/client/scene/movements.h"
#include "foundation/client/scene/randomize_colors.h"
#include "foundation/client/scene/render_texture_builder.h"
#include "foundation/client/scene/scene_visibility.h"
#include "foundation/client/scene/sprite_particle.h"
#include "foundation/client/scene/static_batching.h"
#include "foundation/client/scene/viewport_rect_cropper.h"

using namespace foundation;
using core::Quaternion;
using core::SceneObject;
using core::Vector3;
using render::MeshFilter;
using render::MeshRenderer;

namespace {

struct Scenery : core::EngineTest {
  std::shared_ptr<render::Material> wood = std::make_shared<render::Material>(),
                                    stone = std::make_shared<render::Material>();

  // A square on the ground, seen from above.
  static std::shared_ptr<render::Mesh> Square() {
    auto mesh = std::make_shared<render::Mesh>("Square");
    mesh->vertices = {{0, 0, 0}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}};
    // This winding makes the triangles face up: (0, 0, 1) x (1, 0, 1) has a positive y. The arena
    // test compares normals with Vector3::Up and relies on it.
    mesh->Triangles() = {0, 1, 2, 0, 2, 3};
    mesh->RecalculateNormals();
    mesh->RecalculateBounds();
    return mesh;
  }
  SceneObject& Piece(std::string name, SceneObject* parent, Vector3 at,
                     std::shared_ptr<render::Material> of) {
    SceneObject& piece = SceneObject::Create(std::move(name), parent ? &parent->GetTransform() : nullptr);
    // Set after parenting and in world space, so a nested piece lands at the given point wherever
    // its parent is.
    piece.GetTransform().SetPosition(at);
    piece.Add<MeshFilter>(Square());
    piece.Add<MeshRenderer>(std::move(of));
    return piece;
  }
};

TEST_F(Scenery, AnArenaIsJoinedByMaterialAndTurnsAround) {
  SceneObject& arena = SceneObject::Create("Arena");
  arena.tag = "GameplayArena";
  arena.GetTransform().SetPosition({0, 0, 10});
  auto& batching = arena.Add<ArenaStaticBatching>();
  arena.Add<LocalSpaceToUV>();
  SceneObject& wall = Piece("wall", &arena, {1, 0, 0}, wood);
  SceneObject& mirrored = Piece("mirrored", &wall, {5, 0, 0}, wood);
  // A negative scale turns the triangles over; joining has to reverse them, or the cross product
  // below points down.
  mirrored.GetTransform().SetLocalScale({-1, 1, 1});
  SceneObject& step = Piece("step", &arena, {7, 0, 0}, stone);
  // The list is filled after Add, so joining has to wait for the frame step. Its order is also
  // that of the vertices.
  for (SceneObject* piece : {&wall, &mirrored, &step}) batching.sceneObjects.emplace_back(piece);
  core::Frame::Step(0.02);

  const core::Transform* combined = arena.GetTransform().Find("Combined");
  ASSERT_TRUE(combined);
  const render::Mesh& mesh = *combined->GetObject().Get<MeshFilter>()->SharedMesh();
  // Two wood squares of four corners. The stone step has no partner, so it stays apart and its
  // renderer keeps running.
  ASSERT_EQ(mesh.vertices.size(), 8u);
  // Vertices are relative to the arena at z = 10, while uv2 holds the piece's place in the world.
  EXPECT_EQ(mesh.vertices[0], Vector3(1, 0, -10));
  EXPECT_EQ(mesh.uv2[0], Vector3(1, 0, 0));
  EXPECT_EQ(mesh.uv2[7], Vector3(5, 0, 0));
  for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
    const auto corner = [&](size_t k) { return mesh.vertices[mesh.Triangles()[i + k]]; };
    EXPECT_GT(Cross(corner(1) - corner(0), corner(2) - corner(0)).y, 0) << "seen from below";
    EXPECT_EQ(mesh.normals[mesh.Triangles()[i]], Vector3::Up);
  }
  EXPECT_FALSE(wall.Get<MeshRenderer>()->IsRunning());
  EXPECT_TRUE(step.Get<MeshRenderer>()->IsRunning());

  ArenaStaticBatching::SetFlip(core::Scene::Active(), true);
  // Without the flip the point would be at (1, 0, 10).
  EXPECT_EQ(combined->ToWorld({1, 0, 0}), Vector3(-1, 0, 10));
}

TEST_F(Scenery, APositionBakerHidesItsPiecesUntilItIsCleared) {
  SceneObject& group = SceneObject::Create("Trees");
  SceneObject& low = Piece("low", &group, {2, 0, 0}, wood);
  Piece("high", &low, {4, 3, 0}, wood);
  SceneObject& other = Piece("stone", &group, {}, stone);
  auto& baker = SceneObject::Create("Baker", &group.GetTransform()).Add<MeshBakerPosToUV>();
  baker.bakeRoot = &group.GetTransform();
  baker.bakeMaterial = wood;
  // The second round has to find the pieces that the first one hid and leave out the baker's own
  // mesh, which also lies under bakeRoot; otherwise there wouldn't be 8 vertices.
  for (int i = 0; i < 2; ++i) {
    baker.Bake();
    const render::Mesh& mesh = *baker.GetObject().Get<MeshFilter>()->SharedMesh();
    ASSERT_EQ(mesh.vertices.size(), 8u);
    // Vertex 4 is the first of "high", which is baked with its own position although it hangs
    // below "low".
    EXPECT_EQ(mesh.uv2[4], Vector3(4, 3, 0));
    EXPECT_FALSE(low.IsActive());
    // Its material isn't the baked one, so it stays visible.
    EXPECT_TRUE(other.IsActive());
    EXPECT_EQ(wood->GetInt("_BakedCenterInUV1"), 1);
  }
  baker.Clear();
  EXPECT_FALSE(baker.IsBaked());
  EXPECT_TRUE(low.IsActive());
  EXPECT_EQ(wood->GetInt("_BakedCenterInUV1"), 0);
}

TEST_F(Scenery, MeshesAreJoinedBoundedAndTurnedRound) {
  SceneObject& stand = SceneObject::Create("Stand");
  // Joining happens on activation, so the piece and the materials have to be there before.
  stand.SetActive(false);
  Piece("seat", &stand, {3, 0, 0}, wood);
  stand.Add<RuntimeMeshCombine>()._materials = {stone};
  stand.SetActive(true);
  const SceneObject* joined = core::Scene::FindObject("Combined Meshes");
  ASSERT_TRUE(joined);
  EXPECT_FALSE(stand.IsActive());
  EXPECT_EQ(joined->Get<MeshFilter>()->SharedMesh()->bounds.center, Vector3(3.5f, 0, 0.5f));

  SceneObject& flag = Piece("flag", nullptr, {1, 0, 0}, wood);
  flag.GetTransform().SetLocalScale({2, 2, 2});
  flag.SetActive(false);
  auto& box = flag.Add<CustomBoundingBox>();
  box._targetMesh = flag.Get<MeshFilter>();
  box._boundsSize = {4, 4, 4};
  flag.SetActive(true);
  EXPECT_EQ(flag.Get<MeshRenderer>()->WorldBounds().center, Vector3(2, 1, 1));
  // Half of the size 4: the object's scale of 2 isn't applied to it.
  EXPECT_EQ(flag.Get<MeshRenderer>()->WorldBounds().extents, Vector3(2, 2, 2));

  auto& tool = SceneObject::Create("Tool").Add<RemoveNegativeScale>();
  core::Transform& child = Piece("child", &tool.GetObject(), {5, 6, 7}, wood).GetTransform();
  child.SetLocalScale({-1, 2, -3});
  tool.RemoveNegativeScaleInChildren();
  EXPECT_EQ(child.LocalScale(), Vector3(1, 2, 3));
  EXPECT_EQ(child.Position(), Vector3(5, 6, 7));
}

TEST_F(Scenery, SmallPicturesAreSmoothedAsTheQualityAllows) {
  QualityWrapper::SetQuality(2);
  const auto samples = [](int width, bool clone) {
    SceneObject& object = SceneObject::Create("Picture");
    object.SetActive(false);
    auto& camera = object.Add<render::Camera>();
    auto& builder = object.Add<RenderTextureBuilder>();
    // The builder starts with the same target as original, so the comparison after activation
    // shows whether the camera got a copy.
    const auto original = builder.renderTexture = std::make_shared<render::RenderTarget>(width, 256);
    builder.camera = &camera;
    builder.cloneTexture = clone;
    object.SetActive(true);
    EXPECT_EQ(camera.targetTexture != original, clone);
    return camera.targetTexture->Samples();
  };
  EXPECT_EQ(samples(256, false), 4);
  EXPECT_EQ(samples(256, true), 4);
  // All pictures are 256 high, so here the width of 1024 is what turns smoothing off.
  EXPECT_EQ(samples(1024, false), 1);
}

TEST_F(Scenery, ThingsSway) {
  SceneObject& lamp = SceneObject::Create("Lamp");
  auto& bounce = lamp.Add<BounceAnimator>();
  bounce.pos = {0, 0.2f, 0};
  bounce.speed = {0, 5, 0};
  auto& tree = SceneObject::Create("Tree").Add<RandomOscillate>();
  tree.amplitude = 10;
  tree.simpleAnim = false;
  auto& wheel = SceneObject::Create("Wheel").Add<SpinObject>();
  wheel.Speed = 90;
  float highest = 0, widest = 0, before = 0;
  // 100 frames of 0.04 s are 4 s, in which the wheel at 90 degrees a second makes one full turn.
  for (int i = 0; i < 100; ++i) {
    core::Frame::Step(0.04);
    const float height = lamp.GetTransform().LocalPosition().y;
    const float lean = Angle(tree.GetTransform().Rotation(), Quaternion::Identity);
    // The bounce stays on one side of the rest position, between 0 and 0.2.
    ASSERT_GE(height, 0);
    ASSERT_LE(lean, 10.01f);
    ASSERT_LT(std::abs(lean - before), 2) << "it jumps";
    highest = std::max(highest, height);
    widest = std::max(widest, lean);
    before = lean;
  }
  EXPECT_GT(highest, 0.19f);
  EXPECT_GT(widest, 3);
  EXPECT_EQ(wheel.GetTransform().Rotation(), Quaternion::AngleAxis(-360, Vector3::Up));

  auto& upright = SceneObject::Create("Sign").Add<AllwaysLookingUp>();
  upright.GetTransform().SetRotation(Quaternion::Euler(0, 30, 70));
  core::Frame::Step(0.02);
  EXPECT_EQ(upright.GetTransform().Up(), Vector3::Up);
}

TEST_F(Scenery, AParticleWaitsShowsItsColoursAndGoes) {
  SceneObject& object = SceneObject::Create("Spark");
  object.SetActive(false);
  const auto& sprite = object.Add<render::SpriteRenderer>();
  auto& particle = object.Add<SpriteParticle>();
  // Equal ends make the random delay exactly 0.5 s.
  particle.randomDelay = {0.5f, 0.5f};
  particle.colorStart = {1, 0, 0, 1};
  particle.colorMiddle = {0, 1, 0, 1};
  object.SetActive(true);
  core::Frame::Step(0.25);
  EXPECT_EQ(object.GetTransform().LocalScale(), Vector3::Zero);
  core::Frame::Step(0.25);
  core::Frame::Step(0.25);
  EXPECT_EQ(object.GetTransform().LocalScale(), Vector3::One);
  // 0.75 s minus the delay leaves 0.25 s, halfway from red to green, so the middle colour is due
  // at 0.5 s.
  EXPECT_EQ(sprite.color, core::Color(0.5f, 0.5f, 0, 1));
  // The Ref turns false when its object is destroyed, while the plain reference would then dangle.
  const core::Ref<SceneObject> life(&object);
  // 0.95 s after the delay the spark still exists; 1.15 s after it, it is gone.
  core::Frame::Step(0.7);
  EXPECT_TRUE(life);
  core::Frame::Step(0.2);
  EXPECT_FALSE(life);
}

TEST_F(Scenery, SomeDevicesHideScenery) {
  QualityWrapper::QualitySettingsConfig.DisableArenaObjectsList = {7};
  SceneObject& birds = SceneObject::Create("Birds");
  birds.Add<RemoteConfigObjectDisabler>(7);
  SceneObject& trees = SceneObject::Create("Trees");
  trees.Add<RemoteConfigObjectDisabler>(8);
  core::Frame::Step(0.02);
  // The settings are static and would otherwise hide scenery in later tests.
  QualityWrapper::QualitySettingsConfig = {};
  EXPECT_FALSE(birds.IsActive());
  EXPECT_TRUE(trees.IsActive());

  SceneObject& seat = Piece("seat", &trees, {}, wood);
  trees.Add<RandomizeColors>().colors = {core::Color{1, 0, 0}};
  trees.Get<RandomizeColors>()->Randomize();
  EXPECT_EQ(seat.Get<MeshRenderer>()->PropertyBlock().GetColor("_Color"), core::Color(1, 0, 0));

  auto& camera = SceneObject::Create("Camera").Add<render::Camera>();
  std::string seen;
  camera.GetObject().Add<VisibleDuringRenderSetter>().SetTargetVisibleCallback(
      [&](bool visible) { seen += visible ? "+" : "-"; });
  camera.Render();
  // Hidden at first, visible while the camera renders and hidden again afterwards.
  EXPECT_EQ(seen, "-+-");
}

TEST_F(Scenery, APictureWiderThanItsContainerIsCropped) {
  ui::Canvas& canvas = ui::Canvas::Create("Canvas");
  ui::RectTransform& container = ui::RectTransform::Create("Container", &canvas.GetTransform());
  container.SetSize({800, 100});
  ui::RectTransform& picture = ui::RectTransform::Create("Picture", &container);
  picture.SetSize({1000, 100});
  auto& camera = SceneObject::Create("Camera").Add<render::Camera>();
  auto& cropper = picture.GetObject().Add<ViewportRectCropper>();
  cropper.targetCamera = &camera;
  cropper.containerRectangle = &container;
  core::Frame::Step(0.02);
  // 100 of 1000 stick out on either side, so the view starts at 0.1 and is 0.8 wide.
  EXPECT_NEAR(camera.viewport.x, 0.1f, 1e-6f);
  EXPECT_NEAR(camera.viewport.width, 0.8f, 1e-6f);
  picture.SetSize({500, 100});
  core::Frame::Step(0.02);
  EXPECT_EQ(camera.viewport, core::Rect(0, 0, 1, 1));
}

TEST_F(Scenery, ADragBeginsAfterMillimetresOnTheGlass) {
  input::Input::Reset();
  input::Input::ReportScreen({540, 1080}, 326);
  DPIDragThreshold::UpdatePixelDragThreshold(2);
  // 2 mm at 326 dots per inch of 25.4 mm are 25.7 pixels, rounded to 26. Below, 0.05 mm are 0.64
  // pixels, rounded to 1.
  EXPECT_EQ(ui::Pointers::DragThresholdInPixels, 26);
  DPIDragThreshold::UpdatePixelDragThreshold(0.05f);
  EXPECT_EQ(ui::Pointers::DragThresholdInPixels, 1);
  ui::Pointers::DragThresholdInPixels = 0;
  input::Input::Reset();
}

}  // namespace
