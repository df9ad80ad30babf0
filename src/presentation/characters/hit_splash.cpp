/*
 * Builds the splash shown where a racket hits a ball, larger and richer the stronger the stroke.
 * SplashOf turns the stroke type into a size, a spark count and a colour; a flash on the root
 * object and sparks on a child are then made from them. Strong strokes may get one more child,
 * chosen by the name of the strings' splash. The whole tree is returned inactive.
 */
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;

namespace {

struct Splash {
  const char* name;
  float size;  // metres
  int sparks;
  Color color;
};

// Tests from the strongest down; a type that passes no test gets the weak splash.
Splash SplashOf(match::StrokeType type) {
  if (IsSuperStrong(type)) return {"Hitsplash_SuperStrong", 1.5f, 22, {1, 0.55f, 0.95f}};
  if (IsStrong(type)) return {"Hitsplash_Strong", 1.2f, 16, {1, 0.72f, 0.25f}};
  if (IsMedium(type)) return {"Hitsplash_Medium", 0.9f, 10, {0.95f, 1, 0.6f}};
  return {"Hitsplash_Weak", 0.6f, 6, {0.8f, 0.95f, 1}};
}

render::ParticleSystem& AddBurst(core::SceneObject& object, int count, Color color) {
  auto& particles = object.Add<render::ParticleSystem>();
  particles.SetSharedMaterial(render::AdditiveGlow());
  particles.playOnAwake = particles.looping = false;
  particles.duration = 0.4f;
  // With a rate of zero the burst alone decides how many particles there are.
  particles.rate = 0;
  particles.burst = count;
  particles.shape = render::ParticleSettings::Shape::Sphere;
  particles.color = Color::White;
  particles.otherColor = color;
  // Each particle starts white or in the splash's colour, is tinted further towards that colour as
  // it ages, and fades out.
  particles.colorOverLife = core::Gradient({{0, Color::White}, {1, color}}, {{0, 1}, {0.5f, 0.8f}, {1, 0}});
  return particles;
}

// Adds the extra effect that some rackets' strings show at strong strokes.
void AddOwnSplash(core::Transform& splash, std::string_view name) {
  // Other names, the empty one included, add nothing.
  if (name != "Lightning") return;
  auto& bolts = AddBurst(core::SceneObject::Create(std::string(name), &splash), 9, {0.35f, 0.75f, 1});
  bolts.lifetime = {0.18f, 0.32f};
  bolts.speed = {7, 11};
  bolts.size = {0.05f, 0.09f};
  bolts.stretch = 0.14f;
  bolts.drag = 7;
  bolts.radius = 0.02f;
}

}  // namespace

render::ParticleSystem& GameplayAssetsFactory::CreateHitsplashEffect(
    match::StrokeType type, std::string_view customStrongHitName) const {
  const Splash splash = SplashOf(type);
  core::SceneObject& object = core::SceneObject::Create(splash.name);
  // Switched off before any particles are added, so nothing plays until the caller activates the
  // object.
  object.SetActive(false);
  auto& flash = AddBurst(object, 1, splash.color);
  flash.lifetime = 0.14f;
  // Without speed or radius the single particle stays at the point of contact.
  flash.speed = flash.radius = 0;
  flash.size = splash.size;
  // Multiplies the size over the flash's life: a super strong one of 1.5 metres starts at 0.6,
  // reaches 1.5 after 40% and ends at 1.65.
  flash.sizeOverLife = core::Curve::Linear({{0, 0.4f}, {0.4f, 1}, {1, 1.1f}});

  auto& sparks =
      AddBurst(core::SceneObject::Create("Sparks", &object.GetTransform()), splash.sparks, splash.color);
  sparks.lifetime = {0.15f, 0.3f};
  // Bigger splashes throw sparks faster: 1.2 to 3 for a weak stroke, 3 to 7.5 for a super strong
  // one.
  sparks.speed = {splash.size * 2, splash.size * 5};
  sparks.size = {0.03f, 0.07f};
  sparks.stretch = 0.05f;
  sparks.drag = 5;
  sparks.radius = 0.05f;
  if (IsStrongOrStronger(type)) AddOwnSplash(object.GetTransform(), customStrongHitName);
  // The flash sits on the root, so its object is the one to place and activate.
  return flash;
}

}  // namespace presentation
