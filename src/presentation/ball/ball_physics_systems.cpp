#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_warp_systems.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// A ball that leaves the court becomes a physics body that bounces off the arena, until the next point. Runs
// after the ball's time is warped: before that, a ball just struck has the time of its last flight.
class BallPhysicsEnableSystem : public ecs::IExecuteSystem {
 public:
  BallPhysicsEnableSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _balls(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime, G::BallVisual, G::BallPhysics)
                .NoneOf(G::Physics))),
        _receivers(contexts.game.GetGroup(G::AllOf(G::Player, G::Receiver))),
        _rules(contexts.gameState.GetGroup(S::Rules)) {}

  void Execute() override {
    for (GameEntity& ball : _balls) {
      if (!ball.isMinigameNoStroke() && (_receivers.IsEmpty() || !LeavesCourt(ball))) continue;
      // The ball goes on at the speed at which it was shown, which is higher than its trajectory says.
      const auto& shown = ball.warpedParametricTime();
      const float pace = (shown.NextFrameParametricTime - shown.ParametricTime) / _contexts.time.FixedStep;
      ball.isPhysics(true);
      ball.ballPhysics().Value->EnablePhysics(
          ShownPosition(ball, shown.ParametricTime, _config->Parameters.BallRadius()),
          ball.flightState().Trajectory().VelocityAtTime(shown.ParametricTime) * pace);
    }
  }

 private:
  bool LeavesCourt(const GameEntity& ball) const {
    const auto& trajectory = ball.flightState().Trajectory();
    const auto& time = ball.warpedParametricTime();
    for (const GameStateEntity& state : _rules) {
      const core::Rect& limits = state.rules().Rules->GetCourtLimits();
      for (const float at : {time.ParametricTime, time.NextFrameParametricTime}) {
        const core::Vector3 position = trajectory.PositionAtTime(at);
        if (!limits.Contains({position.x, position.z})) return true;
      }
    }
    return false;
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _balls, _receivers;
  const ecs::Group<match::GameStateEntity> _rules;
};

class BallPhysicsDisableSystem : public ecs::IExecuteSystem {
 public:
  explicit BallPhysicsDisableSystem(match::Contexts& contexts)
      : _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallPhysics, G::Physics).NoneOf(G::InGame))),
        _starts(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))) {}

  void Execute() override {
    if (_starts.IsEmpty()) return;
    for (GameEntity& ball : _balls) {
      ball.isPhysics(false);
      ball.ballPhysics().Value->DisablePhysics();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _balls;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace

void RegisterBallPhysicsSystems(match::SystemRegistry& registry) {
  match::AddSystems<BallPhysicsEnableSystem, BallPhysicsDisableSystem>(registry);
}

}  // namespace presentation
