#include "presentation/animation/minigame_visual_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

MinigameVisualSystem::MinigameVisualSystem(match::Contexts& contexts)
    : _losers(contexts.game.GetGroup(
          G::AllOf(G::CharacterVisual, G::MinigamePlayer, G::MinigameNoStroke, G::MinigameResetAnimation)
              .NoneOf(G::Movement))) {}

void MinigameVisualSystem::Execute() {
  for (GameEntity& player : _losers) {
    CharacterGameplayVisual& visual = *player.characterVisual().Visual;
    visual.ResetStrokeParameters();
    visual.TriggerReset();
    visual.SetBummer(true);
    player.isMinigameResetAnimation(false);
  }
}

}  // namespace presentation
