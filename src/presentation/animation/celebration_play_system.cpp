/*
 * Plays the celebration by comparing a winner's clock with the start tick in the Celebration
 * component. The component outlives the animation: it stays until CelebrationRemoveSystem takes it
 * away, and meanwhile this system keeps the triggers reset.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/celebration_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/animation_metadata.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Plays the celebration of a rally's winner once.
class CelebrationPlaySystem : public ecs::IExecuteSystem {
 public:
  explicit CelebrationPlaySystem(match::Contexts& contexts)
      : _contexts(contexts),
        _winners(contexts.game.GetGroup(G::AllOf(G::Player, G::CharacterVisual, G::Celebration))) {}

  void Execute() override {
    // The length is worked out in ticks from the match's fixed step, so that it can be compared
    // with the clock.
    const int32_t duration = match::GetCelebrationTickDuration(_contexts.time.FixedStep);
    for (GameEntity& winner : _winners) {
      const int32_t ticks = winner.clock().Tick - winner.celebration().StartTick;
      // With a duration of 90 and a start at tick 1000, ticks 1000 to 1089 trigger the celebration
      // and 1090 onwards reset it. Before the start, nothing happens.
      if (ticks >= duration)
        winner.characterVisual().Visual->ResetCelebrationTriggers();
      else if (ticks >= 0)
        winner.characterVisual().Visual->TriggerPointCelebration();
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _winners;
};

}  // namespace

void RegisterCelebrationPlaySystem(match::SystemRegistry& registry) {
  match::AddSystem<CelebrationPlaySystem>(registry);
}

}  // namespace presentation
