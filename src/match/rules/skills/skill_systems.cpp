#include "match/simulation/systems/system_registry.h"

namespace match {

// What characters' skills, boosters and emojis do in a match.
void RegisterSkillSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"CharacterSkillsBuffResetSystems", "", {"CharacterBuffResetOnReceive"}},
      {"CharacterSkillsBuffSystems",
       "",
       {"CharacterSkillsBuffOnReceive", "CharacterStaminaFreezeSkillSystem",
        "CharacterStartingStrokesSkillSystem", "CharacterRandomBuffSkillSystem",
        "CharacterSkillsVisualSystem", "LuckyVisualSystem",
        "LuckyScoreCircleVisualSystem"}},  // registered by the presentation
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterBoosterSystem, RegisterCharacterBuffResetSystems,
                   RegisterCharacterRandomBuffSkillSystem, RegisterCharacterSkillsBuffOnReceive,
                   RegisterCharacterSkillsVisualSystem, RegisterCharacterSpinAimGateSystem,
                   RegisterCharacterStaminaFreezeSkillSystem, RegisterCharacterStartingStrokesSkillSystem,
                   RegisterEmojiSystem, RegisterLuckySystem, RegisterLuckyVisualSystem);
}

}  // namespace match
