#include "presentation/animation/bummer_visual_system.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/team_component.h"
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

BummerVisualSystem::BummerVisualSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual).NoneOf(G::MinigameNoStroke))),
      _points(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState, S::Point))),
      _inPlay(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState).NoneOf(S::Point, S::Intermission))) {}

void BummerVisualSystem::Execute() {
  for (match::GameStateEntity& state : _points) {
    const auto loser = state.point().ScoringTeam == match::Team::B ? match::Team::A : match::Team::B;
    for (GameEntity& player : _contexts.game.GetEntitiesWithTeam(loser))
      if (player.hasCharacterVisual()) player.characterVisual().Visual->SetBummer(true);
  }
  if (_inPlay.IsEmpty()) return;
  for (GameEntity& player : _players) player.characterVisual().Visual->SetBummer(false);
}

}  // namespace presentation
