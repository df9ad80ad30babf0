/*
 * Checks small behaviours that scene objects carry: showing objects by quality level, hiding
 * scenery that the view touches, setting a parameter of a material and turning an object. Each
 * test builds its objects by hand and looks at the state that the behaviour leaves behind.
 */
#include "presentation/effects/scene_behaviours.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "foundation/client/quality_wrapper.h"

namespace presentation {
namespace {

using core::SceneObject;

struct SceneBehavioursTest : core::EngineTest {};

TEST_F(SceneBehavioursTest, AQualityLevelShowsWhatIsMadeForIt) {
  auto& lod = SceneObject::Create("LOD").Add<QualityLOD>();
  const std::array objects{&SceneObject::Create("Low"), &SceneObject::Create("High")};
  // Nothing is assigned for the level in between, so at level 1 both objects are hidden and no
  // neighbouring level steps in.
  std::tie(lod.low, lod.high) = std::tie(objects[0], objects[1]);
  const auto shown = [&](int32_t level) {
    foundation::QualityWrapper::SetQuality(level);
    return std::pair(objects[0]->IsActive(), objects[1]->IsActive());
  };
  EXPECT_EQ(shown(0), std::pair(true, false));
  EXPECT_EQ(shown(1), std::pair(false, false)) << "nothing is made for it";
  EXPECT_EQ(shown(2), std::pair(false, true));
  lod.SetEnabled(false);
  // A disabled behaviour no longer follows the quality, so what level 2 showed stays.
  EXPECT_EQ(shown(0), std::pair(false, true));
}

TEST_F(SceneBehavioursTest, SceneryHidesWhileItStandsInTheView) {
  SceneObject& scenery = SceneObject::Create("Scenery");
  scenery.Add<physics::BoxCollider>();
  scenery.Add<ManualOcclusion>();
  // The tree has no collider of its own; it is hidden because its parent's collider meets the
  // trigger.
  const SceneObject& tree = SceneObject::Create("Tree", &scenery.GetTransform());
  auto& view = SceneObject::Create("CameraTrigger").Add<physics::BoxCollider>();
  view.isTrigger = true;
  const auto isShown = [&](float x) {
    view.GetTransform().SetPosition({x, 0, 0});
    // Collisions are found in fixed steps, so a new position has no effect until these have run.
    core::Frame::StepFixed(2);
    return tree.IsActive();
  };
  EXPECT_TRUE(isShown(5));
  EXPECT_FALSE(isShown(0.5f));
  EXPECT_TRUE(isShown(5));
}

TEST_F(SceneBehavioursTest, AParameterOfOneObjectsMaterialLeavesTheOthersAlone) {
  const auto shared = std::make_shared<render::Material>();
  SceneObject& one = SceneObject::Create("One");
  auto& renderer = one.Add<render::MeshRenderer>(shared);
  auto& glow = one.Add<SetMaterialParam>();
  glow.paramName = "_Glow";
  // The name has to be set before the value, as it decides where the value goes.
  glow.SetColorArray(std::array{core::Color{1, 0, 0}, core::Color{0, 1, 0}});
  EXPECT_EQ(renderer.OwnMaterial().GetVectors("_Glow").at(1), core::Vector4(0, 1, 0, 1));
  glow.SetFloat(0.5f);
  EXPECT_EQ(renderer.OwnMaterial().GetFloat("_Glow"), 0.5f);
  // The values went to the renderer's own material. Had they reached the shared one, every object
  // with that material would have changed.
  EXPECT_FALSE(shared->Has("_Glow"));
}

TEST_F(SceneBehavioursTest, AStoppedRotatorGoesBackToItsStart) {
  SceneObject& fan = SceneObject::Create("Fan");
  // The start is turned by 30 degrees, so that going back to it can't be confused with a reset to
  // no rotation.
  const auto before = core::Quaternion::Euler(0, 0, 30);
  fan.GetTransform().SetLocalRotation(before);
  auto& rotator = fan.Add<SimpleRotator>();
  core::Frame::Step(0.5);
  // By default the rotator makes 90 degrees a second, hence 45 after half a second.
  EXPECT_NEAR(Angle(fan.GetTransform().LocalRotation(), before), 45, 0.1f);
  // The second round stops a rotator that has already stopped, which must neither turn it further
  // nor lose the start.
  for (int i = 0; i < 2; ++i) {
    rotator.Stop();
    core::Frame::Step(0.5);
    EXPECT_NEAR(Angle(fan.GetTransform().LocalRotation(), before), 0, 0.1f);
  }
}

}  // namespace
}  // namespace presentation
