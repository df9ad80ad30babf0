#include "match/simulation/players/locked_movement_remove_system.h"

#include "match/model/components/resume_locked_movement_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"

namespace match {

LockedMovementRemoveSystem::LockedMovementRemoveSystem(Contexts& contexts)
    : _contexts(contexts),
      _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)),
      _expired(contexts.timeout.GetGroup(
          TimeoutMatcher::AllOf(TimeoutMatcher::ResumeLockedMovement, TimeoutMatcher::Expired))) {}

void LockedMovementRemoveSystem::Execute() {
  // The stroke itself unlocks its player.
  for (InputEntity& input : _strokeInputs) {
    const int32_t player = input.strokeInput().OwnerId;
    for (TimeoutEntity& timeout : _contexts.timeout.GetEntitiesWithResumeLockedMovement(player))
      timeout.Destroy();
  }
  for (TimeoutEntity& timeout : _expired) {
    const int32_t id = timeout.resumeLockedMovement().PlayerId;
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(id)) player.isLockedMovement(false);
  }
}

}  // namespace match
