#include "presentation/animation/character_ik_system.h"

#include "match/model/components/character_ik_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/characters/character_gameplay_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

CharacterIKSystem::CharacterIKSystem(match::Contexts& contexts)
    : _characters(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::CharacterIK))),
      _ends(contexts.gameState.GetGroup(S::AnyOf(S::EndGame, S::PracticeEnded))) {}

void CharacterIKSystem::Execute() {
  for (GameEntity& player : _characters) {
    const CharacterGameplayVisual& visual = *player.characterVisual().Visual;
    const auto& hands = player.characterIK();
    if (hands.NonDominantHand) hands.NonDominantHand->SetIKWeight(visual.GetNonDominantHandIKWeight());
    if (!hands.DominantHand) continue;
    if (player.hasStroking())
      hands.DominantHand->Reach(player.stroking().StrokePoint, visual.GetDominantHandIKWeight());
    else
      hands.DominantHand->Reach({}, 0);
  }

  if (_ends.IsEmpty()) return;
  for (GameEntity& player : _characters) {
    const auto hands = player.characterIK();
    if (hands.NonDominantHand) hands.NonDominantHand->DestroySelf();
    if (hands.DominantHand) hands.DominantHand->DestroySelf();
    player.RemoveCharacterIK();
  }
}

}  // namespace presentation
