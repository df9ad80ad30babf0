#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

namespace {

// The area's glow pulses, so that players notice it.
class ServeAreaGlow : public core::Behaviour {
 protected:
  void OnEnable() override { Breathe(); }  // the first frame is drawn before the first update
  void Update() override { Breathe(); }

 private:
  void Breathe() {
    constexpr float slowest = 0.16f, brightest = 0.34f;
    const float wave = 0.5f + 0.5f * std::sin(float(core::Time::Now()) * 5);
    GetObject().Get<render::MeshRenderer>()->OwnMaterial().SetColor(
        "_Color", {1, 1, 1, core::Lerp(slowest, brightest, wave)});
  }
};

}  // namespace

core::SceneObject& GameplayAssetsFactory::CreateServeAreaGlow() const {
  core::SceneObject& glow = core::SceneObject::Create("GlowCourtTutorial");
  ground::AddShape(glow, ground::Square(core::Color::White));
  glow.GetTransform().SetLocalScale({assets::SinglesHalfWidth, 1, assets::ServiceLine});  // a service box
  glow.Add<ServeAreaGlow>();
  glow.SetActive(false);
  return glow;
}

}  // namespace presentation
