/*
 * Adds the scaled step to the elapsed time of the players' runs. It moves nobody itself:
 * PlayerMovementSystem turns the time into a position and ends the run when the time exceeds its
 * duration.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/movement_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Advances the time of the players' runs.
class PlayerParametricTimeSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerParametricTimeSystem(Contexts& contexts)
      : _contexts(contexts),
        _runners(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Movement, GameMatcher::Clockable))) {}

  void Execute() override {
    const float step = _contexts.ScaledFixedStep();
    // Only Clockable players are in the group, so for others a run stands still in time.
    for (GameEntity& runner : _runners) runner.movement().ParametricTime += step;
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _runners;
};

}  // namespace

void RegisterPlayerParametricTimeSystem(SystemRegistry& registry) {
  AddSystem<PlayerParametricTimeSystem>(registry);
}

}  // namespace match
