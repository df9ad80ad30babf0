#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterFeatures(SystemRegistry& registry, std::span<const FeatureOrder> features) {
  // The orders are constants and outlive the registry, so each maker keeps only a reference.
  for (const FeatureOrder& feature : features)
    registry.Add(feature.Id, [&registry, &feature](MatchBuild& build) {
      return registry.MakeFeature(std::string(feature.Name), feature.Members, build);
    });
}

}  // namespace match
