/*
 * Passes the score of team A from the game state to the tutorial progress views. Each Execute
 * compares it with the score last passed on, so the views are only updated on a change.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/gameplay_tutorial_progress_visual_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/hud/tutorial_progress_view.h"

namespace presentation {

namespace {

// Shows guided players how many points they have won.
class TutorialProgressUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit TutorialProgressUpdateSystem(match::Contexts& contexts)
      : _visuals(contexts.game.GetGroup(match::GameMatcher::GameplayTutorialProgressVisual)),
        _scores(contexts.gameState.GetGroup(match::GameStateMatcher::Score)) {}

  void Execute() override {
    // Leaves `_shown` as it is, so a change made while there is no view is still passed on when
    // one appears.
    if (_visuals.IsEmpty()) return;
    for (const match::GameStateEntity& state : _scores) {
      const int32_t score = state.score().ScoreTeamA;  // guided players are in that team
      // As `_shown` starts at 0, an initial score of 0 sends nothing; GoalSetup draws that state
      // itself.
      if (std::exchange(_shown, score) == score) continue;
      for (const match::GameEntity& visual : _visuals)
        visual.gameplayTutorialProgressVisual().Instance->GoalUpdate(score);
    }
  }

 private:
  const ecs::Group<match::GameEntity> _visuals;
  const ecs::Group<match::GameStateEntity> _scores;
  int32_t _shown = 0;
};

}  // namespace

// The system's class is local to this unit, so other code adds it through this function.
void RegisterTutorialProgressUpdateSystem(match::SystemRegistry& registry) {
  match::AddSystem<TutorialProgressUpdateSystem>(registry);
}

}  // namespace presentation
