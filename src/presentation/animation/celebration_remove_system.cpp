#include "presentation/animation/celebration_remove_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

CelebrationRemoveSystem::CelebrationRemoveSystem(match::Contexts& contexts)
    : _winners(contexts.game.GetGroup(G::AllOf(G::Player, G::Celebration))),
      _starts(contexts.gameState.GetGroup(S::AllOf(S::Rules).AndAnyOf(S::StartRally, S::RetryServe))) {}

void CelebrationRemoveSystem::Execute() {
  if (_starts.IsEmpty()) return;
  for (GameEntity& winner : _winners) winner.RemoveCelebration();
}

}  // namespace presentation
