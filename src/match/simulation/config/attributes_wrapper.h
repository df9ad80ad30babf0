#pragma once

#include "match/simulation/config/character_skills_attributes.h"
#include "match/simulation/config/physics_attributes.h"

namespace match {

class CharacterCurveParameters;
class GameEntity;
class GameplayAttributes;

// All that a player brings into a match, computed from character, gear and strings. The player's entity
// shares these parts.
struct AttributesWrapper {
  static constexpr int32_t SPIN_SEED_OFFSET = 997;

  std::shared_ptr<PhysicsAttributes> Physics;
  std::shared_ptr<DeckDependentAttributes> DeckDependent;
  std::shared_ptr<SkillsAttributes> StringSkills;
  std::shared_ptr<CharacterSkillsAttributes> CharacterSkills;

  // Gives the player's entity its attributes and skills.
  void Apply(GameEntity& playerEntity, const CharacterCurveParameters& curveParameters, int32_t seed) const;

  void ApplyAttributes(GameEntity& playerEntity, const std::shared_ptr<GameplayAttributes>& attributes) const;
  void ApplyStringSkillsAttributes(GameEntity& playerEntity, const GameplayAttributes& attributes,
                                   int32_t seed) const;
  void ApplyCharacterSkillAttributes(GameEntity& playerEntity, const GameplayAttributes& attributes,
                                     int32_t seed) const;
};

}  // namespace match
