/*
 * Passes one registry to the registration functions for bots, fixed timers, flow, input and
 * skills.
 */
#include "match/rules/rules_systems.h"

namespace match {

void RegisterRulesSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBotSystems, RegisterFixedTimerSystems, RegisterFlowSystems,
                   RegisterInputSystems, RegisterSkillSystems);
}

}  // namespace match
