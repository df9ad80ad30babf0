/*
 * Keeps the preview line of a stroke in step with the player's aim, once per Execute. The drawing
 * system looks for stroke input of the local players, computes the flight from the aim and the
 * ball's contact point, and hands sampled points to the visual; without a usable aim it lets the
 * line fade. The colour system passes the swipe trail's colour to the same visual. The two systems
 * share no state but the trajectory visual component, and RegisterTrajectoryDrawSystems adds both
 * to the registry.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/swipe_visual_component.h"
#include "match/model/components/trajectory_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/ball/stroke_trajectory_factory.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "match/simulation/trajectory/trajectory_math.h"
#include "match/simulation/trajectory/world_constants.h"
#include "presentation/ball/trajectory_visual.h"
#include "presentation/input/swipe_trail.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;
constexpr float kSamplesPerSecond = 30, kShortestFlight = 0.01f;

// Draws the flight that the stroke being aimed would give the ball.
class TrajectoryDrawSystem : public ecs::IExecuteSystem {
 public:
  // The groups split the visuals by what may happen to them. _held leaves out those with
  // FixedTimer, so their line is not redrawn, while _visuals takes in every one, so they can still
  // be hidden.
  TrajectoryDrawSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _visuals(contexts.game.GetGroup(G::TrajectoryVisual)),
        _held(contexts.game.GetGroup(
            G::AllOf(G::TrajectoryVisual, G::Owner, G::Visible).NoneOf(G::FixedTimer))),
        _expired(contexts.game.GetGroup(G::AllOf(G::TrajectoryVisual, G::Owner, G::Expired))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::StrokeContact))),
        _localPlayers(contexts.game.GetGroup(G::AllOf(G::Local, G::Player))),
        _rules(contexts.gameState.GetGroup(S::Rules)) {}

  void Execute() override {
    for (GameEntity& player : _localPlayers) {
      if (HasStrokeInput(player)) {
        // Visuals are redrawn on each Execute while input lasts, so the line follows the aim. A
        // player with neither input nor aim leaves the lines as they are.
        for (GameStateEntity& rules : _rules)
          for (GameEntity& visual : _held) SetupSwipe(visual, rules);
      } else if (player.hasAim()) {
        for (GameEntity& visual : _visuals) visual.trajectoryVisual().Visual->Hide();
      }
    }
    // This comes after the drawing, because SetVisual cancels a fade: an expired line that was set
    // just above still begins to fade. Repeating Hide is harmless, as the fade goes on from the
    // visibility reached.
    for (GameEntity& visual : _expired) visual.trajectoryVisual().Visual->Hide();
  }

 private:
  bool HasStrokeInput(const GameEntity& player) const {
    const int32_t id = player.player().Id;
    // Input counts whether it is still in the input context or already saved in the game context
    // under the player's id.
    return !_contexts.input.GetEntitiesWithStrokeInput(id).IsEmpty() ||
           !_contexts.game.GetEntitiesWithSavedStrokeInput(id).IsEmpty();
  }

  void SetupSwipe(GameEntity& visual, const GameStateEntity& rules) {
    // The player is the visual's owner, who need not be the local player whose input led here.
    // Single expects exactly one player with that id.
    const GameEntity& player = _contexts.game.GetEntitiesWithPlayer(visual.owner().Id).Single();
    // A time to land of 0.01 s or less gives no flight worth drawing, and the velocity is worked
    // out from that time. Once the player has Stroking, the preview fades.
    const bool aims = player.hasAim() && player.aim().TimeToLand > kShortestFlight && !player.hasStroking();
    for (const GameEntity& ball : _balls) {
      if (aims && ball.hasFlightState())
        Draw(visual, rules, player, ball);
      else
        visual.trajectoryVisual().Visual->Hide();
    }
  }

  void Draw(GameEntity& visual, const GameStateEntity& state, const GameEntity& player,
            const GameEntity& ball) {
    const auto& aim = player.aim();
    const match::Rules& rules = *state.rules().Rules;
    const Vector3 start = ball.strokeContact().StrokePoint;
    // The velocity is the one that takes the ball from the contact point to the target in exactly
    // TimeToLand, so a shorter time means a faster ball.
    const Vector3 velocity = _config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *_config->WorldConstants, start, aim.TargetPosition, aim.TimeToLand);
    const match::NewRudaraBallTrajectory trajectory(
        rules.GetNetHeight(_config->TrajectoryMath->GetXAxisIntersectionX(aim.AimDirection, start)), start,
        velocity,
        match::StrokeTrajectoryFactory::ApplyPendingModifiers(player, ball.flightState().Restitution()),
        {.radius = ball.ball().RadiusInFlight, .mass = 1},
        {.restitution = _config->Parameters.LetRestitution(), .friction = _config->Parameters.LetFriction()},
        _config->WorldConstants, _config->TrajectoryMath, rules.CourtProperties().GetVisibleNetBounds());
    // At 30 samples per second, a path of 1.2 s gets about 36 steps. TimeToLand also becomes the
    // length of the later fade.
    visual.trajectoryVisual().Visual->SetVisual({kSamplesPerSecond, trajectory}, aim.TimeToLand);
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _visuals, _held, _expired, _balls, _localPlayers;
  const ecs::Group<match::GameStateEntity> _rules;
};

class SwipeColorToTrajectorySystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeColorToTrajectorySystem(match::Contexts& contexts)
      : _swipes(contexts.game.GetGroup(G::AllOf(G::SwipeVisual, G::TrajectoryVisual, G::Visible))) {}

  void Execute() override {
    // SetColor only stores the colour. The line takes it the next time it is shown or fades a
    // step.
    for (GameEntity& swipe : _swipes)
      swipe.trajectoryVisual().Visual->SetColor(
          HalfSaturated(swipe.swipeVisual().ColorTrail->GetCurrentColor()));
  }

 private:
  const ecs::Group<match::GameEntity> _swipes;
};

}  // namespace

void RegisterTrajectoryDrawSystems(match::SystemRegistry& registry) {
  match::AddSystems<TrajectoryDrawSystem, SwipeColorToTrajectorySystem>(registry);
}

}  // namespace presentation
