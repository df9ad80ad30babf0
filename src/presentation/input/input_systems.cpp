#include "presentation/input/input_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/input/input_throttle.h"
#include "presentation/input/swipe_visual_systems.h"

namespace presentation {

namespace {

const match::FeatureOrder kFeatures[] = {
    {"SwipeVisualSystems",
     "Swipe Visual Systems",
     {"SwipeBarVisualSystems", "SwipeColorVisualSystem", "LateSwipeVisualSystem", "SwipeEnableVisualSystem"}},
};

// Who plays by script has no finger to show.
std::shared_ptr<InputThrottle> ThrottleOf(const match::MatchBuild& build) {
  auto throttle = build.Services.Find<InputThrottle>();
  return throttle ? throttle : std::make_shared<InputThrottle>();
}

}  // namespace

void RegisterInputSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  RegisterFeatures(registry, kFeatures);
  registry.Add("SwipeVisualSystem", [](match::MatchBuild& build) {
    return std::make_shared<SwipeVisualSystem>(build.Contexts, ThrottleOf(build));
  });
  registry.Add("SwipeColorVisualSystem", [](match::MatchBuild& build) {
    return std::make_shared<SwipeColorVisualSystem>(build.Contexts, build.Config, ThrottleOf(build));
  });
  AddSystem<LateSwipeVisualSystem>(registry, "LateSwipeVisualSystem");
  AddSystem<SwipeEnableVisualSystem>(registry, "SwipeEnableVisualSystem");
  AddSystem<TouchFeedbackVisibilitySystem>(registry, "TouchFeedbackVisibilitySystem");
}

}  // namespace presentation
