#include "engine/render/effects.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/filters.h"
#include "engine/render/particles.h"

namespace render {
namespace {

using core::Color;
using core::Frame;
using core::SceneObject;
using core::Vector3;

struct EffectsTest : core::EngineTest {};

TEST_F(EffectsTest, TrailFollowsItsObjectAndFades) {
  SceneObject& object = SceneObject::Create("Ball");
  auto& trail = object.Add<TrailRenderer>();
  trail.time = 0.5f;
  for (int i = 0; i < 10; ++i) {
    object.GetTransform().SetPosition({float(i), 0, 0});
    Frame::Step(0.1);
  }
  ASSERT_GE(trail.Points().size(), 4u);
  EXPECT_LE(trail.Points().size(), 6u);
  EXPECT_EQ(trail.Points().back(), (Vector3{9, 0, 0}));

  Frame::Step(0.1, 6);  // the object stands still
  EXPECT_LE(trail.Points().size(), 2u);

  trail.emitting = false;
  trail.SetPoints({{1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}});
  Frame::Step(0.3);
  EXPECT_EQ(trail.Points(), (std::vector<Vector3>{{3, 0, 0}, {4, 0, 0}}));
  trail.Clear();
  EXPECT_TRUE(trail.Points().empty());
}

TEST_F(EffectsTest, TrailGoesWherePosesWereCorrectedTo) {
  SceneObject& object = SceneObject::Create("Racket");
  auto& trail = object.Add<TrailRenderer>();
  float way = 0;
  const auto place = [&](float height) { object.GetTransform().SetPosition({way, height, 0}); };
  const core::Connection animated = Frame::Add(core::Phase::Animate, "pose", [&] { place(1); });
  const core::Connection corrected = Frame::Add(core::Phase::Camera, "correction", [&] { place(0); });
  for (; way < 4; ++way) Frame::Step(0.01);
  EXPECT_EQ(trail.Points(), (std::vector<Vector3>{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}));
}

TEST_F(EffectsTest, TrailFollowsWhatMovesAfterTheLateUpdates) {
  SceneObject& object = SceneObject::Create("Ball");
  auto& trail = object.Add<TrailRenderer>();
  float way = 0;
  const core::Connection moved = Frame::Add(core::Phase::Camera, "ball", [&] {
    object.GetTransform().SetPosition({++way, 0, 0});
  });
  Frame::Step(0.01, 4);
  EXPECT_EQ(trail.Points(), (std::vector<Vector3>{{1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}}));
}

TEST_F(EffectsTest, ParticlesAreEmittedLiveAndEnd) {
  SceneObject& object = SceneObject::Create("Sparks");
  auto& system = object.Add<ParticleSystem>();
  auto& child = SceneObject::Create("Smoke", &object.GetTransform()).Add<ParticleSystem>();
  for (ParticleSystem* one : {&system, &child}) {
    one->Stop();
    one->rate = 20;
    one->lifetime = 0.5f;
    one->burst = 3;
  }
  EXPECT_EQ(system.ParticleCount(), 0u);
  system.Play();
  EXPECT_EQ(child.ParticleCount(), 3u);
  Frame::Step(0.1, 4);
  EXPECT_EQ(system.ParticleCount(), 3u + 8u);
  Frame::Step(0.1, 4);
  EXPECT_NEAR(double(system.ParticleCount()), 10, 2);  // rate times lifetime

  system.Stop();
  EXPECT_FALSE(child.IsPlaying());
  EXPECT_TRUE(child.IsAlive());
  Frame::Step(0.1, 6);
  EXPECT_FALSE(system.IsAlive());

  system.looping = false;
  system.duration = 0.2f;
  system.rate = 100;
  system.lifetime = 10;
  system.Play(false);
  Frame::Step(0.05, 40);
  EXPECT_FALSE(system.IsPlaying());
  EXPECT_EQ(system.ParticleCount(), 3u + 20u);
  system.Clear();
  EXPECT_FALSE(system.IsAlive());

  system.delay = 0.3f;
  system.Play(false);
  Frame::Step(0.1, 2);
  EXPECT_FALSE(system.ParticleCount());
  Frame::Step(0.1, 10);
  EXPECT_EQ(system.ParticleCount(), 3u + 20u);
}

TEST_F(EffectsTest, ParticlesOfALongFrameLieAlongTheirObjectsWay) {
  SceneObject& object = SceneObject::Create("Ball");
  auto& tail = object.Add<ParticleSystem>();
  tail.rate = 60;
  tail.radius = 0;
  tail.speed = tail.size = 0;
  tail.lifetime = 0.05f;  // so that only the last frame's particles are left
  for (const float seconds : {0.05f, 0.1f}) {
    object.GetTransform().SetPosition(object.GetTransform().Position() + Vector3::Right * (12 * seconds));
    Frame::Step(seconds);
    EXPECT_NEAR(tail.WorldBounds().extents.x, 6 * (seconds - 1 / 60.f), 0.01f);
  }
}

// Draws a custom look, with data from a packed buffer and an array, through a camera with all post effects.
TEST_F(EffectsTest, DrawsProcedurallyAndThroughThePostStage) {
  static const Look look("Halves", {}, {}, {"_Points"}, {{"_Tint", {}, 2}}, R"(
#ifdef VERTEX
void main() { gl_Position = vec4(Fetch(_Points, gl_VertexID + 1024).xy, 0.0, 1.0); }
#else
void main() { result = _Tint[1]; }
#endif
)");
  Device device({.title = "test"});
  std::vector<core::Vector4> points(1024);
  points.insert(points.end(), {{-1, 0, 0, 0}, {-1, 4, 0, 0}, {3, 0, 0, 0}});  // the upper half
  auto material = std::make_shared<Material>(look);
  material->SetTexture("_Points", PackVectors(points));
  ProceduralDraw draw{.material = material, .bounds = {{0, 0, 5}, Vector3::One}, .vertexCount = 3};
  draw.block.SetVectors("_Tint", std::array<core::Vector4, 2>{{{0, 1, 0, 1}, {1, 1, 1, 1}}});

  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
  const auto target = std::make_shared<RenderTarget>(64, 64);
  camera.targetTexture = target;
  const auto brightness = [&](int y) {
    DrawProcedural(draw);
    camera.Render();
    target->Read();
    return target->GetPixel(32, y).r;
  };
  EXPECT_EQ(brightness(33), 1);
  EXPECT_EQ(brightness(31), 0);
  camera.post.gaussianBloom = {.enabled = true, .threshold = 0.8f, .bloomIntensity = 2};
  EXPECT_GT(brightness(31), 0.1f);
  EXPECT_LT(brightness(2), 0.06f);
  camera.post.gaussianBloom.enabled = false;
  camera.post.tiltShift = {.enabled = true, .offset = -1};
  EXPECT_EQ(brightness(60), 1);
  EXPECT_GT(brightness(31), 0.1f);

  const int pipelines = device.PipelineCount();
  brightness(0);
  EXPECT_EQ(device.PipelineCount(), pipelines);

  const auto blurred = std::make_shared<RenderTarget>(16, 16, Format::Rgba8, false);
  BlurInto(target, blurred);
  blurred->Read();
  EXPECT_GT(blurred->GetPixel(8, 15).r, 0.9f);
  EXPECT_LT(blurred->GetPixel(8, 0).r, 0.1f);
  EXPECT_NEAR(blurred->GetPixel(8, 8).r, 0.55f, 0.2f);

  Frame::Step();  // procedural draws last for one frame
  camera.post = {};
  camera.Render();
  target->Read();
  EXPECT_EQ(target->GetPixel(32, 60).r, 0);
}

// The right half of a texture, moved there by offset and scale, over the whole picture.
TEST_F(EffectsTest, TexturesAreScaledAndMoved) {
  Device device({.title = "test"});
  SpriteRenderer& sprite = SceneObject::Create("Sprite").Add<SpriteRenderer>();
  sprite.GetTransform().SetPosition({0, 0, 5});
  sprite.size = {100, 100};
  auto texture = std::make_shared<Texture>(2, 1);
  texture->filter = Filter::Point;
  texture->SetPixel(0, 0, {1, 0, 0, 1});
  texture->SetPixel(1, 0, {0, 1, 0, 1});
  auto material = std::make_shared<Material>(Glow(), Queue::Transparent);
  material->SetTexture("_MainTex", texture);
  material->SetTextureScale("_MainTex", {0.5f, 1});
  material->SetTextureOffset("_MainTex", {0.5f, 0});
  sprite.SetSharedMaterial(material);
  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
  camera.targetTexture = std::make_shared<RenderTarget>(8, 8);
  const auto left = [&] {
    camera.Render();
    camera.targetTexture->Read();
    return camera.targetTexture->GetPixel(1, 4);
  };
  EXPECT_EQ(left(), (Color{0, 1, 0, 1}));

  Values block;  // overrides the material
  block.SetColor("_Color", {1, 0.2f, 1, 1});
  sprite.SetPropertyBlock(block);
  EXPECT_EQ(left(), (Color{0, 0.2f, 0, 1}));
}

}  // namespace
}  // namespace render
