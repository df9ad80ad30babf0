#pragma once

#include "engine/core/vector.h"
#include "match/model/signature_move_type.h"

namespace core {
class Transform;
}

namespace presentation {

class CharacterGameplayVisual;

// Which effects a signature move shows, where on the character's body they sit, and how its wisp is turned. The
// names are those of assets in the bundle of the matches.
struct SignatureMoveItemAssetFactoryConfig {
  std::string_view WispPrefabString, TrailPrefabString, FirstTriggerPrefabString, TriggerPrefabString,
      EnemyTriggerPrefabString;
  core::Transform *TriggerTransform = nullptr, *WispTransform = nullptr, *TrailTransform = nullptr,
                  *EnemyTriggerTransform = nullptr;
  core::Vector3 WispRotation;  // degrees; zero: as it sits on the body

  // A type without effects of its own has StrongArm's, and a line in the log.
  static SignatureMoveItemAssetFactoryConfig GetConfig(CharacterGameplayVisual& visual,
                                                       match::SignatureMoveType type);
  // What must be loaded before the match: trigger, wisp, trail.
  static std::array<std::string_view, 3> GetPrefabNamesOnly(match::SignatureMoveType type);
};

// Gives the character the effects of the move, still. Once; a second call changes nothing.
void AddSignatureMoveEffects(CharacterGameplayVisual& visual, match::SignatureMoveType type);

}  // namespace presentation
