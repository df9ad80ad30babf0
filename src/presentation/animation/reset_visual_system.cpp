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

// Clears what is left of the last rally.
class ResetVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ResetVisualSystem(match::Contexts& contexts)
      : _characters(contexts.game.GetGroup(G::CharacterVisual)),
        _starts(contexts.gameState.GetGroup(S::AllOf(S::Rules).AndAnyOf(S::StartRally, S::RetryServe))) {}

  void Execute() override {
    if (_starts.IsEmpty()) return;
    for (GameEntity& character : _characters) character.characterVisual().Visual->ResetAnimatorParameters();
  }

 private:
  const ecs::Group<match::GameEntity> _characters;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace

void RegisterResetVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<ResetVisualSystem>(registry);
}

}  // namespace presentation
