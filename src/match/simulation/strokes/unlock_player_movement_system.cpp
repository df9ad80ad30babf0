#include "match/simulation/strokes/unlock_player_movement_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"

namespace match {

UnlockPlayerMovementSystem::UnlockPlayerMovementSystem(Contexts& contexts)
    : _locked(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Local, GameMatcher::Player, GameMatcher::LockedMoveInput))),
      _expired(contexts.timeout.GetGroup(
          TimeoutMatcher::AllOf(TimeoutMatcher::UnlockedPlayerMovement, TimeoutMatcher::Expired))) {}

void UnlockPlayerMovementSystem::Execute() {
  if (_expired.IsEmpty()) return;
  for (GameEntity& player : _locked) player.isLockedMoveInput(false);
}

}  // namespace match
