/*
 * Steers the inverse kinematics of both hands. On each run the weights are read from the visual
 * and passed to the hand components, and during a stroke the dominant hand also gets the shown
 * ball as its target. When the game or practice has ended, the hand components are destroyed and
 * CharacterIK is removed, after which the player is no longer handled.
 */
#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/character_ik_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using core::Vector3;
using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Arms reach for the ball and the racket as far as the clips ask for it, until the match is over.
class CharacterIKSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterIKSystem(match::Contexts& contexts)
      : _characters(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::CharacterIK))),
        _balls(contexts.game.GetGroup(G::AllOf(G::BallVisual, G::InGame))),
        _ends(contexts.gameState.GetGroup(S::AnyOf(S::EndGame, S::PracticeEnded))) {}

  void Execute() override {
    for (GameEntity& player : _characters) {
      const CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      const auto& hands = player.characterIK();
      // Either hand may be missing, so they are checked separately.
      if (hands.NonDominantHand) hands.NonDominantHand->SetIKWeight(visual.GetNonDominantHandIKWeight());
      if (!hands.DominantHand) continue;
      // Outside a stroke there is no target; weight 0 keeps the empty point from pulling the arm.
      if (player.hasStroking())
        hands.DominantHand->Reach(ShownBall(player.stroking().StrokePoint), visual.GetDominantHandIKWeight());
      else
        hands.DominantHand->Reach({}, 0);
    }

    if (_ends.IsEmpty()) return;
    for (GameEntity& player : _characters) {
      // A copy, since the component it comes from is removed at the end of this pass.
      const auto hands = player.characterIK();
      if (hands.NonDominantHand) hands.NonDominantHand->DestroySelf();
      if (hands.DominantHand) hands.DominantHand->DestroySelf();
      // Takes the player out of _characters, so that later runs do not touch the destroyed hands.
      player.RemoveCharacterIK();
    }
  }

 private:
  // Returns where the ball is shown. That may be a little off the point where it is struck, above all for the
  // opponent.
  core::Vector3 ShownBall(Vector3 strokePoint) const {
    // The first ball shown less than 1 unit from the stroke point counts as the struck one. At 0.4
    // its shown position is used; at 3 the stroke point itself, so the arm does not reach for a
    // distant ball.
    for (const GameEntity& ball : _balls)
      if (const Vector3 shown = ball.ballVisual().Position(); Distance(shown, strokePoint) < 1) return shown;
    return strokePoint;
  }

  const ecs::Group<match::GameEntity> _characters, _balls;
  const ecs::Group<match::GameStateEntity> _ends;
};

}  // namespace

void RegisterCharacterIkSystem(match::SystemRegistry& registry) {
  match::AddSystem<CharacterIKSystem>(registry);
}

}  // namespace presentation
