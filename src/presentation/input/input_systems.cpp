#include "presentation/input/input_systems.h"

#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/rules/input/court_view.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/input/input_speed_meter_systems.h"
#include "presentation/input/input_throttle.h"
#include "presentation/input/lag_icon_systems.h"
#include "presentation/input/movement_feedback_systems.h"
#include "presentation/input/stroke_haptic_feedback_system.h"
#include "presentation/input/swipe_bar_systems.h"
#include "presentation/input/swipe_calibration_system.h"
#include "presentation/input/swipe_visual_systems.h"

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

  using match::AddSystem;
  AddSystem<LateSwipeVisualSystem>(registry, "LateSwipeVisualSystem");
  AddSystem<SwipeEnableVisualSystem>(registry, "SwipeEnableVisualSystem");
  AddSystem<TouchFeedbackVisibilitySystem>(registry, "TouchFeedbackVisibilitySystem");
  AddSystem<SwipeBarValueSystem>(registry, "SwipeBarValueSystem");
  AddSystem<SwipeBarSystem>(registry, "SwipeBarSystem");
  AddSystem<SwipeBarColorSystem>(registry, "SwipeBarColorSystem");
  AddSystem<InputSpeedMeterVisibilitySystem>(registry, "InputSpeedMeterVisibilitySystem");
  AddSystem<InputSpeedMeterPositionAndScaleSystem>(registry, "InputSpeedMeterPositionAndScaleSystem");
  AddSystem<LagIconPositionAndScaleSystem>(registry, "LagIconPositionAndScaleSystem");
  AddSystem<PlayerVisualFakePositionInputSystem>(registry, "PlayerVisualFakePositionInputSystem");
  AddSystem<TapToMoveHintVisualSystem>(registry, "TapToMoveHintVisualSystem");
  AddSystem<StrokeHapticFeedbackSystem>(registry, "StrokeHapticFeedbackSystem");

  registry.Add("SwipeVisualSystem", [](MatchBuild& build) {
    return std::make_shared<SwipeVisualSystem>(build.Contexts, ThrottleOf(build));
  });
  registry.Add("SwipeColorVisualSystem", [](MatchBuild& build) {
    return std::make_shared<SwipeColorVisualSystem>(build.Contexts, build.Config, ThrottleOf(build));
  });
  registry.Add("LagIconVisibilitySystem", [](MatchBuild& build) {
    return std::make_shared<LagIconVisibilitySystem>(build.Contexts,
                                                     build.Services.Get<match::GameplayClient>(),
                                                     build.Services.Get<match::IGameplayAnalytics>());
  });
  registry.Add("PlayerVisualInputPositionSystem", [](MatchBuild& build) {
    return std::make_shared<PlayerVisualInputPositionSystem>(build.Contexts,
                                                             build.Services.Find<match::ICourtView>());
  });
  registry.Add("SwipeCalibrationSystem", [](MatchBuild& build) {
    return std::make_shared<SwipeCalibrationSystem>(build.Contexts,
                                                    build.Services.Get<match::SwipeTimeGameplayParameters>());
  });
}

}  // namespace presentation
