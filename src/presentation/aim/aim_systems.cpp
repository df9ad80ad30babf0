/*
 * Sets up the feature tree for the aim visuals and registers their systems.
 */
#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems that show where strokes may land.
void RegisterAimSystems(match::SystemRegistry& registry) {
  // Each row holds a name, a title that may be empty, and children, which can be single systems or
  // features from later rows. The stroking size system is listed before the net position system,
  // which reads the disc's scale. The compiler does not compare these strings with class names, so
  // it won't flag an entry left behind by a rename.
  static const match::FeatureOrder features[] = {
      {"TrajectoryTargetFixedFrameSystems",
       "Random Polar Visual Systems",
       {"RemotePlayerErrorVisualSystems", "LocalPlayerErrorVisualSystems",
        "ExclamationMarkVisibilitySystem"}},
      {"RemotePlayerErrorVisualSystems",
       "",
       {"RemotePlayerTrajectoryTargetVisualSizeSystem", "RemotePlayerTrajectoryTargetVisibilitySystem"}},
      {"LocalPlayerErrorVisualSystems",
       "Local Player Error Visual Systems",
       {"LocalPlayerTrajectoryTargetVisualStrokePositionSystem",
        "LocalPlayerTrajectoryTargetVisibilitySystem",
        "LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem", "LocalPlayerRandomPolarNetInboundsSystem",
        "LocalPlayerTrajectoryTargetNetPositionSystem", "LocalPlayerErrorVisualTargetPositionSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterAimPositionSystems, RegisterAimSizeSystems,
                   RegisterErrorProjectionSystems, RegisterExclamationMark, RegisterGameHintsVisualSystem,
                   RegisterLuckyScoreCircleVisualSystem, RegisterNetHitVisualSystem);
}

}  // namespace presentation
