#pragma once

#include "engine/core/enumeration.h"
#include "match/model/attribute_identifier_type.h"
#include "presentation/hud/skills/skill_icon.h"

namespace presentation {

ENUM(CharacterSkillsHUDType, int32_t, Agility, Serve, Forehand, Lucky, Topspin, Backspin, Critical,
     ServeCounter, ForehandCounter, BackhandCounter, StaminaFreeze, LongCatch, QuickCatch)

// The icons of what a player's character can do, and one for what each rally's draw gave him.
class GameplayCharacterSkillsHUDView : public core::Behaviour {
 public:
  using Types = std::initializer_list<CharacterSkillsHUDType>;
  static constexpr float RandomBuffDelay = 1;  // seconds from the draw

  static GameplayCharacterSkillsHUDView& Create(core::Transform& parent, bool fromRight);

  void SetupSkillBuffs(Types types);
  void SetupInactiveSkillBuffs(Types types);  // what the equipment doesn't allow: never lights up
  bool IsSkillBuffInactive(CharacterSkillsHUDType type) const;
  bool IsSkillBuffActive(CharacterSkillsHUDType type) const;  // or will be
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
