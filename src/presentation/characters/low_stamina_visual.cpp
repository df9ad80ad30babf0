/*
 * Creates the sweat effect and sets how heavily it drips. The factory builds the particles and the
 * behaviour on one inactive object; showing activates that object and sets the emission rate from
 * the stamina that is missing, hiding deactivates it.
 */
#include "presentation/characters/low_stamina_visual.h"

#include "engine/core/scene_object.h"
#include "engine/render/particles.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

namespace {
constexpr float kMinDrops = 5, kMaxDrops = 8;  // drops a second at zero stamina
}

core::SceneObject& GameplayAssetsFactory::CreateLowStamina() const {
  core::SceneObject& object = core::SceneObject::Create("LowStamina");
  auto& drops = object.Add<render::ParticleSystem>();
  drops.color = {0.72f, 0.92f, 1, 0.9f};
  drops.otherColor = {0.5f, 0.8f, 1, 0.9f};
  drops.size = {0.05f, 0.09f};
  drops.lifetime = {0.35f, 0.6f};
  drops.speed = {0.8f, 1.5f};
  drops.gravity = 6;
  drops.shape = render::ParticleSettings::Shape::Sphere;
  drops.radius = 0.22f;
  object.Add<LowStaminaVisual>();
  object.SetActive(false);
  return object;
}

// Can be called repeatedly to follow the stamina. maxValue must not be zero. With 20 of 100 left,
// 0.8 is missing, which gives 4 to 6.4 drops a second.
void LowStaminaVisual::ShowLowStaminaEffect(float currentValue, float maxValue) {
  GetObject().SetActive(true);
  const float missing = 1 - currentValue / maxValue;
  // Needs the particle system on the same object, where CreateLowStamina puts it.
  GetObject().Get<render::ParticleSystem>()->rate = {kMinDrops * missing, kMaxDrops * missing};
}

void LowStaminaVisual::HideLowStaminaEffect() { GetObject().SetActive(false); }

}  // namespace presentation
