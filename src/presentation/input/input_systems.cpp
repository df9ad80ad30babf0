#include "presentation/input/input_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace presentation {

using match::MatchBuild;

void RegisterInputSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"SwipeVisualSystems",
       "Swipe Visual Systems",
       {"SwipeBarVisualSystems", "SwipeColorVisualSystem", "LateSwipeVisualSystem",
        "SwipeEnableVisualSystem"}},
      {"SwipeBarVisualSystems",
       "Swipe Bar Visual Systems",
       {"SwipeBarValueSystem", "SwipeBarSystem", "SwipeBarColorSystem"}},
      {"InputSpeedMeterSystems", "Input Speed Meter Visual Systems", {"InputSpeedMeterVisibilitySystem"}},
      {"LagIconVisualSystems", "Opponent Lag Icon Visual Systems", {"LagIconVisibilitySystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterInputSpeedMeterSystems, RegisterLagIconSystems,
                   RegisterMovementFeedbackSystems, RegisterStrokeHapticFeedbackSystem,
                   RegisterSwipeBarSystems, RegisterSwipeCalibrationSystem, RegisterSwipeVisualSystems);
}

}  // namespace presentation
