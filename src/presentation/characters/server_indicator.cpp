/*
 * Builds the arrow that marks the serving player and makes it bob. The behaviour sits on the
 * parent and moves the children, so whoever places the parent doesn't interfere with the motion.
 */
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

namespace {

// Bobs over the player who serves.
class ServerIndicator : public core::Behaviour {
 protected:
  void Update() override {
    // One swing takes 2π/5, about 1.26 seconds, and reaches 0.06 up and down.
    const float beat = std::sin(float(core::Time::Now()) * 5);
    // Overwrites the children's whole local position, which is why the arrow's height is built
    // into its mesh.
    for (core::Transform& arrow : GetTransform().Children()) arrow.SetLocalPosition({0, 0.06f * beat, 0});
  }
};

}  // namespace

core::SceneObject& GameplayAssetsFactory::CreateServerIndicator() const {
  core::SceneObject& object = core::SceneObject::Create("PlayerServingMain");
  object.Add<ServerIndicator>();
  core::SceneObject& arrow = core::SceneObject::Create("Arrow", &object.GetTransform());
  using render::Knob;
  render::Solids solids;
  // Two balls above and one below span a rounded triangle that points down.
  solids.Hull({Knob::Ball({-0.1f, 0.36f, 0}, 0.03f), Knob::Ball({0.1f, 0.36f, 0}, 0.03f),
               Knob::Ball({0, 0.24f, 0}, 0.03f)},
              render::Paint::Hex("FFE45C", "F0A21E", "7A4300"));
  arrow.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Arrow")));
  arrow.Add<render::MeshRenderer>(std::make_shared<render::Material>()).castShadows = false;
  // Returned inactive and without a parent; the caller places it and switches it on.
  object.SetActive(false);
  return object;
}

}  // namespace presentation
