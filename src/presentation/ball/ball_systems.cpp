#include "presentation/ball/ball_systems.h"

#include "match/netcode/client/receive_position_wait_timer.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/ball/ball_movement_visual_system.h"
#include "presentation/ball/ball_physics_systems.h"
#include "presentation/ball/ball_shade_system.h"
#include "presentation/ball/ball_trail_systems.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/ball/trajectory_draw_systems.h"

namespace presentation {

namespace {

const match::FeatureOrder kFeatures[] = {
    {"BallVisualSystems",
     "Ball Visual Systems",
     {"NetClothEnableSystem", "NetHitVisualSystem", "BallDisableTrailSystem"}},
    {"BallPhysicsVisualSystems",
     "Ball Physics Visual Systems",
     {"BallPhysicsEnableSystem", "BallPhysicsDisableSystem"}},
};

}  // namespace

void RegisterBallSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  RegisterFeatures(registry, kFeatures);
  AddSystem<BallMovementVisualSystem>(registry);
  AddSystem<BallWarpParametricTimeSystem>(registry);
  AddSystem<PracticeBallWarpParametricTimeSystem>(registry);
  AddSystem<BallWarpResetSystem>(registry);
  AddSystem<BallEstimateStrokeContactResetSystem>(registry);
  AddSystem<BallDisableTrailSystem>(registry);
  AddSystem<BallStrokeContactVisualSystem>(registry);
  AddSystem<BallMachineVisualTrailSystem>(registry);
  AddSystem<BallStrokeCollisionVisualTrailSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<BallStrokeCollisionVisualTrailSystem>(
        build.Contexts, build.Services.Find<match::ReceivePositionWaitTimer>());
  });
  AddSystem<BallPhysicsEnableSystem>(registry);
  AddSystem<BallPhysicsDisableSystem>(registry);
  AddSystem<BallShadeSystem>(registry);
  AddSystem<SwipeColorToTrajectorySystem>(registry);
  AddSystem<TrajectoryDrawSystem>(registry);
}

}  // namespace presentation
