/*
 * Turns the ticks in Stroking into flags on the character's visual, first for the swing and then
 * for its end. The visual's own swing flag tells whether the swing has been shown, so the system
 * keeps no state for it.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/clock_component.h"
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

// Swings the racket, and ends the stroke's animation when its time is over.
class StrokeAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeAnimationSystem(match::Contexts& contexts)
      : _strikers(contexts.game.GetGroup(G::AllOf(G::CharacterVisual, G::Stroking, G::Clock))) {}

  void Execute() override {
    for (GameEntity& player : _strikers) {
      CharacterGameplayVisual& visual = *player.characterVisual().Visual;
      const auto& stroke = player.stroking();
      const int32_t tick = player.clock().Tick;
      // The end is tested first, so a stroke that is already over isn't started. With a start at
      // tick 100 and a duration of 30, the swing can begin from 100 to 129, and the reset is
      // repeated from 130 on for as long as Stroking stays.
      if (tick >= stroke.StartTick + stroke.TicksDuration) {
        visual.ResetStrokeParameters();
        visual.ToggleStringTrail(false);
      } else if (tick >= stroke.StartTick && !visual.GetSwing() && !player.isMinigameNoStroke()) {
        // Setting the swing flag also keeps this branch from running again on the next tick.
        visual.ToggleStringTrail(true);
        visual.SetSwing(true);
        visual.SetPrepare(false);
        ShowStrokeType(player, stroke.StrokeType);
      }
    }
  }

 private:
  const ecs::Group<match::GameEntity> _strikers;
};

}  // namespace

void RegisterStrokeAnimationSystem(match::SystemRegistry& registry) {
  match::AddSystem<StrokeAnimationSystem>(registry);
}

}  // namespace presentation
