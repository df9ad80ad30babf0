#include "presentation/animation/celebration_play_system.h"

#include "match/model/components/celebration_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/animation_metadata.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

CelebrationPlaySystem::CelebrationPlaySystem(match::Contexts& contexts)
    : _contexts(contexts),
      _winners(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, G::Celebration))) {}

void CelebrationPlaySystem::Execute() {
  const int32_t duration = match::GetCelebrationTickDuration(_contexts.time.FixedStep);
  for (GameEntity& winner : _winners) {
    const int32_t ticks = winner.clock().Tick - winner.celebration().StartTick;
    if (ticks >= duration)
      winner.characterVisual().Visual->ResetCelebrationTriggers();
    else if (ticks >= 0)
      winner.characterVisual().Visual->TriggerPointCelebration();
  }
}

}  // namespace presentation
