#include "match/simulation/ball/ball_systems.h"

#include "match/model/contexts.h"
#include "match/simulation/ball/ball_parametric_movement_system.h"
#include "match/simulation/ball/ball_serving_cleanup_system.h"
#include "match/simulation/ball/ball_stroke_collision_cleanup_system.h"
#include "match/simulation/ball/ball_stroke_create_collision_system.h"
#include "match/simulation/ball/ball_stroke_system.h"
#include "match/simulation/ball/ball_throw_state_create_system.h"
#include "match/simulation/systems/match_build.h"

namespace match {

void RegisterBallSystems(SystemRegistry& registry) {
  registry.Add("BallParametricMovementSystem", [](MatchBuild& build) {
    return std::make_shared<BallParametricMovementSystem>(build.Contexts);
  });
  registry.Add("BallThrowStateCreateSystem", [](MatchBuild& build) {
    return std::make_shared<BallThrowStateCreateSystem>(build.Contexts, build.Config);
  });
  registry.Add("BallServingCleanupSystem", [](MatchBuild& build) {
    return std::make_shared<BallServingCleanupSystem>(build.Contexts.game);
  });
  registry.Add("BallStrokeCollisionCleanupSystem", [](MatchBuild& build) {
    return std::make_shared<BallStrokeCollisionCleanupSystem>(build.Contexts.game);
  });
  registry.Add("BallStrokeCreateCollisionSystem", [](MatchBuild& build) {
    return std::make_shared<BallStrokeCreateCollisionSystem>(build.Contexts.game);
  });
  registry.Add("BallStrokeSystem", [](MatchBuild& build) {
    return std::make_shared<BallStrokeSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
