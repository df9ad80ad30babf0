#pragma once

#include "match/ecs/feature.h"
#include "match/model/contexts.h"
#include "match/simulation/systems/match_build.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// A match's second, private world. To look ahead, players and balls are copied there and stepped with the
// match's own simulation; it is empty in between.
struct ReceiveStrategyWrapper {
  std::shared_ptr<RudaraContexts> Contexts;
  std::shared_ptr<ecs::Feature> Systems;

  // For the match described, before its own systems are made.
  static std::shared_ptr<ReceiveStrategyWrapper> Create(const SystemRegistry& registry,
                                                        const MatchBuild& match);

  // One step of everything copied there that is Clockable.
  void Tick() const {
    Systems->Cleanup();
    Systems->Execute();
  }
};

}  // namespace match
