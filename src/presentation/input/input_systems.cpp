#include "presentation/input/input_systems.h"

#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/rules/input/i_court_view.h"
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
  AddSystem<LateSwipeVisualSystem>(registry);
  AddSystem<SwipeEnableVisualSystem>(registry);
  AddSystem<TouchFeedbackVisibilitySystem>(registry);
  AddSystem<SwipeBarValueSystem>(registry);
  AddSystem<SwipeBarSystem>(registry);
  AddSystem<SwipeBarColorSystem>(registry);
  AddSystem<InputSpeedMeterVisibilitySystem>(registry);
  AddSystem<InputSpeedMeterPositionAndScaleSystem>(registry);
  AddSystem<LagIconPositionAndScaleSystem>(registry);
  AddSystem<PlayerVisualFakePositionInputSystem>(registry);
  AddSystem<TapToMoveHintVisualSystem>(registry);
  AddSystem<StrokeHapticFeedbackSystem>(registry);

  AddSystem<SwipeVisualSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<SwipeVisualSystem>(build.Contexts, ThrottleOf(build));
  });
  AddSystem<SwipeColorVisualSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<SwipeColorVisualSystem>(build.Contexts, build.Config, ThrottleOf(build));
  });
  AddSystem<LagIconVisibilitySystem>(registry, [](MatchBuild& build) {
    return std::make_shared<LagIconVisibilitySystem>(build.Contexts,
                                                     build.Services.Get<match::GameplayClient>(),
                                                     build.Services.Get<match::IGameplayAnalytics>());
  });
  AddSystem<PlayerVisualInputPositionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerVisualInputPositionSystem>(build.Contexts,
                                                             build.Services.Find<match::ICourtView>());
  });
  AddSystem<SwipeCalibrationSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<SwipeCalibrationSystem>(build.Contexts,
                                                    build.Services.Get<match::SwipeTimeGameplayParameters>());
  });
}

}  // namespace presentation
