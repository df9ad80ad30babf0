/*
 * Plans a walk for the player who has just struck the ball and stores it as a pending component;
 * PlayerAutomaticWalkSystem starts it once the swing is over. The stroke collision names the
 * player and the ball, and the ball's flight gives the landing point from which the waiting
 * position is worked out. If the trajectory isn't valid, the walk is shortened to what fits before
 * the first bounce.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/automatic_walk_debug_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/automatic_walk_drawer.h"
#include "match/simulation/players/wait_strategy.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

// Plans where players go after a stroke to wait for the ball's return: on the line from the court's middle to
// where the stroke lands.
class PendingAutomaticWalkSystem : public ecs::OccasionalSystem {
 public:
  PendingAutomaticWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeCollision)),
        _contexts(contexts),
        _config(std::move(config)),
        _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollision)) {}

  void Execute() override {
    for (GameEntity& collision : _collisions) {
      const StrokeCollisionComponent& stroke = collision.strokeCollision();
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(stroke.PlayerId)) {
        // A plan already pending is kept, which also keeps the Add in Plan from meeting an
        // existing component. Stroking is required because Plan reads the swing's ticks to find
        // out when the player is free to walk.
        if (player.isDisablePendingAutomaticWalkBehaviour() || player.hasPendingAutomaticWalk() ||
            !player.hasStroking())
          continue;
        for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(stroke.BallId)) Plan(player, ball);
      }
    }
  }

 private:
  void Plan(GameEntity& player, const GameEntity& ball) const {
    const GameplayParameters& parameters = _config->Parameters;
    const NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
    const core::Vector3 start = player.position().Position;
    // The walk has its own pace, a modified form of the player's speed. The same value limits the
    // distance below and is stored with the plan.
    const float speed = player.speed().Value * parameters.AutomaticMovementSpeedModifier();
    const core::Vector3 landing = flight.BouncePosition(1);
    const core::Vector3 wait = WaitStrategy::CalculateWaitPositionClamped(
        start, landing, parameters.AutomaticMovementOffset(), parameters.AutomaticMovementClampValue());
    core::Vector3 way = wait - start;
    if (!ball.isValidTrajectory()) {
      // The rally ends at the first bounce, so the walk is cut to what the player manages between the end of
      // the swing and that bounce.
      const StrokingComponent& swing = player.stroking();
      // Ticks of the swing that remain after the collision. A swing that starts at tick 100, lasts
      // 30 and hits at 112 leaves 18.
      const int32_t ticks = swing.StartTick + swing.TicksDuration - swing.CollisionTick;
      // With a step of 0.02 s, those 18 ticks take 0.36 s, so a bounce after 1.2 s leaves 0.84 s
      // for walking. If the bounce comes before the swing ends, the maximum gives 0 and the player
      // stays put.
      const float time =
          std::max(flight.TimeTillNthBounce(1) - _contexts.time.FixedStep * static_cast<float>(ticks), 0.f);
      const core::Vector3 reach = way.Normalized() * speed * time;
      // Only ever shortens the walk, so the player doesn't go past the waiting position. Squared
      // lengths are enough for the comparison.
      if (reach.SqrMagnitude() < way.SqrMagnitude()) way = reach;
    }
    player.AddPendingAutomaticWalk(start + way, speed);
    // Drawing is optional: both the component and the drawer it holds may be absent. It shows the
    // cut target next to the full waiting position.
    if (player.hasAutomaticWalkDebug())
      if (IAutomaticWalkDrawer* drawer = player.automaticWalkDebug().Drawer.Get())
        drawer->Draw(landing, start + way, wait,
                     WaitStrategy::MiddleBehindNet(landing, parameters.AutomaticMovementOffset()));
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace

void RegisterPendingAutomaticWalkSystem(SystemRegistry& registry) {
  AddSystem<PendingAutomaticWalkSystem>(registry);
}

}  // namespace match
