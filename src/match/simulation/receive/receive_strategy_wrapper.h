#pragma once

#include "match/ecs/feature.h"
#include "match/model/contexts.h"
#include "match/simulation/systems/match_build.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// A second, private world of a match. To look ahead, players and balls are copied there and stepped; it is
// empty in between.
struct ReceiveStrategyWrapper {
  std::shared_ptr<RudaraContexts> Contexts;
  std::shared_ptr<ecs::Feature> Systems;

  // Creates a private world for `match`. It gets none of the match's services, so nothing that happens there
  // shows outside. Its own systems may look ahead, too: they do so in match.ReceiveStrategy or, if that isn't
  // set yet, in this same world.
  static std::shared_ptr<ReceiveStrategyWrapper> Create(const SystemRegistry& registry,
                                                        const MatchBuild& match,
                                                        SystemId simulation = "SimulationSystems");

  void Step() const {
    Systems->Cleanup();
    Systems->Execute();
  }
  void Clear() const {
    Contexts->ClearCollectors();
    Contexts->Reset();
  }
};

}  // namespace match
