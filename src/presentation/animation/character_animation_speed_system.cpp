#include "presentation/animation/character_animation_speed_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

CharacterAnimationSpeedSystem::CharacterAnimationSpeedSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Speed, G::Clock))) {}

void CharacterAnimationSpeedSystem::Execute() {
  for (GameEntity& player : _players)
    player.characterVisual().Visual->SetAnimationSpeedMultiplier(
        player.hasStroking() ? player.stroking().AnimationSpeedMultiplier : PaceOf(player, _contexts));
}

}  // namespace presentation
