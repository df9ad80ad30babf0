/*
 * Chooses the look of a signature move's effects for a character: which prefabs to use, which of
 * his joints they belong to and how the wisps are turned. EffectsOf maps the move's type to a
 * small record, whose family and turn are indices into tables. GetConfig joins that record with
 * the transforms of a CharacterGameplayVisual, while GetPrefabNamesOnly gets by with the type
 * alone.
 */
#include "presentation/characters/signature_move_effects.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {
namespace {

constexpr std::string_view kGeneric = "SMVFX_Trigger_Generic", kDelayed = "SMVFX_Trigger_Generic_Delayed",
                           kEnemy = "SMVFX_Trigger_Generic_Enemy";

enum Family : uint8_t { Power, Precision, Agility };
// Indexed by Family, so the rows must stay in the order of its enumerators, and a new family needs
// a row here.
constexpr struct {
  std::string_view wisp, trail;
} kFamilies[] = {{"SMVFX_Power_Hip_Wisps", "SMVFX_Power_Hand_Trails"},
                 {"SMVFX_Precision_Hip_Wisps", "SMVFX_Precision_Hand_Trails"},
                 {"SMVFX_Agility_Root_Wisps", "SMVFX_Agility_Root_Trail"}};

enum Turn : uint8_t { None, Sideways, Twice };
// Indexed by Turn in the same way. It affects the wisps but not the trails or triggers.
constexpr core::Vector3 kTurns[] = {{0, 0, 0}, {0, 0, -90}, {0, -90, -90}};

struct Effects {
  Family family = Power;
  std::string_view first = kGeneric, trigger = kGeneric;
  Turn turn = None;
};

// Power with generic triggers, where nothing else is said.
Effects EffectsOf(match::SignatureMoveType type) {
  using enum match::SignatureMoveType;
  // The braces fill Effects from the front and leave the rest at its defaults: {Precision} alone
  // keeps both generic triggers and no turn. To give a turn, both triggers have to be written out
  // before it.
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
  // This reports and goes on: EffectsOf answers None with its defaults. A type without a name is
  // logged by its number. A named type that the switch doesn't list gets the defaults too, but
  // without a message.
  if (type == match::SignatureMoveType::None || name.empty())
    logging::Error("Missing signature move visual config for type={type}, using generic one",
                   {name.empty() ? std::to_string(static_cast<int32_t>(type)) : std::string(name)});
  const Effects effects = EffectsOf(type);
  core::Transform& root = visual.GetTransform();
  // Agility effects belong to the root joint. The other families split: wisps at the hip, trails
  // at the right hand.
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

}  // namespace presentation
