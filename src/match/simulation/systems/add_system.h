#pragma once

#include "match/model/contexts.h"
#include "match/simulation/systems/match_build.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers the maker of a system that wants nothing but the match's contexts and perhaps its configurations.
template <class System>
void AddSystem(SystemRegistry& registry, SystemId id) {
  registry.Add(id, [](MatchBuild& build) {
    if constexpr (std::is_constructible_v<System, Contexts&>) {
      return std::make_shared<System>(build.Contexts);
    } else if constexpr (std::is_constructible_v<System, Contexts&, std::shared_ptr<const GameplayConfig>>) {
      return std::make_shared<System>(build.Contexts, build.Config);
    } else if constexpr (std::is_constructible_v<System, Contexts&, std::shared_ptr<GameplayRemoteConfig>>) {
      return std::make_shared<System>(build.Contexts, build.RemoteConfig);
    } else {
      return std::make_shared<System>(build.Contexts, build.Config, build.RemoteConfig);
    }
  });
}

}  // namespace match
