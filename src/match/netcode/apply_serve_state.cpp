/*
 * Makes the serve and fixed-timer components of the game state match a remote state. Each of the
 * two is replaced or removed by its own flag, so one can exist without the other.
 */
#include "match/netcode/apply_serve_state.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/game_state_entity.h"
#include "match/model/game_state_matcher.h"

namespace match {

void ApplyServeState(GameStateEntity& entity, const GameStateRemoteStateComponent& gameState) {
  if (gameState.Serve)
    entity.ReplaceServe(gameState.ServeServerId, gameState.ServeDuration);
  else
    ecs::RemoveIfPresent(entity, {GameStateMatcher::Serve});
  if (gameState.FixedTimer)
    entity.ReplaceFixedTimer(gameState.TimerTicks);
  else
    ecs::RemoveIfPresent(entity, {GameStateMatcher::FixedTimer});
}

}  // namespace match
