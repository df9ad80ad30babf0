#include "modes/practice/practice_time_trial_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/practice_end_view_present_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_time_trial_view_component.h"
#include "match/model/components/timer_duration_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "metagame/model/player/player_highscore.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/practice_views.h"

namespace modes {

using match::GameEntity;
using TimeTrialMatcher = match::GameMatcher;

PracticeTimeTrialEndSystem::PracticeTimeTrialEndSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _practices(contexts.game.GetGroup(TimeTrialMatcher::AllOf(
          TimeTrialMatcher::Clock, TimeTrialMatcher::TimerDuration, TimeTrialMatcher::PracticeEndViewPresent,
          TimeTrialMatcher::PracticeTimeTrialView, TimeTrialMatcher::PracticeScore))) {}

void PracticeTimeTrialEndSystem::Execute() {
  for (GameEntity& practice : _practices)
    if (practice.clock().Tick == practice.timerDuration().Ticks) End(practice);
}

void PracticeTimeTrialEndSystem::End(GameEntity& practice) {
  const match::PracticeScoreComponent score = practice.practiceScore();
  const auto present = practice.practiceEndViewPresent().PresentCallback;
  _contexts.gameState.CreateEntity().isPracticeEnded(true);
  practice.practiceTimeTrialView().View->Dismiss();
  practice.Destroy();
  metagame::PlayerHighscore::SetHighscore(score.Score);
  present(score.Score);
  GameEntity& event = _contexts.game.CreateEntity();
  event.AddPracticeEndEvent(core::TruncToInt32(PracticeTimeTrialView::InitialTime), score.Score,
                            score.BallsIn, score.BallsOut);
  event.isPracticeValidEvent(true);
}

PracticeTimeTrialViewSystem::PracticeTimeTrialViewSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _expired(ExpiredBallRequests(contexts)),
      _views(contexts.game.GetGroup(TimeTrialMatcher::PracticeTimeTrialView)),
      _practices(contexts.game.GetGroup(
          TimeTrialMatcher::AllOf(TimeTrialMatcher::Clock, TimeTrialMatcher::PracticeTimeTrialView,
                                  TimeTrialMatcher::PracticeScore, TimeTrialMatcher::TimerDuration))) {}

void PracticeTimeTrialViewSystem::Execute() {
  for (const GameEntity& entity : _views) {
    PracticeTimeTrialView& view = *entity.practiceTimeTrialView().View;
    if (_view != &view) {
      _view = &view;
      _exit = view.ExitClicked.Add([this] { OnExit(); });
    }
    if (!_expired.IsEmpty()) view.SetExitButtonEnabled(true);
  }
  for (const GameEntity& practice : _practices) {
    PracticeTimeTrialView& view = *practice.practiceTimeTrialView().View;
    view.SetupScore(practice.practiceScore().Score);
    const int32_t left = practice.timerDuration().Ticks - practice.clock().Tick;
    view.SetupTime(_contexts.time.FixedStep * static_cast<float>(left));
  }
}

void PracticeTimeTrialViewSystem::OnExit() {
  for (const GameEntity& practice : _practices) {
    const match::PracticeScoreComponent& score = practice.practiceScore();
    GameEntity& event = _contexts.game.CreateEntity();
    event.AddPracticeExitEvent(
        core::TruncToInt32(_contexts.time.FixedStep * static_cast<float>(practice.clock().Tick)), score.Score,
        score.BallsIn, score.BallsOut, "PressedExit");
    event.isPracticeValidEvent(true);
  }
}

}  // namespace modes
