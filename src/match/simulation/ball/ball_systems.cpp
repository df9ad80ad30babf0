#include "match/simulation/ball/ball_systems.h"

#include "match/model/contexts.h"
#include "match/simulation/ball/ball_parametric_movement_system.h"
#include "match/simulation/ball/ball_serving_cleanup_system.h"
#include "match/simulation/ball/ball_stroke_collision_cleanup_system.h"
#include "match/simulation/ball/ball_stroke_create_collision_system.h"
#include "match/simulation/ball/ball_stroke_system.h"
#include "match/simulation/ball/ball_throw_state_create_system.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RegisterBallSystems(SystemRegistry& registry) {
  AddSystem<BallParametricMovementSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallParametricMovementSystem>(build.Contexts);
  });
  AddSystem<BallThrowStateCreateSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallThrowStateCreateSystem>(build.Contexts, build.Config);
  });
  AddSystem<BallServingCleanupSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallServingCleanupSystem>(build.Contexts.game);
  });
  AddSystem<BallStrokeCollisionCleanupSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeCollisionCleanupSystem>(build.Contexts.game);
  });
  AddSystem<BallStrokeCreateCollisionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeCreateCollisionSystem>(build.Contexts.game);
  });
  AddSystem<BallStrokeSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
