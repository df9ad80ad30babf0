#include "match/rules/input/input_systems.h"

#include "match/rules/input/automatic_input_systems.h"
#include "match/rules/input/ball_score_systems.h"
#include "match/rules/input/cleanup_systems.h"
#include "match/rules/input/player_move_input_sanitizer_system.h"
#include "match/rules/input/polar_gaussian_stroke_schedule_system.h"
#include "match/rules/input/stroke_power_dump_system.h"
#include "match/rules/input/swipe_time_to_land_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

template <class System>
void AddConfigured(SystemRegistry& registry, SystemId id) {
  registry.Add(id, [](MatchBuild& build) {
    return std::make_shared<System>(build.Contexts, build.Config, build.RemoteConfig);
  });
}

}  // namespace

void RegisterInputSystems(SystemRegistry& registry) {
  // Strokes
  AddConfigured<SwipeTimeToLandSystem>(registry, "SwipeTimeToLandSystem");
  AddConfigured<StrokePowerDumpSystem>(registry, "StrokePowerDumpSystem");
  AddSystem<PolarGaussianStrokeScheduleSystem>(registry, "PolarGaussianStrokeScheduleSystem");
  AddSystem<BallScoreSystem>(registry, "BallScoreSystem");
  AddSystem<BallScoreOverrideSystem>(registry, "BallScoreOverrideSystem");
  AddSystem<BallScoreStringBufferSystem>(registry, "BallScoreStringBufferSystem");

  // Moves
  AddSystem<PlayerMoveInputSanitizerSystem>(registry, "PlayerMoveInputSanitizerSystem");

  // The server's own inputs
  AddSystem<NoStrokeCreateOnTimeoutSystem>(registry, "NoStrokeCreateOnTimeoutSystem");
  AddSystem<ReceivePositionCreateOnTimeoutSystem>(registry, "ReceivePositionCreateOnTimeoutSystem");

  // The step's end
  AddSystem<AimCleanupSystem>(registry, "AimCleanupSystem");
  AddSystem<StrokeInputTimeoutCleanupSystem>(registry, "StrokeInputTimeoutCleanupSystem");
  AddSystem<StrokeCollisionHolderCleanupSystem>(registry, "StrokeCollisionHolderCleanupSystem");
  AddSystem<SwipeCleanupSystem>(registry, "SwipeCleanupSystem");
  AddSystem<InputCleanupSystem>(registry, "InputCleanupSystem");
}

}  // namespace match
