/*
 * Declares two features as lists of system names, then passes the registry the registration
 * functions of the skill, booster and emoji systems.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers the systems for characters' skills, boosters and emojis.
void RegisterSkillSystems(SystemRegistry& registry) {
  // CharacterSkillsBuffOnReceive stands ahead of CharacterStaminaFreezeSkillSystem, which looks
  // for buffs on the player, and the visual systems stand at the end.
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
  // LuckySystem and EmojiSystem are registered here too, but neither feature above names them.
  REGISTER_SYSTEMS(registry, RegisterBoosterSystem, RegisterCharacterBuffResetSystems,
                   RegisterCharacterRandomBuffSkillSystem, RegisterCharacterSkillsBuffOnReceive,
                   RegisterCharacterSkillsVisualSystem, RegisterCharacterSpinAimGateSystem,
                   RegisterCharacterStaminaFreezeSkillSystem, RegisterCharacterStartingStrokesSkillSystem,
                   RegisterEmojiSystem, RegisterLuckySystem, RegisterLuckyVisualSystem);
}

}  // namespace match
