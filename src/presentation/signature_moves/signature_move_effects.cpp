#include "presentation/signature_moves/signature_move_effects.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/mesh.h"
#include "engine/render/particles.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/signature_moves/move_visual_system.h"

namespace presentation {
namespace {

constexpr std::string_view kGeneric = "SMVFX_Trigger_Generic", kDelayed = "SMVFX_Trigger_Generic_Delayed",
                           kEnemy = "SMVFX_Trigger_Generic_Enemy";

constexpr struct {
  std::string_view wisp, trail;
} kFamilies[] = {  // by MoveVisual::Family
    {"SMVFX_Power_Hip_Wisps", "SMVFX_Power_Hand_Trails"},
    {"SMVFX_Precision_Hip_Wisps", "SMVFX_Precision_Hand_Trails"},
    {"SMVFX_Agility_Root_Wisps", "SMVFX_Agility_Root_Trail"}};

std::string_view TriggerOf(const MoveVisual& look) { return look.IsDelayed ? kDelayed : kGeneric; }

}  // namespace

SignatureMoveItemAssetFactoryConfig SignatureMoveItemAssetFactoryConfig::GetConfig(
    CharacterGameplayVisual& visual, match::SignatureMoveType type) {
  const MoveVisual& look = MoveVisual::Of(type);
  if (look.Type != type) {
    const std::string_view name = core::Name(type);
    logging::Error("Missing signature move visual config for type={type}, using generic one",
                   {name.empty() ? std::to_string(static_cast<int32_t>(type)) : std::string(name)});
  }
  core::Transform& root = visual.GetTransform();
  const bool isAtRoot = look.Colors == MoveVisual::Agility;
  core::Transform& racketHand = visual.GetLeftHanded() ? visual.LeftHandJoint() : visual.RightHandJoint();
  return {.WispPrefabString = kFamilies[look.Colors].wisp,
          .TrailPrefabString = kFamilies[look.Colors].trail,
          .TriggerPrefabString = TriggerOf(look),
          .EnemyTriggerPrefabString = kEnemy,
          .TriggerTransform = &root,
          .WispTransform = isAtRoot ? &visual.RootJoint() : &visual.HipJoint(),
          .TrailTransform = isAtRoot ? &visual.RootJoint() : &racketHand,
          .EnemyTriggerTransform = &root,
          .WispRotation = look.WispRotation};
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
constexpr Hue kHues[] = {  // by MoveVisual::Family
    {{1, 0.78f, 0.2f}, {1, 0.28f, 0.04f}},
    {{0.75f, 0.98f, 1}, {0.2f, 0.72f, 1}},
    {{0.86f, 1, 0.35f}, {0.2f, 0.9f, 0.3f}}};

ParticleSystem& CreateParticles(std::string name, core::Transform& place, Hue hue) {
  auto& particles = SceneObject::Create(std::move(name), &place).Add<ParticleSystem>();
  particles.playOnAwake = false;
  particles.Stop();
  particles.color = hue.light;
  particles.otherColor = hue.deep;
  particles.shape = Shape::Sphere;
  particles.colorOverLife = core::Gradient({{0, Color::White}}, {{0, 0}, {0.15f, 1}, {0.7f, 0.9f}, {1, 0}});
  return particles;
}

ParticleSystem& CreateBurst(std::string name, core::Transform& place, Hue hue, int count) {
  ParticleSystem& burst = CreateParticles(std::move(name), place, hue);
  burst.looping = false;
  burst.duration = 0.3f;
  burst.rate = 0;
  burst.burst = count;
  return burst;
}

// Embers, and flames behind the body. The stronger the move, the more and the larger the flames.
ParticleSystem& CreateWisp(std::string_view name, core::Transform& place, Hue hue) {
  ParticleSystem& wisp = CreateParticles(std::string(name), place, hue);
  wisp.rate = 10;
  wisp.lifetime = {0.8f, 1.2f};
  wisp.speed = {0.2f, 0.5f};
  wisp.size = {0.35f, 0.5f};
  wisp.GetTransform().SetLocalPosition({0, 0, -0.35f});
  wisp.sizeOverLife = core::Curve::Linear({{0, 0.5f}, {0.3f, 1}, {1, 0.2f}});
  wisp.radius = 0.6f;
  wisp.gravity = -1.6f;
  wisp.stretch = 0.25f;

  ParticleSystem& embers = CreateParticles("Embers", wisp.GetTransform(), hue);
  embers.rate = 34;
  embers.lifetime = {0.4f, 0.7f};
  embers.speed = {0.1f, 0.4f};
  embers.size = {0.16f, 0.28f};
  embers.radius = 0.5f;
  embers.gravity = -6;
  embers.stretch = 0.14f;
  return wisp;
}

// A flash, and sparks that shoot up all around.
ParticleSystem& CreateTrigger(std::string_view name, core::Transform& place, Hue hue) {
  ParticleSystem& flash = CreateBurst(std::string(name), place, {hue.deep, hue.deep}, 1);
  flash.GetTransform().SetLocalPosition({0, 0.9f, 0});
  flash.SetSharedMaterial(render::AdditiveGlow());
  flash.lifetime = 0.35f;
  flash.speed = flash.radius = 0;
  flash.size = 2.4f;
  flash.sizeOverLife = core::Curve::Linear({{0, 0.3f}, {0.3f, 1}, {1, 1.2f}});

  ParticleSystem& sparks = CreateBurst("Sparks", flash.GetTransform(), hue, 40);
  sparks.lifetime = {0.5f, 1};
  sparks.speed = {2, 4.5f};
  sparks.size = {0.14f, 0.26f};
  sparks.radius = 0.4f;
  sparks.drag = 3;
  sparks.gravity = -4;
  sparks.stretch = 0.08f;
  constexpr float delay = 1.3f;  // until the score no longer covers the court
  if (name == kDelayed) flash.delay = sparks.delay = delay;
  return flash;
}

// Three tails. The stronger the move, the more of them burn.
SceneObject& CreateTrail(std::string_view name, core::Transform& place, Hue hue) {
  SceneObject& trail = SceneObject::Create(std::string(name), &place);
  for (const float size : {0.16f, 0.24f, 0.32f}) {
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

// Lies around the player's feet, and doesn't turn with them.
class StackRing : public core::Behaviour {
 protected:
  void LateUpdate() override {
    core::Transform& place = GetTransform();
    place.SetRotation(core::Quaternion::Identity);
    place.SetPosition({place.Position().x, 0, place.Position().z});
  }
};

// A ring of five arcs, which light up as the stacks grow. Unlit arcs are faint.
SceneObject& CreateIndicator(core::Transform& place, Hue hue) {
  constexpr float radius = 0.85f, width = 0.1f, gap = 0.12f, step = 2 * core::kPi / 5;
  constexpr int points = 9;
  SceneObject& indicator = SceneObject::Create("StackRing", &place);
  indicator.Add<StackRing>();
  const Color color = Lerp(hue.light, hue.deep, 0.4f);
  auto unlit = std::make_shared<render::Mesh>("Unlit");
  for (int arc = 0; arc < 5; ++arc) {
    std::vector<core::Vector2> line;
    for (int i = 0; i < points; ++i) {
      const float angle = float(arc) * step + gap + (step - 2 * gap) * float(i) / (points - 1);
      line.push_back({radius * std::sin(angle), radius * std::cos(angle)});
    }
    ground::AddShape("Arc", indicator.GetTransform(), ground::Line(line, width, color), 4);
    unlit->Append(*ground::Line(line, width, color.WithAlpha(0.2f)));
  }
  unlit->RecalculateBounds();
  ground::AddShape(indicator, unlit, 3);
  indicator.SetActive(false);
  return indicator;
}

}  // namespace

void AddSignatureMoveEffects(CharacterGameplayVisual& visual, match::SignatureMoveType type) {
  if (visual.HasSignatureMoveParticles()) return;
  const auto effects = SignatureMoveItemAssetFactoryConfig::GetConfig(visual, type);
  const Hue hue = kHues[MoveVisual::Of(type).Colors];
  const auto trigger = [&](std::string_view name) -> ParticleSystem& {
    return CreateTrigger(name, *effects.TriggerTransform, hue);
  };
  ParticleSystem& burst = trigger(effects.TriggerPrefabString);
  ParticleSystem& wisp = CreateWisp(effects.WispPrefabString, *effects.WispTransform, hue);
  wisp.GetTransform().SetLocalRotation(core::Quaternion::Euler(effects.WispRotation));
  visual.SetSignatureMoveParticles(
      wisp, burst, burst, CreateTrail(effects.TrailPrefabString, *effects.TrailTransform, hue),
      trigger(effects.EnemyTriggerPrefabString), &CreateIndicator(visual.GetTransform(), hue));
}

void CreateSignatureMoveEffects(core::Transform& place, match::SignatureMoveType type) {
  const MoveVisual& look = MoveVisual::Of(type);
  const Hue hue = kHues[look.Colors];
  CreateTrigger(TriggerOf(look), place, hue);
  CreateTrigger(kEnemy, place, hue);
  CreateWisp(kFamilies[look.Colors].wisp, place, hue);
  CreateTrail(kFamilies[look.Colors].trail, place, hue);
  CreateIndicator(place, hue);
}

}  // namespace presentation
