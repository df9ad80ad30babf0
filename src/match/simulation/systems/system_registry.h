#pragma once

#include "match/ecs/system_registry.h"

namespace match {

struct MatchBuild;

using ecs::SystemId;
using SystemRegistry = ecs::SystemRegistry<MatchBuild>;

// A feature and its members, complete and in order. Members that nobody registered are left out of a match.
struct FeatureOrder {
  SystemId Id;
  std::string_view Name;  // for diagnostics
  std::vector<SystemId> Members;
};
void RegisterFeatures(SystemRegistry& registry, std::span<const FeatureOrder> features);

}  // namespace match
