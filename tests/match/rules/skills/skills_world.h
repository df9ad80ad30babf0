#pragma once

#include "match/rules/rules_systems.h"
#include "match/simulation/match_world.h"

namespace match::testing {

// A match that runs these systems of the simulation and the rules.
class SkillsWorld : public MatchWorld {
 public:
  SkillsWorld(std::initializer_list<const char*> systems)
      : MatchWorld(systems, 7,
                   [](SystemRegistry& registry, core::Services&) { RegisterRulesSystems(registry); }) {}
};

}  // namespace match::testing
