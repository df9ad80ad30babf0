#include "presentation/effects/effect_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/effects/court_visual_systems.h"

namespace presentation {

void RegisterEffectSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"ServeAreaVisualSystems",
       "Serve Area Visual Systems",
       {"ServeAreaVisibilitySystem", "ServeAreaPositionSystem"}},
  };
  RegisterFeatures(registry, features);
  match::AddSystem<ServeAreaVisibilitySystem>(registry);
  match::AddSystem<ServeAreaPositionSystem>(registry);
  match::AddSystem<NetClothEnableSystem>(registry);
}

}  // namespace presentation
