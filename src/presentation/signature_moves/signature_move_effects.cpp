#include "presentation/signature_moves/signature_move_effects.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/particles.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {
namespace {

constexpr std::string_view kGeneric = "SMVFX_Trigger_Generic", kDelayed = "SMVFX_Trigger_Generic_Delayed",
                           kEnemy = "SMVFX_Trigger_Generic_Enemy";

enum Family : uint8_t { Power, Precision, Agility };
constexpr struct {
  std::string_view wisp, trail;
} kFamilies[] = {{"SMVFX_Power_Hip_Wisps", "SMVFX_Power_Hand_Trails"},
                 {"SMVFX_Precision_Hip_Wisps", "SMVFX_Precision_Hand_Trails"},
                 {"SMVFX_Agility_Root_Wisps", "SMVFX_Agility_Root_Trail"}};

enum Turn : uint8_t { None, Sideways, Twice };
constexpr core::Vector3 kTurns[] = {{0, 0, 0}, {0, 0, -90}, {0, -90, -90}};

struct Effects {
  Family family = Power;
  std::string_view first = kGeneric, trigger = kGeneric;
  Turn turn = None;
};

// Power with generic triggers, where nothing else is said.
Effects EffectsOf(match::SignatureMoveType type) {
  using enum match::SignatureMoveType;
  switch (type) {
    case BackOnMyFeet:
    case PutOnAShow: return {Agility, kGeneric, kDelayed};
    case NetRusher: return {Agility, kDelayed, kDelayed};
    case Hotshot:
    case Relentless:
    case GoldenBoy: return {Power, kGeneric, kDelayed};
    case Resilient: return {Precision, kGeneric, kDelayed};
    case Sniper: return {Precision};
    case SteadyHand:
    case Adaptable: return {Precision, kGeneric, kGeneric, Sideways};
    case TheTiger:
    case UnderarmServe:
    case TheGladiator:
    case ThePioneer: return {Power, kGeneric, kGeneric, Sideways};
    case EdgeStriker:
    case TheBastion:
    case TheRockstar: return {Power, kGeneric, kGeneric, Twice};
    default: return {};
  }
}

}  // namespace

SignatureMoveItemAssetFactoryConfig SignatureMoveItemAssetFactoryConfig::GetConfig(
    CharacterGameplayVisual& visual, match::SignatureMoveType type) {
  const std::string_view name = core::Name(type);
  if (type == match::SignatureMoveType::None || name.empty())
    logging::Error("Missing signature move visual config for type={type}, using generic one",
                   {name.empty() ? std::to_string(static_cast<int32_t>(type)) : std::string(name)});
  const Effects effects = EffectsOf(type);
  core::Transform& root = visual.GetTransform();
  const bool isAtRoot = effects.family == Agility;
  return {.WispPrefabString = kFamilies[effects.family].wisp,
          .TrailPrefabString = kFamilies[effects.family].trail,
          .FirstTriggerPrefabString = effects.first,
          .TriggerPrefabString = effects.trigger,
          .EnemyTriggerPrefabString = kEnemy,
          .TriggerTransform = &root,
          .WispTransform = isAtRoot ? &visual.RootJoint() : &visual.HipJoint(),
          .TrailTransform = isAtRoot ? &visual.RootJoint() : &visual.RightHandJoint(),
          .EnemyTriggerTransform = &root,
          .WispRotation = kTurns[effects.turn]};
}

std::array<std::string_view, 3> SignatureMoveItemAssetFactoryConfig::GetPrefabNamesOnly(
    match::SignatureMoveType type) {
  const auto& family = kFamilies[EffectsOf(type).family];
  return {kGeneric, family.wisp, family.trail};
}

// --- The effects themselves

namespace {

using core::Color;
using core::SceneObject;
using render::ParticleSystem;
using Shape = render::ParticleSettings::Shape;

struct Hue {
  Color light, deep;
};
constexpr Hue kHues[] = {  // by family
    {{1, 0.8f, 0.35f}, {1, 0.3f, 0.05f}},
    {{0.55f, 0.9f, 1}, {0.1f, 0.5f, 1}},
    {{0.75f, 1, 0.5f}, {0.15f, 0.85f, 0.3f}}};

ParticleSystem& CreateParticles(std::string name, core::Transform& place, Hue hue) {
  auto& particles = SceneObject::Create(std::move(name), &place).Add<ParticleSystem>();
  particles.SetSharedMaterial(render::AddingGlow());
  particles.playOnAwake = false;
  particles.Stop();
  particles.color = hue.light;
  particles.otherColor = hue.deep;
  particles.shape = Shape::Sphere;
  particles.colorOverLife = core::Gradient({{0, Color::White}}, {{0, 0}, {0.2f, 1}, {0.6f, 0.7f}, {1, 0}});
  return particles;
}

// Flames that lick up around the body.
ParticleSystem& CreateWisp(std::string_view name, core::Transform& place, Hue hue) {
  ParticleSystem& wisp = CreateParticles(std::string(name), place, hue);
  wisp.rate = 10;
  wisp.lifetime = {0.6f, 1};
  wisp.speed = {0.1f, 0.4f};
  wisp.size = {0.3f, 0.5f};
  wisp.radius = 0.35f;
  wisp.gravity = -2.5f;
  wisp.stretch = 0.12f;
  return wisp;
}

// A flash, and sparks that fly up all around.
ParticleSystem& CreateTrigger(std::string_view name, core::Transform& place, Hue hue) {
  ParticleSystem& flash = CreateParticles(std::string(name), place, hue);
  flash.looping = false;
  flash.duration = 0.3f;
  flash.rate = 0;
  flash.burst = 2;
  flash.lifetime = {0.3f, 0.45f};
  flash.speed = flash.radius = 0;
  flash.size = {2, 3};
  flash.sizeOverLife = core::Curve::Linear({{0, 0.3f}, {0.3f, 1}, {1, 1.2f}});
  flash.GetTransform().SetLocalPosition({0, 0.9f, 0});

  ParticleSystem& sparks = CreateParticles("Sparks", flash.GetTransform(), hue);
  sparks.looping = false;
  sparks.duration = 0.3f;
  sparks.rate = 0;
  sparks.burst = 36;
  sparks.lifetime = {0.5f, 0.9f};
  sparks.speed = {2.5f, 5};
  sparks.size = {0.06f, 0.12f};
  sparks.radius = 0.3f;
  sparks.drag = 3;
  sparks.gravity = -3;
  sparks.stretch = 0.06f;
  return flash;
}

// Three tails, of which more burn the stronger the move is.
SceneObject& CreateTrail(std::string_view name, core::Transform& place, Hue hue) {
  SceneObject& trail = SceneObject::Create(std::string(name), &place);
  for (const float size : {0.14f, 0.2f, 0.28f}) {
    ParticleSystem& tail = CreateParticles("Tail", trail.GetTransform(), hue);
    tail.rate = 70;
    tail.lifetime = {0.2f, 0.35f};
    tail.speed = {0, 0.2f};
    tail.size = {size * 0.7f, size};
    tail.sizeOverLife = core::Curve::Linear({{0, 1}, {1, 0.2f}});
    tail.radius = size / 3;
  }
  return trail;
}

}  // namespace

void AddSignatureMoveEffects(CharacterGameplayVisual& visual, match::SignatureMoveType type) {
  if (visual.HasSignatureMoveParticles()) return;
  const auto effects = SignatureMoveItemAssetFactoryConfig::GetConfig(visual, type);
  const Hue hue = kHues[EffectsOf(type).family];
  ParticleSystem& wisp = CreateWisp(effects.WispPrefabString, *effects.WispTransform, hue);
  visual.SetSignatureMoveParticles(
      wisp, CreateTrigger(effects.FirstTriggerPrefabString, *effects.TriggerTransform, hue),
      CreateTrigger(effects.TriggerPrefabString, *effects.TriggerTransform, hue),
      CreateTrail(effects.TrailPrefabString, *effects.TrailTransform, hue),
      CreateTrigger(effects.EnemyTriggerPrefabString, *effects.EnemyTriggerTransform, hue), nullptr);
}

}  // namespace presentation
