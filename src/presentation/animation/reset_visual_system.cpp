#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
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

// Clears what is left of the last rally when a new one begins. Once a point is decided, whoever let the ball
// pass lowers the racket.
class ResetVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ResetVisualSystem(match::Contexts& contexts)
      : _characters(contexts.game.GetGroup(G::CharacterVisual)),
        _withoutSwing(contexts.game.GetGroup(G::CharacterVisual.NoneOf(G::Stroking))),
        _unconfirmedSwings(contexts.game.GetGroup(G::FakeStrokeAnimation)),
        _starts(contexts.gameState.GetGroup(S::AllOf(S::Rules).AndAnyOf(S::StartRally, S::RetryServe))),
        _points(contexts.gameState.GetGroup(S::AllOf(S::Point, S::Rules))) {}

  void Execute() override {
    if (!_starts.IsEmpty())
      for (GameEntity& character : _characters) character.characterVisual().Visual->ResetAnimatorParameters();
    if (!_points.IsEmpty() && _unconfirmedSwings.IsEmpty())
      for (GameEntity& character : _withoutSwing) character.characterVisual().Visual->ResetStrokeParameters();
  }

 private:
  const ecs::Group<match::GameEntity> _characters, _withoutSwing, _unconfirmedSwings;
  const ecs::Group<match::GameStateEntity> _starts, _points;
};

}  // namespace

void RegisterResetVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<ResetVisualSystem>(registry);
}

}  // namespace presentation
