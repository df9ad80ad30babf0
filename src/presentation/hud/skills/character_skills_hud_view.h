#pragma once

#include "engine/core/enumeration.h"
#include "match/model/attribute_identifier_type.h"
#include "presentation/hud/skills/skill_icon.h"

namespace presentation {

ENUM(CharacterSkillsHUDType, int32_t, Agility, Serve, Forehand, Lucky, Topspin, Backspin, Critical,
     ServeCounter, ForehandCounter, BackhandCounter, StaminaFreeze, LongCatch, QuickCatch)

// Shows an icon for each skill of a player's character, and one for the random buff of the current rally.
class GameplayCharacterSkillsHUDView : public core::Behaviour {
 public:
  using Types = std::initializer_list<CharacterSkillsHUDType>;
  static constexpr float RandomBuffDelay = 1;  // seconds until the icon of a new random buff lights up

  static GameplayCharacterSkillsHUDView& Create(core::Transform& parent, bool fromRight);

  void SetupSkillBuffs(Types types);
  void SetupInactiveSkillBuffs(Types types);  // skills without the equipment they need never light up
  bool IsSkillBuffInactive(CharacterSkillsHUDType type) const;
  bool IsSkillBuffActive(CharacterSkillsHUDType type) const;  // or will be soon
  void ActivateSkillBuff(float delay, Types types);
  void ResetSkillBuff(Types types);

  void SetupRandomBuff();
  void ActivateRandomBuff(match::AttributeIdentifierType type);
  void ResetRandomBuff();

 private:
  SkillIcon* Find(CharacterSkillsHUDType type) const;

  std::map<CharacterSkillsHUDType, core::Ref<SkillIcon>> _skillBuffs;
  core::Ref<SkillIcon> _randomBuff;
};

}  // namespace presentation
