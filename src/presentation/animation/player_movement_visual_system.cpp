#include "engine/core/approach.h"
#include "engine/core/time.h"
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/interpolation_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// A character who runs into a stroke could pass the ball too far from it. This keeps them near enough until
// racket and ball meet.
Vector3 WithinReach(const GameEntity& player, Vector3 position) {
  constexpr float ArmAndRacket = 0.9f;
  if (!player.hasStroking() || player.clock().Tick > player.stroking().CollisionTick) return position;
  const Vector3 ball = player.stroking().StrokePoint;
  const Vector3 way{ball.x - position.x, 0, ball.z - position.z};
  return position + way - ClampMagnitude(way, ArmAndRacket);
}

// Returns the share of the way to the player's place that their character covers in this frame.
float ShareOfWay(const GameEntity& player) {
  return player.hasInterpolation() ? core::ShareOfWay(player.interpolation().Ratio, core::Time::Delta()) : 1;
}

// Moves characters smoothly between the steps of the simulation, and smoothly to their place when it was
// corrected.
class PlayerMovementVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMovementVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _idle(contexts.game.GetGroup(G::AllOf(G::Interpolation, G::Position, G::Player, G::RootTransform)
                                         .NoneOf(G::Movement, G::ResetPlayerVisual))),
        _moving(contexts.game.GetGroup(
            G::AllOf(G::Movement, G::Player, G::Position, G::RootTransform).NoneOf(G::ResetPlayerVisual))),
        _reset(
            contexts.game.GetGroup(G::AllOf(G::Position, G::Player, G::RootTransform, G::ResetPlayerVisual))),
        _points(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState, S::Point))) {}

  void Execute() override {
    for (GameEntity& player : _idle) {
      if (WaitsForNextRally(player)) continue;
      core::Transform& root = *player.rootTransform().Transform;
      root.SetPosition(Lerp(root.Position(), player.position().Position, ShareOfWay(player)));
    }

    const float sinceStep =
        core::Clamp01(float(core::Time::Now() - core::Time::FixedNow()) / _contexts.time.FixedStep);
    for (GameEntity& player : _moving) {
      if (WaitsForNextRally(player)) continue;
      const auto& run = player.movement();
      const float time =
          std::min(run.ParametricTime + _contexts.ScaledFixedStep(), run.TimeToReachParametricTarget());
      const Vector3 next = run.ParametricInitialPosition + run.Direction() * (run.Speed * time);
      const Vector3 now = WithinReach(player, Lerp(player.position().Position, next, sinceStep));
      core::Transform& root = *player.rootTransform().Transform;
      const Vector3 shown = Lerp(root.Position(), now, ShareOfWay(player));
      if (IsFinite(shown)) root.SetPosition(shown);
    }

    for (GameEntity& player : _reset) {
      player.rootTransform().Transform->SetPosition(player.position().Position);
      player.RemoveResetPlayerVisual();
    }
  }

 private:
  // After a point, a player who still runs for the ball runs on. A player who sets out for the next rally
  // waits until that rally is shown.
  bool WaitsForNextRally(const GameEntity& player) {
    const int32_t id = player.player().Id;
    if (!player.hasMovement())
      _running.erase(id);
    else if (_points.IsEmpty())
      _running.insert(id);
    return !_points.IsEmpty() && !_running.contains(id);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _idle, _moving, _reset;
  const ecs::Group<match::GameStateEntity> _points;
  std::set<int32_t> _running;  // players who have been running since before the point
};

}  // namespace

void RegisterPlayerMovementVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<PlayerMovementVisualSystem>(registry);
}

}  // namespace presentation
