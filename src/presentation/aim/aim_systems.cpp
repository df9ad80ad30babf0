#include "presentation/aim/aim_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/aim/aim_position_systems.h"
#include "presentation/aim/aim_size_systems.h"
#include "presentation/aim/error_projection_systems.h"
#include "presentation/aim/exclamation_mark.h"
#include "presentation/aim/game_hints_visual_system.h"
#include "presentation/aim/lucky_score_circle_visual_system.h"
#include "presentation/aim/net_hit_visual_system.h"
#include "presentation/input/input_throttle.h"

namespace presentation {

void RegisterAimSystems(match::SystemRegistry& registry) {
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

  using match::AddSystem;
  AddSystem<LocalPlayerTrajectoryTargetVisualStrokePositionSystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetVisualFeetPositionSystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetVisibilitySystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetNetStrokingVisualSizeSystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetNetPendingStrokeVisualSizeSystem>(registry);
  AddSystem<LocalPlayerRandomPolarNetInboundsSystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetNetPositionSystem>(registry);
  AddSystem<LocalPlayerErrorVisualTargetPositionSystem>(registry);
  AddSystem<RemotePlayerTrajectoryTargetVisualPositionSystem>(registry);
  AddSystem<RemotePlayerTrajectoryTargetVisualSizeSystem>(registry);
  AddSystem<RemotePlayerTrajectoryTargetVisibilitySystem>(registry);
  AddSystem<LuckyScoreCircleVisualSystem>(registry);
  AddSystem<NetHitVisualSystem>(registry);
  AddSystem<ExclamationMarkVisibilitySystem>(registry);
  AddSystem<ExclamationMarkPositionSystem>(registry);
  AddSystem<GameHintsVisualSystem>(registry);
  AddSystem<LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<LocalPlayerTrajectoryTargetNetAimingVisualSizeSystem>(
        build.Contexts, build.Config, ThrottleOf(build));
  });
}

}  // namespace presentation
