#include "presentation/aim/lucky_score_circle_visual_system.h"

#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/local_player_error_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/aim/random_polar_net_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

LuckyScoreCircleVisualSystem::LuckyScoreCircleVisualSystem(match::Contexts& contexts)
    : _contexts(contexts), _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterLuckyVisual))) {}

void LuckyScoreCircleVisualSystem::Execute() {
  for (const GameEntity& player : _players)
    for (GameEntity& disc : _contexts.game.GetEntitiesWithLocalPlayerErrorVisual(player.player().Id)) {
      RandomPolarNetVisual& visual = *disc.localPlayerErrorVisual().Visual;
      if (player.characterLuckyVisual().Active)
        visual.ActiveLuckyScoreCircleVFX();
      else
        visual.ClearLuckyScoreCircleVfx();
    }
}

}  // namespace presentation
