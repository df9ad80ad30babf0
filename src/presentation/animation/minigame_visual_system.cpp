#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// A player who missed in a minigame drops their shoulders, once.
class MinigameVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameVisualSystem(match::Contexts& contexts)
      : _losers(contexts.game.GetGroup(
            G::AllOf(G::CharacterVisual, G::MinigamePlayer, G::MinigameNoStroke, G::MinigameResetAnimation)
                .NoneOf(G::Movement))) {}

  void Execute() override {
    for (GameEntity& player : _losers) {
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      visual.ResetStrokeParameters();
      visual.TriggerReset();
      visual.SetBummer(true);
      player.isMinigameResetAnimation(false);
    }
  }

 private:
  const ecs::Group<match::GameEntity> _losers;
};

}  // namespace

void RegisterMinigameVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<MinigameVisualSystem>(registry);
}

}  // namespace presentation
