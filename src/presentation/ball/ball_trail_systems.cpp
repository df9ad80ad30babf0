#include "engine/core/scene_object.h"
#include "engine/render/particles.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/game_effects_visual_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/components/trajectory_visual_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/netcode/client/receive_position_wait_timer.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/trajectory_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
constexpr float kSlowest = 0.5f, kMachineShotSpeed = 50;  // metres a second

// A slow ball, one in the hand and one that touched the net leave no trail.
class BallDisableTrailSystem : public ecs::IExecuteSystem {
 public:
  explicit BallDisableTrailSystem(match::Contexts& contexts)
      : _resting(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallVisual).NoneOf(G::FlightState))),
        _flying(contexts.game.GetGroup(
            G::AllOf(G::Ball, G::BallVisual, G::FlightState, G::WarpedParametricTime))) {}

  void Execute() override {
    for (GameEntity& ball : _resting) ball.ballVisual().Visual->ClearTrails();
    for (GameEntity& ball : _flying) {
      const auto& trajectory = ball.flightState().Trajectory();
      const float time = ball.warpedParametricTime().ParametricTime;
      if (trajectory.VelocityAtTime(time).Magnitude() < kSlowest ||
          (trajectory.IsLet() && time >= trajectory.CrossNetTime()))
        ball.ballVisual().Visual->ClearTrails();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _resting, _flying;
};

// Starts a new trail with each stroke, and shows in it how hard the ball was hit.
class BallStrokeCollisionVisualTrailSystem : public ecs::IExecuteSystem {
 public:
  // `timer` measures how long the opponent's reply takes to arrive. It may be null.
  BallStrokeCollisionVisualTrailSystem(match::Contexts& contexts,
                                       std::shared_ptr<match::ReceivePositionWaitTimer> timer)
      : _contexts(contexts),
        _collisions(contexts.game.GetGroup(G::StrokeCollision)),
        _previews(contexts.game.GetGroup(G::AllOf(G::TrajectoryVisual, G::Visible))),
        _timer(std::move(timer)) {}

  void Execute() override {
    for (const GameEntity& entity : _collisions) {
      const auto& collision = entity.strokeCollision();
      for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(collision.BallId)) {
        if (!ball.hasBallVisual() || !ball.hasFlightState()) continue;
        for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(collision.PlayerId)) {
          if (!player.hasStroking()) continue;
          ball.ballVisual().Visual->SetTrailForce(
              BallVisual::MapTrailForce(player.stroking().InitialVelocity,
                                        player.gameplayAttributes().CharacterAttributes->MaxShotSpeed(),
                                        ball.flightState().BallPower() * _contexts.game.timeScale().Factor));
          if (player.isLocalPlayer() && _timer) _timer->StartTimer();
          for (GameEntity& preview : _previews) preview.trajectoryVisual().Visual->PlayFadeAnimation();
        }
      }
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _collisions, _previews;
  const std::shared_ptr<match::ReceivePositionWaitTimer> _timer;
};

// Racket and ball throw sparks where they meet.
class BallStrokeContactVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit BallStrokeContactVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(
            G::AllOf(G::BallVisual, G::InGame, G::FlightState, G::Owner, G::WarpedParametricTime))) {}

  // The sparks fly in the step in which the shown ball turns round.
  void Execute() override {
    for (const GameEntity& ball : _balls) {
      if (ball.warpedParametricTime().ParametricTime > 0) continue;
      for (const GameEntity& player : _contexts.game.GetEntitiesWithStroking(ball.owner().Id))
        if (player.clock().Tick >= player.stroking().CollisionTick) PlaySpark(ball, player.stroking());
    }
  }

 private:
  void PlaySpark(const GameEntity& ball, const match::StrokingComponent& stroke) {
    const match::StrokeType type = stroke.StrokeType;
    for (GameEntity& entity : _contexts.game.GetEntitiesWithGameEffectsVisual(stroke.OwnerId)) {
      const auto& effects = entity.gameEffectsVisual();
      const auto spark = IsSuperStrong(type) ? effects.HitSuperStrongParticleSystem
                         : IsStrong(type)    ? effects.HitStrongParticleSystem
                         : IsMedium(type)    ? effects.HitMediumParticleSystem
                         : IsWeak(type)      ? effects.HitWeakParticleSystem
                                             : nullptr;
      if (!spark) continue;
      spark->GetTransform().SetPosition(ball.flightState().Trajectory().PositionAtTime(0));
      spark->GetObject().SetActive(true);
      spark->Play();
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls;
};

// Starts a new trail with each ball that a machine throws.
class BallMachineVisualTrailSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineVisualTrailSystem(match::Contexts& contexts)
      : _launches(contexts.game.GetGroup(G::BallMachineLaunch)),
        _balls(contexts.game.GetGroup(G::AllOf(G::BallVisual, G::FlightState))) {}

  void Execute() override {
    if (_launches.IsEmpty()) return;
    for (GameEntity& ball : _balls) {
      ball.ballVisual().Visual->ClearTrails();
      // The ball still lies where the last one landed. The way from there mustn't be part of the trail.
      ball.ballVisual().SetPosition(ball.flightState().Trajectory().PositionAtTime(0));
      ball.ballVisual().Visual->SetTrailForce(BallVisual::MapTrailForce(
          ball.flightState().InitialVelocity(), kMachineShotSpeed, ball.flightState().BallPower()));
    }
  }

 private:
  const ecs::Group<match::GameEntity> _launches, _balls;
};

}  // namespace

void RegisterBallTrailSystems(match::SystemRegistry& registry) {
  match::AddSystems<BallDisableTrailSystem, BallStrokeContactVisualSystem, BallMachineVisualTrailSystem>(
      registry);
  match::AddSystem<BallStrokeCollisionVisualTrailSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<BallStrokeCollisionVisualTrailSystem>(
        build.Contexts, build.Services.Find<match::ReceivePositionWaitTimer>());
  });
}

}  // namespace presentation
