/*
 * Works out where running players are from the start, direction, speed and elapsed time of their
 * movement. PlayerParametricTimeSystem advances that time, so it has to run first if the position
 * is to include the current tick. A run that has gone beyond its duration is pulled back to its
 * end and removed.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Puts players where their runs have taken them, and ends the runs that have arrived.
class PlayerMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMovementSystem(Contexts& contexts)
      : _runners(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Movement, GameMatcher::Clockable))) {}

  void Execute() override {
    for (GameEntity& runner : _runners) {
      const MovementComponent& run = runner.movement();
      core::Vector3& position = runner.position().Position;
      const core::Vector3 direction = run.Direction();
      // Computed afresh from the start of the run, so rounding errors don't add up from tick to
      // tick.
      position = run.ParametricInitialPosition + direction * run.Speed * run.ParametricTime;
      const float duration = run.TimeToReachParametricTarget();
      // At speed 5, a run of 2 s that has reached 2.1 s is 0.5 too far, and that much is taken
      // off. A run exactly at its duration is already in place and ends on a later tick.
      if (duration < run.ParametricTime) {
        position -= direction * run.Speed * (run.ParametricTime - duration);
        runner.RemoveMovement();
      }
    }
  }

 private:
  const ecs::Group<GameEntity> _runners;
};

}  // namespace

void RegisterPlayerMovementSystem(SystemRegistry& registry) { AddSystem<PlayerMovementSystem>(registry); }

}  // namespace match
