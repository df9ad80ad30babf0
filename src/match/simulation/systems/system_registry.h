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

// Calls functions that register systems. Each .cpp file with systems ends with such a function. No header
// declares it: this macro does, and the linker reports a missing one.
#define REGISTER_SYSTEMS(registry, ...)                                       \
  {                                                                           \
    match::SystemRegistration __VA_ARGS__;                                    \
    for (match::SystemRegistration* const add : {__VA_ARGS__}) add(registry); \
  }
using SystemRegistration = void(SystemRegistry& registry);

}  // namespace match
