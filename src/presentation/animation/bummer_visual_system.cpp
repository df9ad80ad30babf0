/*
 * Sets and clears a flag on the character visuals from the local match state. While a point
 * stands, the loser's flag is set again on each run; it is cleared once a state has neither a
 * point nor an intermission. In an intermission without a point nothing is touched, so the look
 * carries over.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// The loser of a point looks disappointed until the next one is played. A miss in a minigame counts as a lost
// point.
class BummerVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit BummerVisualSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual).NoneOf(G::MinigameNoStroke))),
        _points(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState, S::Point))),
        _inPlay(contexts.gameState.GetGroup(S::AllOf(S::LocalGameState).NoneOf(S::Point, S::Intermission))) {}

  void Execute() override {
    for (match::GameStateEntity& state : _points) {
      // Whatever is not team B's point counts as A's, so B is then the loser.
      const auto loser = state.point().ScoringTeam == match::Team::B ? match::Team::A : match::Team::B;
      // The lookup goes by team alone, so entities without a visual can turn up and have to be
      // skipped.
      for (GameEntity& player : _contexts.game.GetEntitiesWithTeam(loser))
        if (player.hasCharacterVisual()) player.characterVisual().Visual->SetBummer(true);
    }
    if (_inPlay.IsEmpty()) return;
    // _players leaves out those with MinigameNoStroke, so a flag set for them is not cleared here.
    for (GameEntity& player : _players) player.characterVisual().Visual->SetBummer(false);
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _points, _inPlay;
};

}  // namespace

void RegisterBummerVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<BummerVisualSystem>(registry);
}

}  // namespace presentation
