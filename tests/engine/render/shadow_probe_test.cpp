/*
 * Checks the box from which a shadow probe looks along the light, first as plain geometry and then
 * in a drawn picture. The picture test hides the casting plate from the camera and reads pixels
 * beside and inside its shadow, so what it finds there comes from the probe.
 */
#include "engine/render/shadow_probe.h"

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace render {
namespace {

using core::Matrix4x4;
using core::Quaternion;
using core::SceneObject;
using core::Vector3;

TEST(ShadowProbeTest, ItsBoxHoldsTheSpaceAndLooksAlongTheLight) {
  // A space of 8 by 2 by 4 around (1, 2, 3).
  const Matrix4x4 space = Matrix4x4::TRS({1, 2, 3}, Quaternion::Identity, {8, 2, 4});
  for (const Vector3 light : {Vector3{0, -1, 0}, Vector3{0, 0, 1}, Vector3{0.44f, -0.83f, 0.34f}}) {
    const auto box = ShadowProbe::GetBestFitDirectionAlignedBox(space, light);
    EXPECT_LT(Distance(box.rotation * Vector3::Forward, light.Normalized()), 0.001f);
    EXPECT_EQ(box.position, Vector3(1, 2, 3));
    EXPECT_GT(std::min({box.scale.x, box.scale.y, box.scale.z}), 0.9f);
  }
  // The scale holds half sizes: seen from above, the space is 2 deep, which gives 1.
  EXPECT_FLOAT_EQ(ShadowProbe::GetBestFitDirectionAlignedBox(space, Vector3::Down).scale.z, 1);
}

struct ShadowProbePictureTest : core::EngineTest {
  // Drawing needs a graphics device, which lives as long as the test.
  Device device{{.title = "test"}};
};

TEST_F(ShadowProbePictureTest, WhatStandsInTheLightDarkensTheGround) {
  Solids solids;
  solids.Box({0, 1, 0}, {2, 0.2f, 2}, Paint::Hex("f0f0f0", "f0f0f0", "f0f0f0"));
  SceneObject& plate = SceneObject::Create("Plate");
  plate.Add<MeshFilter>(std::make_shared<Mesh>(solids.Take("plate")));
  plate.Add<MeshRenderer>(std::make_shared<Material>());
  plate.layer = 28;
  auto& sun = SceneObject::Create("Sun").Add<Light>();
  sun.SetTowards({-1, 1, 0});  // the shadow lies a metre to the east
  // The sun casts no shadows of its own, so the probe is what draws this one. White shadow over a
  // black background turns the reading round: a bright pixel means shadow.
  sun.castsShadows = false;
  sun.shadowColor = core::Color::White;
  auto& probe = SceneObject::Create("Probe").Add<ShadowProbe>();
  probe.GetTransform().SetLocalPosition({0, 1, 0});
  // Spans x and z from -4 to 4 and the heights from 0 to 2, which takes in both the plate and the
  // ground.
  probe.GetTransform().SetLocalScale({8, 2, 8});
  probe.sun = &sun;
  // Layer 28 is in the probe's mask but not in the camera's, which holds layer 0.
  probe.cullingMask = 1u << 28;

  auto& eye = SceneObject::Create("Camera");
  eye.GetTransform().SetPosition({0, 10, 0});
  eye.GetTransform().SetRotation(Quaternion::LookRotation(Vector3::Down, Vector3::Forward));
  Camera& camera = eye.Add<Camera>();
  camera.orthographic = true;
  // Half the height of the view, so 8 metres fill 80 pixels.
  camera.orthographicSize = 4;
  camera.cullingMask = 1;  // not the plate
  camera.backgroundColor = core::Color::Black;
  const auto picture = std::make_shared<RenderTarget>(80, 80);
  camera.targetTexture = picture;
  core::Frame::Step(0.1);
  camera.Render();
  picture->Read();
  // Ten pixels a metre with x = 0 at pixel 40: the shadow's middle, x = 1, is pixel 50, and the
  // lit places at -1 and 3 are pixels 30 and 70.
  const auto at = [&](float x) { return picture->GetPixel(int(40 + x * 10), 40).r; };
  EXPECT_GT(at(1), 0.9f);
  EXPECT_LT(at(-1), 0.1f);
  EXPECT_LT(at(3), 0.1f);
}

}  // namespace
}  // namespace render
