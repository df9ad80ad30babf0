#include "presentation/effects/physical_ground.h"

#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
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
  ground.tag = kInputGroundTag;
  AddBox(ground, {0, -0.5f, 0}, {40, 1, 60});

  // What keeps a ball that has left the court in the arena.
  core::SceneObject& arena = core::SceneObject::Create("Arena", &ground.GetTransform());
  arena.tag = "Ground";
  AddBox(arena, {0, -1.01f, 0}, {200, 2, 200});
  constexpr float high = 30;
  for (const float end : {-1.f, 1.f}) {
    AddBox(arena, {0, high / 2, end * 21}, {200, high, 2});
    AddBox(arena, {end * 21, high / 2, 0}, {2, high, 200});
  }
  return ground;
}

}  // namespace presentation
