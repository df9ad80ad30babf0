/*
 * Clears the movement lock of players whose ResumeLockedMovement timeout has expired, and cancels
 * that timeout for players who strike first. Stroke inputs, timeouts and players are linked by
 * player id alone.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/resume_locked_movement_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Lets receivers move again once their time to strike has passed.
class LockedMovementRemoveSystem : public ecs::IExecuteSystem {
 public:
  explicit LockedMovementRemoveSystem(Contexts& contexts)
      : _contexts(contexts),
        _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _expired(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::ResumeLockedMovement, TimeoutMatcher::Expired))) {}

  // Cancelling comes before the expired timeouts are handled, so that a stroke takes precedence
  // over a timeout that runs out in the same step.
  void Execute() override {
    // A player who strikes needs no timeout: PlayerStrokeCollisionSystem unlocks them.
    for (InputEntity& input : _strokeInputs) {
      const int32_t player = input.strokeInput().OwnerId;
      // Destroys pending and expired timeouts alike; a player without one is simply passed over.
      for (TimeoutEntity& timeout : _contexts.timeout.GetEntitiesWithResumeLockedMovement(player))
        timeout.Destroy();
    }
    for (TimeoutEntity& timeout : _expired) {
      const int32_t id = timeout.resumeLockedMovement().PlayerId;
      // An id that matches no player has no effect. The timeout entity itself is left in place
      // here.
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id)) player.isLockedMovement(false);
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<TimeoutEntity> _expired;
};

}  // namespace

void RegisterLockedMovementRemoveSystem(SystemRegistry& registry) {
  AddSystem<LockedMovementRemoveSystem>(registry);
}

}  // namespace match
