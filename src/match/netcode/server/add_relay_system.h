#pragma once

#include "match/netcode/match_relay.h"
#include "match/simulation/systems/add_system.h"

namespace match {

// For what tells clients something: matches without participants, such as those of bots among themselves, do
// without. `more` says what else the system is made from.
template <class System, class... More>
void AddRelaySystem(SystemRegistry& registry, More... more) {
  AddSystem<System>(registry, [=](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    const auto relay = build.Services.Find<IMatchRelay>();
    return relay ? std::make_shared<System>(build.Contexts, relay, more(build)...) : nullptr;
  });
}

}  // namespace match
