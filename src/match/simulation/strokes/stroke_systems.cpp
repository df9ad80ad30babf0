#include "match/simulation/strokes/stroke_systems.h"

#include "match/model/contexts.h"
#include "match/simulation/strokes/compute_target_position_system.h"
#include "match/simulation/strokes/create_stroke_info_from_aim_system.h"
#include "match/simulation/strokes/create_stroke_info_from_stroke_system.h"
#include "match/simulation/strokes/fill_aim_with_stroke_info_system.h"
#include "match/simulation/strokes/player_stroke_fail_system.h"
#include "match/simulation/strokes/stroke_info_clean_up_system.h"
#include "match/simulation/strokes/stroke_override_system.h"
#include "match/simulation/strokes/stroking_state_system.h"
#include "match/simulation/strokes/unlock_player_movement_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterStrokeSystems(SystemRegistry& registry) {
  AddSystem<StrokeInfoCleanUpSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StrokeInfoCleanUpSystem>(build.Contexts.game);
  });
  AddSystem<CreateStrokeInfoFromAimSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<CreateStrokeInfoFromAimSystem>(build.Contexts);
  });
  AddSystem<CreateStrokeInfoFromStrokeSystem>(registry, [](MatchBuild& build) {
    return build.StrokesAreComputed ? nullptr
                                    : std::make_shared<CreateStrokeInfoFromStrokeSystem>(build.Contexts);
  });
  AddSystem<ComputeTargetPositionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ComputeTargetPositionSystem>(build.Contexts, build.Config);
  });
  AddSystem<FillAimWithStrokeInfoSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<FillAimWithStrokeInfoSystem>(build.Contexts.game);
  });
  AddSystem<StrokeOverrideSystem>(
      registry, [](MatchBuild& build) { return std::make_shared<StrokeOverrideSystem>(build.Contexts); });
  AddSystem<StrokingStateSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<StrokingStateSystem>(build.Contexts, build.Config);
  });
  AddSystem<PlayerStrokeFailSystem>(
      registry, [](MatchBuild& build) { return std::make_shared<PlayerStrokeFailSystem>(build.Contexts); });
  AddSystem<UnlockPlayerMovementSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<UnlockPlayerMovementSystem>(build.Contexts);
  });
}

}  // namespace match
