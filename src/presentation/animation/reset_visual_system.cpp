#include "presentation/animation/reset_visual_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

ResetVisualSystem::ResetVisualSystem(match::Contexts& contexts)
    : _characters(contexts.game.GetGroup(G::CharacterVisual)),
      _starts(contexts.gameState.GetGroup(S::AllOf(S::Rules).AndAnyOf(S::StartRally, S::RetryServe))) {}

void ResetVisualSystem::Execute() {
  if (_starts.IsEmpty()) return;
  for (GameEntity& character : _characters) character.characterVisual().Visual->ResetAnimatorParameters();
}

}  // namespace presentation
