#include "engine/core/event.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/serve_bounce_animation_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/aim/net_hit_visual_system.h"
#include "presentation/audio/collision_surface_type.h"
#include "presentation/audio/sound_requests.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Requests a sound when the shown ball bounces or meets the net, or hits something while physics moves it.
class BallSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit BallSoundRequestSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _flying(contexts.game.GetGroup(
            G::AllOf(G::FlightState, G::BallVisual, G::WarpedParametricTime).NoneOf(G::Physics))),
        _inHand(contexts.game.GetGroup(G::BallVisual.NoneOf(G::FlightState, G::Physics))),
        _waiting(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Clock, G::ServeBounceAnimation))),
        _terrains(contexts.gameState.GetGroup(match::GameStateMatcher::CourtTerrain)) {
    for (const GameEntity& ball : contexts.game.GetGroup(G::BallVisual))
      _hits.push_back(ball.ballVisual().Visual->BallHitEvent.Add(
          [this](core::SceneObject& object, float speed, std::string_view tag) {
            OnBallHit(object, speed, tag);
          }));
  }

  void Execute() override {
    for (const GameEntity& ball : _flying) {
      if (!ball.hasServing()) Bounce(ball);
      MeetNet(ball);
    }
    for (const GameEntity& server : _waiting)
      for (const GameEntity& ball : _inHand) BounceByHand(ball, server);
  }

 private:
  void Bounce(const GameEntity& ball) const {
    const auto& trajectory = ball.flightState().Trajectory();
    const auto& shown = ball.warpedParametricTime();
    const auto bounces = trajectory.BouncesTillTime(shown.ParametricTime);
    if (trajectory.BouncesTillTime(shown.LastFrameParametricTime) >= bounces) return;
    // The speed at which the ball is shown when it meets the ground.
    const float before = trajectory.TimeTillNthBounce(bounces) - 0.001f;
    const float pace = (shown.ParametricTime - shown.LastFrameParametricTime) / _contexts.time.FixedStep;
    ball.ballVisual().Visual->TriggerBounceSound(std::abs(trajectory.VelocityAtTime(before).y) * pace);
  }

  // The player who serves bounces the ball while waiting.
  void BounceByHand(const GameEntity& ball, const GameEntity& server) const {
    const auto& bounce = server.serveBounceAnimation();
    if (server.clock().Tick != bounce.BackToHandTick + 1) return;
    const float seconds = float(bounce.BackToHandTick - bounce.LeaveHandTick) * _contexts.time.FixedStep;
    ball.ballVisual().Visual->TriggerBounceSound(server.characterVisual().Visual->GetBallSlotOnHand().y /
                                                 seconds);
  }

  void MeetNet(const GameEntity& ball) const {
    if (!HasJustMetNet(ball)) return;
    const auto& flight = ball.flightState();
    const auto& trajectory = flight.Trajectory();
    const core::Vector3 velocity = trajectory.VelocityAtTime(trajectory.CrossNetTime());
    const core::Vector3 normal =
        flight.IsLet() ? trajectory.GetCollision()->Hit.normal : core::Vector3{0, 0, 1};
    CreateSoundRequest(_contexts.game, match::SoundEventType::BallHit, &ball.ballVisual().Visual->GetObject())
        .AddFloatIntParameter(
            std::abs(Dot(velocity, normal)),
            int32_t(flight.IsLet() ? CollisionSurfaceType::NetStripe : CollisionSurfaceType::Net));
  }

  void OnBallHit(core::SceneObject& ball, float speed, std::string_view tag) const {
    const CollisionSurfaceType surface =
        tag == "Ground" ? GetSurfaceFromTerrain(_terrains.Single().courtTerrain().Properties->Type)
                        : GetSurfaceType(tag);
    CreateSoundRequest(_contexts.game, match::SoundEventType::BallHit, &ball)
        .AddFloatIntParameter(speed, int32_t(surface));
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _flying, _inHand, _waiting;
  const ecs::Group<match::GameStateEntity> _terrains;
  std::vector<core::Connection> _hits;
};

}  // namespace

void RegisterBallSoundRequestSystem(match::SystemRegistry& registry) {
  match::AddSystem<BallSoundRequestSystem>(registry);
}

}  // namespace presentation
