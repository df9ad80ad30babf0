/*
 * Adds features to a registry one by one, in the order of the given table.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterFeatures(SystemRegistry& registry, std::span<const FeatureOrder> features) {
  for (const FeatureOrder& feature : features) registry.AddFeature(feature.Id, feature.Name, feature.Members);
}

}  // namespace match
