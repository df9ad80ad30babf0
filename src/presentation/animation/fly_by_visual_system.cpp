#include "presentation/animation/fly_by_visual_system.h"

#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

FlyByVisualSystem::FlyByVisualSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual).NoneOf(G::MinigamePlayer))) {}

void FlyByVisualSystem::Execute() {
  constexpr float Before = 0.2f;  // metres until the ball is beside the player
  for (GameEntity& player : _players)
    for (GameEntity& ball : _contexts.game.GetEntitiesWithExpectedReceiver(player.player().Id)) {
      if (!ball.hasBallVisual()) continue;
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      const float own = player.position().Position.z, its = ball.ballVisual().Position().z;
      const bool isBeside = std::abs(own) - std::abs(its) <= Before && (own < 0) == (its < 0);
      visual.SetFlyBy(player.isFlyBy() && (visual.GetFlyBy() || isBeside));
    }
}

}  // namespace presentation
