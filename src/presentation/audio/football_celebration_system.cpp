#include "presentation/audio/football_celebration_system.h"

#include "match/model/components/point_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "presentation/audio/gameplay_audio_objects.h"

namespace presentation {

using S = match::GameStateMatcher;

FootballCelebrationSystem::FootballCelebrationSystem(match::Contexts& contexts,
                                                     std::shared_ptr<const GameplayAudioObjects> sounds)
    : _contexts(contexts),
      _sounds(std::move(sounds)),
      _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point))) {}

void FootballCelebrationSystem::Execute() {
  constexpr double duration = 5;  // seconds
  const double now = _contexts.time.Now;
  for (const match::GameStateEntity& state : _points) {
    if (!state.point().IsFootballGoal || !_sounds->footballAudioPlayer || now < _over) continue;
    _sounds->footballAudioPlayer->PlayGoalCelebration(nullptr);
    _over = now + duration;
  }
}

}  // namespace presentation
