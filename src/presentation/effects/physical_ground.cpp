/*
 * Builds the invisible bodies that balls meet, all from box colliders: a ground with a larger
 * arena around it, and a net of two slanted halves. The net takes its measures from the court's
 * properties, the ground uses fixed ones.
 */
#include "presentation/effects/physical_ground.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "match/simulation/config/rudara_court_properties.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

namespace {

void AddBox(core::SceneObject& object, core::Vector3 center, core::Vector3 size) {
  auto& box = object.Add<physics::BoxCollider>();
  box.center = center;
  box.size = size;
}

}  // namespace

core::SceneObject& GameplayAssetsFactory::CreatePhysicalGround() const {
  core::SceneObject& ground = core::SceneObject::Create("PhysicalGround");
  ground.layer = kInputGroundLayer;
  ground.tag = "Ground";
  // The centre lies half the thickness down, which puts the top at height 0.
  AddBox(ground, {0, -0.5f, 0}, {40, 1, 60});

  // Keeps balls that have left the court in the arena.
  core::SceneObject& arena = core::SceneObject::Create("Arena", &ground.GetTransform());
  arena.tag = "Ground";
  // Its top is at -0.01, just below the ground's, so that the ground is met first where both lie.
  AddBox(arena, {0, -1.01f, 0}, {200, 2, 200});
  constexpr float high = 30;
  // The walls are 2 thick and centred at 21, so their inner faces stand 20 from the middle.
  for (const float end : {-1.f, 1.f}) {
    AddBox(arena, {0, high / 2, end * 21}, {200, high, 2});
    AddBox(arena, {end * 21, high / 2, 0}, {2, high, 200});
  }
  return ground;
}

core::SceneObject& GameplayAssetsFactory::CreatePhysicalNet(const match::RudaraCourtProperties& court) const {
  constexpr float thickness = 0.1f;
  core::SceneObject& net = core::SceneObject::Create("PhysicalNet");
  const core::Vector3 middle = court.GetNetCenterPoint();
  for (const core::Vector3 end : {court.GetVisibleNetMeshAdPoint(), court.GetVisibleNetMeshDeucePoint()}) {
    // One half of the net, whose top falls towards the middle.
    const core::Vector3 top = end.x < middle.x ? middle - end : end - middle;
    // `top` runs towards greater x for both halves, so the angle stays small and the box's
    // underside stays below. An end 0.17 higher than the middle and 6 away gives about -1.6
    // degrees on the left and 1.6 on the right.
    core::SceneObject& half = core::SceneObject::Create("Half", &net.GetTransform());
    half.GetTransform().SetLocalPosition((middle + end) / 2);
    half.GetTransform().SetLocalRotation(
        core::Quaternion::Euler(0, 0, std::atan2(top.y, top.x) * core::kRadiansToDegrees));
    const float height = std::max(middle.y, end.y);
    // The half's origin lies on the net's upper edge, so the box hangs from it by half its height.
    // Taking the higher end's height makes the box dip into the ground at the lower end instead of
    // leaving a gap there.
    AddBox(half, {0, -height / 2, 0}, {top.Magnitude(), height, thickness});
  }
  return net;
}

}  // namespace presentation
