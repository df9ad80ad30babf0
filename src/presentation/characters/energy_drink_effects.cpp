/*
 * Builds the two particle effects of an energy drink around a body: a single burst for the
 * activation and a steady stream for as long as the drink works. Both start from the same sparks
 * and differ in emission, speed and spread. The factory method builds them under a player's
 * transform and hands them to that player's visual, which gets them stopped.
 */
#include "presentation/characters/energy_drink_effects.h"

#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;

namespace {

// Sparks that rise around a body, in the colours that the drink has on the stamina bar.
render::ParticleSystem& AddSparks(std::string name, core::Transform& body) {
  // A child of the body, so the emitter moves along with it.
  core::SceneObject& object = core::SceneObject::Create(std::move(name), &body);
  object.GetTransform().SetLocalPosition({0, 0.8f, 0});
  auto& sparks = object.Add<render::ParticleSystem>();
  sparks.SetSharedMaterial(render::AdditiveGlow());
  sparks.playOnAwake = false;
  // Together with playOnAwake this keeps the sparks still until someone plays them.
  sparks.Stop();
  sparks.shape = render::ParticleSettings::Shape::Sphere;
  sparks.color = {0.55f, 1, 0.88f};
  sparks.otherColor = {0.09f, 0.72f, 0.78f};
  // White leaves the two spark colours as they are; only the opacity changes, rising in the first
  // 15% of a spark's life and gone at its end.
  sparks.colorOverLife = core::Gradient({{0, Color::White}}, {{0, 0}, {0.15f, 1}, {0.6f, 0.8f}, {1, 0}});
  // Negative gravity pulls the sparks upwards.
  sparks.gravity = -2.5f;
  sparks.stretch = 0.05f;
  return sparks;
}

}  // namespace

EnergyDrinkEffects CreateEnergyDrinkEffects(core::Transform& body) {
  auto& activation = AddSparks("EnergyDrinkActivation", body);
  activation.looping = false;
  activation.duration = 0.7f;
  // No steady emission: all 40 sparks come from the burst.
  activation.rate = 0;
  activation.burst = 40;
  activation.lifetime = {0.4f, 0.7f};
  activation.speed = {1.5f, 3.5f};
  activation.size = {0.09f, 0.17f};
  activation.drag = 3;
  activation.radius = 0.25f;

  auto& looping = AddSparks("EnergyDrinkLooping", body);
  // At 22 sparks a second that live 0.7 seconds on average, about 15 are visible at once.
  looping.rate = 22;
  looping.lifetime = {0.5f, 0.9f};
  looping.speed = {0.05f, 0.3f};
  looping.size = {0.08f, 0.14f};
  looping.radius = 0.55f;
  return {activation, looping};
}

void GameplayAssetsFactory::AddEnergyDrinkEffects(CharacterGameplayVisual& player) const {
  const EnergyDrinkEffects effects = CreateEnergyDrinkEffects(player.GetTransform());
  player.SetEnergyDrinkParticles(effects.Activation, effects.Looping);
}

}  // namespace presentation
