#pragma once

#include "match/model/contexts.h"
#include "match/simulation/systems/match_build.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// Returns the class's name without its namespace. FeatureOrder lists systems by this name.
template <class System>
consteval SystemId IdOf() {
  constexpr std::string_view function = __PRETTY_FUNCTION__, before = "System = ";
  constexpr size_t start = function.find(before) + before.size();
  constexpr std::string_view name = function.substr(start, function.find_first_of(";]", start) - start);
  return name.substr(name.rfind(':') + 1);
}

// Registers a system with a function that creates it. To leave the system out of a match, the function
// returns null.
template <class System, class Maker>
void AddSystem(SystemRegistry& registry, Maker maker) {
  registry.Add(IdOf<System>(), std::move(maker));
}

// Registers a system whose constructor takes only the match's contexts and perhaps its configurations.
template <class System>
void AddSystem(SystemRegistry& registry) {
  AddSystem<System>(registry, [](MatchBuild& build) {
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

template <class... Systems>
void AddSystems(SystemRegistry& registry) {
  (AddSystem<Systems>(registry), ...);
}

}  // namespace match
