#include "match/rules/rules_systems.h"

#include "match/rules/bot/bot_systems.h"
#include "match/rules/fixed_timer_systems.h"
#include "match/rules/flow/flow_systems.h"
#include "match/rules/input/cleanup_systems.h"
#include "match/rules/skills/skill_systems.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterRulesSystems(SystemRegistry& registry) {
  RegisterFixedTimerSystems(registry);
  RegisterFlowSystems(registry);
  RegisterBotSystems(registry);
  RegisterSkillSystems(registry);
  AddSystem<AimCleanupSystem>(registry, "AimCleanupSystem");
  AddSystem<InputCleanupSystem>(registry, "InputCleanupSystem");
  AddSystem<StrokeCollisionHolderCleanupSystem>(registry, "StrokeCollisionHolderCleanupSystem");
  AddSystem<StrokeInputTimeoutCleanupSystem>(registry, "StrokeInputTimeoutCleanupSystem");
  AddSystem<SwipeCleanupSystem>(registry, "SwipeCleanupSystem");
}

}  // namespace match
