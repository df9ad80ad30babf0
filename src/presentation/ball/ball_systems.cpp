#include "presentation/ball/ball_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace presentation {

namespace {

const match::FeatureOrder kFeatures[] = {
    {"BallVisualSystems", "Ball Visual Systems", {"NetClothEnableSystem", "BallDisableTrailSystem"}},
    {"BallPhysicsVisualSystems",
     "Ball Physics Visual Systems",
     {"BallPhysicsEnableSystem", "BallPhysicsDisableSystem"}},
};

}  // namespace

void RegisterBallSystems(match::SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(registry, RegisterBallMovementVisualSystem, RegisterBallPhysicsSystems,
                   RegisterBallShadeSystem, RegisterBallTrailSystems, RegisterBallWarpSystems,
                   RegisterTrajectoryDrawSystems);
}

}  // namespace presentation
