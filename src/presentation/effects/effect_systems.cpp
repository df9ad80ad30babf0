#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems of the arena and its effects.
void RegisterEffectSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"ServeAreaVisualSystems",
       "Serve Area Visual Systems",
       {"ServeAreaVisibilitySystem", "ServeAreaPositionSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterCourtVisualSystems);
}

}  // namespace presentation
