#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/throw_animation_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;

// Places the shown ball each frame: in a hand, tossed, in flight, or rolling as a physics body.
class BallMovementVisualSystem : public ecs::IExecuteSystem {
 public:
  BallMovementVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _flying(contexts.game.GetGroup(
            G::AllOf(G::BallVisual, G::BallPhysics, G::FlightState, G::WarpedParametricTime)
                .NoneOf(G::Physics, G::Serving, G::MinigameNoStroke))),
        _thrown(contexts.game.GetGroup(
            G::AllOf(G::BallVisual, G::BallPhysics, G::FlightState, G::WarpedParametricTime, G::Serving))),
        _notFlying(contexts.game.GetGroup(
            G::AllOf(G::BallVisual, G::BallPhysics).NoneOf(G::FlightState, G::Physics))),
        _beforeThrow(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Server)
                                                .NoneOf(G::Serving, G::Stroking, G::ServeBounceAnimation))),
        _bouncing(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Clock, G::ServeBounceAnimation))),
        _beforeToss(contexts.game.GetGroup(
            G::AllOf(G::CharacterVisual, G::Server, G::Serving).NoneOf(G::Stroking, G::ThrowAnimation))),
        _tossing(contexts.game.GetGroup(G::AllOf(G::Clock, G::ThrowAnimation))),
        _physics(contexts.game.GetGroup(G::AllOf(G::BallVisual, G::BallPhysics, G::Physics))) {}

  void Execute() override {
    PlaceInHand();
    PlaceTossed();
    PlaceFlying();
    PlacePhysics();
  }

 private:
  void PlaceInHand() {
    for (GameEntity& ball : _notFlying) {
      BallVisual& visual = *ball.ballVisual().Visual;
      visual.GetObject().SetActive(!ball.isInvisible());
      visual.SetBombActive(ball.isBomb() && !ball.isInvisible());
      for (GameEntity& server : _beforeThrow)
        ball.ballVisual().SetPosition(server.characterVisual().Visual->GetBallSlotOnHand());
      for (GameEntity& server : _bouncing) PlaceBounced(ball, server);
      visual.ToggleBlobShadow(false);
    }
  }

  void PlaceBounced(GameEntity& ball, GameEntity& server) {
    const auto& bounce = server.serveBounceAnimation();
    const int32_t tick = server.clock().Tick;
    const CharacterGameplayVisual& character = *server.characterVisual().Visual;
    const Vector3 hand = character.GetBallSlotOnHand(), leave = character.GetBounceLeaveContact();
    const Vector3 ground{leave.x, 0, leave.z};

    Vector3 position = hand;
    if (tick >= bounce.StartTick && tick < bounce.LeaveHandTick) {
      const int32_t middle = bounce.StartTick + (bounce.LeaveHandTick - bounce.StartTick) / 2;
      position = Lerp(hand, leave, Share(tick, middle, bounce.LeaveHandTick));
    }
    if (tick >= bounce.LeaveHandTick && tick <= bounce.BackToHandTick)
      position = Lerp(hand, ground, Share(tick, bounce.LeaveHandTick, bounce.BackToHandTick));
    if (tick > bounce.BackToHandTick && tick <= bounce.EndTick) {
      const int32_t back =
          bounce.BackToHandTick + core::TruncToInt32(0.6f * float(bounce.EndTick - bounce.BackToHandTick));
      position =
          Lerp(ground, hand, back > bounce.BackToHandTick ? Share(tick, bounce.BackToHandTick, back) : 1);
    }
    ball.ballVisual().SetPosition(position);
  }

  void PlaceTossed() {
    for (GameEntity& ball : _thrown) {
      if (ball.hasStrokeCollision()) {  // struck in this step
        PlaceInFlight(ball);
        continue;
      }
      for (GameEntity& server : _beforeToss)
        ball.ballVisual().SetPosition(server.characterVisual().Visual->GetBallSlotOnHand());
      for (GameEntity& server : _tossing) {
        const auto& toss = server.throwAnimation();
        const float share = Share(server.clock().Tick, toss.StartTick, toss.ExpectedStrokeCollisionTick);
        ball.ballVisual().SetPosition(toss.Cubic->Get(std::min(share, 1.f)));
      }
    }
  }

  void PlaceFlying() {
    for (GameEntity& ball : _flying) PlaceInFlight(ball);
  }

  void PlaceInFlight(GameEntity& ball) {
    BallVisual& visual = *ball.ballVisual().Visual;
    visual.GetObject().SetActive(!ball.isInvisible());
    ball.ballVisual().SetPosition(
        ShownPosition(ball, ShownFlightTime(ball, _contexts), _config->Parameters.BallRadius()));
    visual.ToggleBlobShadow(true);
  }

  void PlacePhysics() {
    const float share = core::Clamp01(NormalizedTimeBetweenFixedFrames());
    for (GameEntity& ball : _physics) {
      const BallPhysics& body = *ball.ballPhysics().Value;
      ball.ballVisual().SetPosition(Lerp(body.LastPosition(), body.RigidBodyPosition(), share));
    }
  }

  float NormalizedTimeBetweenFixedFrames() const {
    return float(core::Time::Now() - core::Time::FixedNow()) / _contexts.time.FixedStep;
  }

  // Returns how far this frame is on the way between two ticks: 0 at `from`, 1 at `to`.
  float Share(int32_t tick, double from, double to) const {
    return float((tick - from + NormalizedTimeBetweenFixedFrames()) / (to - from));
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _flying, _thrown, _notFlying, _beforeThrow, _bouncing, _beforeToss,
      _tossing, _physics;
};

}  // namespace

void RegisterBallMovementVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<BallMovementVisualSystem>(registry);
}

}  // namespace presentation
