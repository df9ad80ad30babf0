#include "match/rules/rules_systems.h"

#include "match/rules/bot/bot_systems.h"
#include "match/rules/fixed_timer_systems.h"
#include "match/rules/flow/flow_systems.h"
#include "match/rules/input/input_systems.h"
#include "match/rules/skills/skill_systems.h"

namespace match {

void RegisterRulesSystems(SystemRegistry& registry) {
  RegisterFixedTimerSystems(registry);
  RegisterFlowSystems(registry);
  RegisterBotSystems(registry);
  RegisterSkillSystems(registry);
  RegisterInputSystems(registry);
}

}  // namespace match
