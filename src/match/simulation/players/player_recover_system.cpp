/*
 * Restarts a player's run after a swing, with the same target and speed but from the present
 * position and with no time elapsed. Players who are still reacting, or who have no run, are left
 * alone. The swing's end is judged by the player's own clock.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// When a stroke's animation ends, restarts the player's run from where they stand.
class PlayerRecoverSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerRecoverSystem(Contexts& contexts)
      : _strikers(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Speed, GameMatcher::GameplayAttributes,
                               GameMatcher::Stroking, GameMatcher::Clockable))) {}

  void Execute() override {
    for (GameEntity& player : _strikers) {
      const StrokingComponent& swing = player.stroking();
      // Holds from the end tick onwards, not just on it. Nothing here removes Stroking, so while
      // it stays the run is restarted on each call.
      if (player.clock().Tick < swing.StartTick + swing.TicksDuration) continue;
      // A player with a response time gets their new run from PlayerResponseSystem instead.
      if (player.hasResponseTime() || !player.hasMovement()) continue;
      // A copy, because the replacement overwrites the component from which the target and speed
      // are taken.
      const MovementComponent run = player.movement();
      player.ReplaceMovement(player.position().Position, 0, run.TargetPosition, run.Speed);
    }
  }

 private:
  const ecs::Group<GameEntity> _strikers;
};

}  // namespace

void RegisterPlayerRecoverSystem(SystemRegistry& registry) { AddSystem<PlayerRecoverSystem>(registry); }

}  // namespace match
