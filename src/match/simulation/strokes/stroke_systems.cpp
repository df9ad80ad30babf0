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
#include "match/simulation/systems/match_build.h"

namespace match {

void RegisterStrokeSystems(SystemRegistry& registry) {
  registry.Add("StrokeInfoCleanUpSystem", [](MatchBuild& build) {
    return std::make_shared<StrokeInfoCleanUpSystem>(build.Contexts.game);
  });
  registry.Add("CreateStrokeInfoFromAimSystem", [](MatchBuild& build) {
    return std::make_shared<CreateStrokeInfoFromAimSystem>(build.Contexts);
  });
  registry.Add("CreateStrokeInfoFromStrokeSystem", [](MatchBuild& build) {
    return build.StrokesAreComputed ? nullptr
                                    : std::make_shared<CreateStrokeInfoFromStrokeSystem>(build.Contexts);
  });
  registry.Add("ComputeTargetPositionSystem", [](MatchBuild& build) {
    return std::make_shared<ComputeTargetPositionSystem>(build.Contexts, build.Config);
  });
  registry.Add("FillAimWithStrokeInfoSystem", [](MatchBuild& build) {
    return std::make_shared<FillAimWithStrokeInfoSystem>(build.Contexts.game);
  });
  registry.Add("StrokeOverrideSystem",
               [](MatchBuild& build) { return std::make_shared<StrokeOverrideSystem>(build.Contexts); });
  registry.Add("StrokingStateSystem", [](MatchBuild& build) {
    return std::make_shared<StrokingStateSystem>(build.Contexts, build.Config);
  });
  registry.Add("PlayerStrokeFailSystem",
               [](MatchBuild& build) { return std::make_shared<PlayerStrokeFailSystem>(build.Contexts); });
  registry.Add("UnlockPlayerMovementSystem", [](MatchBuild& build) {
    return std::make_shared<UnlockPlayerMovementSystem>(build.Contexts);
  });
}

}  // namespace match
