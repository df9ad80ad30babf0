/*
 * Passes a speed factor to the visuals of characters that have a speed and a clock, anew on each
 * run. During a stroke the factor is the one stored in the stroke; otherwise PaceOf works it out
 * from the player.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/animation/stroke_preparation.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Fast characters strike faster.
class CharacterAnimationSpeedSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterAnimationSpeedSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Speed, G::Clock))) {}

  void Execute() override {
    // The stored value keeps the speed tied to the stroke under way, even if PaceOf would now give
    // another.
    for (GameEntity& player : _players)
      player.characterVisual().Visual->SetAnimationSpeedMultiplier(
          player.hasStroking() ? player.stroking().AnimationSpeedMultiplier : PaceOf(player, _contexts));
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterCharacterAnimationSpeedSystem(match::SystemRegistry& registry) {
  match::AddSystem<CharacterAnimationSpeedSystem>(registry);
}

}  // namespace presentation
