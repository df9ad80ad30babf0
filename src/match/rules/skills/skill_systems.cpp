#include "match/rules/skills/skill_systems.h"

#include "match/rules/skills/booster_system.h"
#include "match/rules/skills/character_buff_reset_systems.h"
#include "match/rules/skills/character_random_buff_skill_system.h"
#include "match/rules/skills/character_skills_buff_on_receive.h"
#include "match/rules/skills/character_skills_visual_system.h"
#include "match/rules/skills/character_spin_aim_gate_system.h"
#include "match/rules/skills/character_stamina_freeze_skill_system.h"
#include "match/rules/skills/character_starting_strokes_skill_system.h"
#include "match/rules/skills/emoji_system.h"
#include "match/rules/skills/lucky_system.h"
#include "match/rules/skills/lucky_visual_system.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterSkillSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"CharacterSkillsBuffResetSystems", "", {"CharacterBuffResetOnReceive"}},
      {"CharacterSkillsBuffSystems",
       "",
       {"CharacterSkillsBuffOnReceive", "CharacterStaminaFreezeSkillSystem",
        "CharacterStartingStrokesSkillSystem", "CharacterRandomBuffSkillSystem",
        "CharacterSkillsVisualSystem", "LuckyVisualSystem",
        "LuckyScoreCircleVisualSystem"}},  // the aim's circle belongs to the presentation
  };
  RegisterFeatures(registry, features);

  AddSystem<CharacterBuffResetOnReceive>(registry);
  AddSystem<BuffResetOnRallyBoundary>(registry);
  AddSystem<CharacterSkillsBuffOnReceive>(registry);
  AddSystem<CharacterStaminaFreezeSkillSystem>(registry);
  AddSystem<CharacterStartingStrokesSkillSystem>(registry);
  AddSystem<CharacterRandomBuffSkillSystem>(registry);
  AddSystem<CharacterSkillsVisualSystem>(registry);
  AddSystem<LuckyVisualSystem>(registry);
  AddSystem<LuckySystem>(registry);
  AddSystem<CharacterSpinAimGateSystem>(registry);
  AddSystem<EmojiSystem>(registry);
  AddSystem<BoosterSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BoosterSystem>(build.Contexts, build.Config->BoostersConfig);
  });
}

}  // namespace match
