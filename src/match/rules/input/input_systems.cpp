#include "match/rules/input/input_systems.h"

#include "match/rules/input/aim_systems.h"
#include "match/rules/input/automatic_input_systems.h"
#include "match/rules/input/ball_score_systems.h"
#include "match/rules/input/cleanup_systems.h"
#include "match/rules/input/i_court_view.h"
#include "match/rules/input/input_handler_system.h"
#include "match/rules/input/player_input_creator_systems.h"
#include "match/rules/input/player_move_input_creator_system.h"
#include "match/rules/input/player_move_input_sanitizer_system.h"
#include "match/rules/input/polar_gaussian_stroke_schedule_system.h"
#include "match/rules/input/saved_stroke_systems.h"
#include "match/rules/input/stroke_analytics.h"
#include "match/rules/input/stroke_input_systems.h"
#include "match/rules/input/stroke_power_dump_system.h"
#include "match/rules/input/swipe_time_to_land_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

const FeatureOrder kFeatures[] = {
    {"PlayerInputSystems",
     "Player Input Systems",
     {"InputHandlerSystem", "AimSystems", "StrokeInfoCleanUpSystem", "CreateStrokeInfoFromAimSystem",
      "ComputeStrokeSystems", "FillAimWithStrokeInfoSystem", "StrokeScheduleSystems",
      "StrokePowerDumpDebugVisualSystem", "PlayerInputCreateSystems", "PlayerMoveInputSanitizerSystem"}},
    {"AimSystems", "Aim Systems", {"StartAimSystem", "SwipeAimSystem"}},
    {"StrokeScheduleSystems",
     "Stroke Schedule Systems",
     {"SavedStrokeInputCleanupSystem", "CreateSavedStrokeInputSystem"}},
    {"PlayerInputCreateSystems",
     "Player Input Create Systems",
     {"StrokeInputCreatorSystem", "PlayerThrowInputCreatorSystem", "ReceiveBallInputCreateSystem",
      "PlayerMoveInputCreatorSystem", "TimeToOpponentStrikeInputCreatorSystem", "NoStrokeInputCreatorSystem",
      "RallyIdentifierInputSystem"}},
};

template <class System>
void AddReporting(SystemRegistry& registry) {
  AddSystem<System>(registry, [](MatchBuild& build) {
    return std::make_shared<System>(build.Contexts, build.RemoteConfig,
                                    build.Services.Find<IStrokeAnalytics>());
  });
}

// These need a player who touches a picture; without one they are left out.
void RegisterTouchSystems(SystemRegistry& registry) {
  AddSystem<InputHandlerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto source = build.Services.Find<ISwipeSource>();
    return source ? std::make_shared<InputHandlerSystem>(build.Contexts, std::move(source)) : nullptr;
  });
  AddSystem<SwipeAimSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto view = build.Services.Find<ICourtView>();
    return view ? std::make_shared<SwipeAimSystem>(build.Contexts, build.Config, std::move(view)) : nullptr;
  });
  AddSystem<PlayerMoveInputCreatorSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    auto view = build.Services.Find<ICourtView>();
    if (!view) return nullptr;
    return std::make_shared<PlayerMoveInputCreatorSystem>(build.Contexts, std::move(view),
                                                          build.Services.Find<IMoveStick>());
  });
  AddSystem<StrokePowerDumpDebugVisualSystem>(
      registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
        auto label = build.Services.Find<IPowerDumpDebugLabel>();
        if (!label) return nullptr;
        return std::make_shared<StrokePowerDumpDebugVisualSystem>(build.Contexts, build.Config,
                                                                  build.RemoteConfig, std::move(label));
      });
}

}  // namespace

void RegisterInputSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  RegisterTouchSystems(registry);

  // Strokes
  AddSystem<StartAimSystem>(registry);
  AddSystem<SwipeTimeToLandSystem>(registry);
  AddSystem<StrokePowerDumpSystem>(registry);
  AddSystem<PolarGaussianStrokeScheduleSystem>(registry);
  AddSystem<SavedStrokeInputCleanupSystem>(registry);
  AddSystem<CreateSavedStrokeInputSystem>(registry);
  AddSystem<StrokeInputTimeoutCreateSystem>(registry);
  AddReporting<StrokeInputCreatorSystem>(registry);
  AddReporting<NoStrokeInputCreatorSystem>(registry);
  AddSystem<BallScoreSystem>(registry);
  AddSystem<BallScoreOverrideSystem>(registry);
  AddSystem<BallScoreStringBufferSystem>(registry);

  // Other inputs
  AddSystem<PlayerThrowInputCreatorSystem>(registry);
  AddSystem<ReceiveBallInputCreateSystem>(registry);
  AddSystem<RallyIdentifierInputSystem>(registry);
  AddSystem<PlayerMoveInputSanitizerSystem>(registry);
  AddSystem<NoStrokeCreateOnTimeoutSystem>(registry);
  AddSystem<ReceivePositionCreateOnTimeoutSystem>(registry);

  // The step's end
  AddSystem<AimCleanupSystem>(registry);
  AddSystem<StrokeInputTimeoutCleanupSystem>(registry);
  AddSystem<StrokeCollisionHolderCleanupSystem>(registry);
  AddSystem<SwipeCleanupSystem>(registry);
  AddSystem<InputCleanupSystem>(registry);
}

}  // namespace match
