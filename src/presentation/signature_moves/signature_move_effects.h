#pragma once

#include "engine/core/vector.h"
#include "match/model/signature_move_type.h"

namespace core {
class Transform;
}

namespace presentation {

class CharacterGameplayVisual;

// Which effects a signature move shows, and where on the character's body they sit.
struct SignatureMoveItemAssetFactoryConfig {
  std::string_view WispPrefabString, TrailPrefabString, TriggerPrefabString, EnemyTriggerPrefabString;
  core::Transform *TriggerTransform = nullptr, *WispTransform = nullptr, *TrailTransform = nullptr,
                  *EnemyTriggerTransform = nullptr;
  core::Vector3 WispRotation;  // in degrees, relative to what the wisp sits on

  // A type without effects of its own has StrongArm's, and a line in the log.
  static SignatureMoveItemAssetFactoryConfig GetConfig(CharacterGameplayVisual& visual,
                                                       match::SignatureMoveType type);
};

// Gives the character the effects of the move, not playing yet. A second call changes nothing.
void AddSignatureMoveEffects(CharacterGameplayVisual& visual, match::SignatureMoveType type);

// Creates the same effects without a character, all in one place.
void CreateSignatureMoveEffects(core::Transform& place, match::SignatureMoveType type);

}  // namespace presentation
