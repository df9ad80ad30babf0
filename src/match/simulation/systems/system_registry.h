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

// Each source of systems ends with a function that registers them. It needs no header: this calls those that it
// names, and the linker says which one is missing.
#define REGISTER_SYSTEMS(registry, ...)                                       \
  {                                                                           \
    match::SystemRegistration __VA_ARGS__;                                    \
    for (match::SystemRegistration* const add : {__VA_ARGS__}) add(registry); \
  }
using SystemRegistration = void(SystemRegistry& registry);

}  // namespace match
