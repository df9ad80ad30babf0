#include "engine/render/post_stage.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace render {
namespace {

using core::Color;
using core::SceneObject;
using core::Vector3;

// A light box from pixel 38 to 90, 10 m away, on transparent black.
struct PostStageTest : core::EngineTest {
  PostStageTest() {
    camera.orthographic = true;
    camera.orthographicSize = 10;
    camera.backgroundColor = {0, 0, 0, 0};
    camera.targetTexture = target;
    Solids solids;
    solids.Box({}, {8, 8, 0.1f}, Paint::Hex("f0f0f0", "f0f0f0", "f0f0f0"));
    box.Add<MeshFilter>(std::make_shared<Mesh>(solids.Take("box")));
    box.Add<MeshRenderer>(std::make_shared<Material>());
    box.GetTransform().SetPosition({0, 0, 10});
  }
  Color At(int x, int y) {
    camera.Render();
    target->Read();
    return target->GetPixel(x, y);
  }
  float Beside() { return At(34, 64).r; }  // the brightness just beside the box
  std::vector<std::byte> Picture() {
    At(0, 0);
    return {target->Bytes().begin(), target->Bytes().end()};
  }

  Device device{{.title = "test"}};
  std::shared_ptr<RenderTarget> target = std::make_shared<RenderTarget>(128, 128, Format::Rgba8, true, 4);
  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
  SceneObject& box = SceneObject::Create("Box");
};

TEST_F(PostStageTest, ThingsOutOfFocusAreBlurred) {
  using enum BlurMode;
  for (const auto mode : {Box, Hexagon, Octagon, Star}) {
    camera.post.dof = {.enabled = true, .blurMode = mode, .blurRange = 1};
    EXPECT_LT(Beside(), 0.05f);
    camera.post.dof.focusDistance = 50;
    EXPECT_LT(At(41, 64).r, 0.9f) << int(mode);  // the box is out of focus, so its edge is blurred
    EXPECT_GT(At(64, 64).r, 0.8f) << int(mode);
  }
  camera.post = {};
  SceneObject& focus = SceneObject::Create("Focus");
  for (const int downsample : {1, 2}) {
    camera.post.depthOfField = {.enabled = true,
                                .focusTarget = &focus.GetTransform(),
                                .blurRadius = 8,
                                .numSamples = 64,
                                .downsample = downsample};
    focus.GetTransform().SetPosition({0, 0, 10});
    EXPECT_GT(At(41, 64).r, 0.9f);
    focus.GetTransform().SetPosition({0, 0, 50});
    EXPECT_LT(At(41, 64).r, 0.9f);
    camera.post.depthOfField.focusMode = FocusMode::BlurBack;
    EXPECT_GT(At(41, 64).r, 0.9f);
  }
  camera.post.depthOfField.focusMode = FocusMode::BlurBackAndFront;
  const auto even = Picture();
  camera.post.depthOfField.samples = LensSamples::Random;
  EXPECT_LT(At(41, 64).r, 0.9f);
  EXPECT_NE(Picture(), even);
}

TEST_F(PostStageTest, LightSpreadsFromBrightPlacesAndFromShapes) {
  EXPECT_EQ(Beside(), 0);
  for (const bool isDebug : {false, true}) {
    camera.post = {.bloom = {.enabled = true, .threshold = 0.5f, .blurLevels = 2, .debug = isDebug}};
    EXPECT_GT(Beside(), 0.1f);
    EXPECT_EQ(At(64, 64).r > 0.9f, !isDebug);
    camera.post = {.gaussianBloom = {.enabled = true, .threshold = 0.5f, .debug = isDebug}};
    EXPECT_GT(Beside(), 0.1f);
  }
  camera.post = {.bloom = {.enabled = true, .threshold = 1.2f}};
  EXPECT_EQ(Beside(), 0);

  camera.post = {.glow = {.enabled = true, .glowColor = {0, 1, 0}}};
  const Color beside = At(34, 64), inside = At(64, 64);
  EXPECT_GT(beside.g, 0.2f);
  EXPECT_EQ(beside.r, 0);
  EXPECT_FLOAT_EQ(inside.r, inside.g);
}

TEST_F(PostStageTest, ARingRunsThroughThePictureOnce) {
  const auto before = Picture();
  camera.post.distortion.size = 12;
  camera.post.distortion.TriggerDistortion({4, 0, 10});
  core::Frame::Step(0.4);
  EXPECT_NE(Picture(), before);
  EXPECT_LT(At(94, 64).r, 0.1f);
  const auto toTheRight = std::make_shared<Texture>(1, 1);
  toTheRight->SetPixel(0, 0, {1, 0.5f, 0});
  camera.post.distortion.distortionTex = toTheRight;
  EXPECT_GT(At(94, 64).r, 0.8f);  // the box's edge is at 90
  core::Frame::Step(0.7);
  EXPECT_EQ(Picture(), before);
}

TEST_F(PostStageTest, ColorsAreCorrectedAndLookedUp) {
  const auto corrected = [](const ColorCorrectEffect& effect, Vector3 color) {
    return effect.Matrix().MultiplyPoint3x4(color);
  };
  const Vector3 color{0.8f, 0.4f, 0.1f};
  const float grey = (color.x + color.y + color.z) / 3;
  const struct {
    ColorCorrectEffect effect;
    Vector3 expected;
  } cases[] = {{{}, color},
               {{.colorHue = 360}, color},
               {{.colorHue = 120}, {color.z, color.x, color.y}},
               {{.colorSaturation = 0}, Vector3::One * grey},
               {{.colorContrast = 0, .colorSaturation = 0}, Vector3::One * 0.5f},
               {{.colorExposure = 2}, color + Vector3::One * grey}};
  for (const auto& [effect, expected] : cases)
    EXPECT_LT(Distance(corrected(effect, color), expected), 1e-4f) << &effect - &cases[0].effect;

  camera.post.colors = {.enabled = true, .colorTint = {1, 0, 0}, .colorTintFactor = 1};
  EXPECT_GT(At(64, 64).r, 0.9f);
  EXPECT_EQ(At(64, 64).g, 0);

  const auto inverted = std::make_shared<Texture>(4, 2);
  for (int x = 0; x < 4; ++x)
    for (int y = 0; y < 2; ++y) inverted->SetPixel(x, y, {float(1 - x % 2), float(1 - y), float(1 - x / 2)});
  camera.post = {.grade = {.LUT = inverted, .intensity = 1}};
  EXPECT_NEAR(At(64, 64).g, 0.06f, 0.02f);
}

TEST(BloomGaussianTest, WeightsOfBothSidesMakeOne) {
  for (const int samples : {2, 6, 16}) {
    const auto weights = BloomGaussian::GaussianBlurWeights(samples);
    ASSERT_EQ(weights.size(), size_t(samples));
    float sum = weights[0].x;
    for (size_t i = 1; i < weights.size(); ++i) sum += 2 * weights[i].x;
    EXPECT_NEAR(sum, 1, 1e-5);
    EXPECT_GT(weights[1].y, 1);  // the first sample beside the middle reads pixels 1 and 2 together
    EXPECT_LT(weights[1].y, 1.5f);
  }
}

}  // namespace
}  // namespace render
