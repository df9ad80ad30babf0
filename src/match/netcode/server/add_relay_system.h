#pragma once

#include "match/netcode/match_relay.h"
#include "match/simulation/systems/add_system.h"

namespace match {

// Registers a system that sends something to clients. Matches without participants, such as those between
// bots, leave it out. Each of `more` returns a further constructor argument.
template <class System, class... More>
void AddRelaySystem(SystemRegistry& registry, More... more) {
  AddSystem<System>(registry, [=](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    const auto relay = build.Services.Find<IMatchRelay>();
    return relay ? std::make_shared<System>(build.Contexts, relay, more(build)...) : nullptr;
  });
}

}  // namespace match
