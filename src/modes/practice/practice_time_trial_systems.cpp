/*
 * Runs practice against the clock with two systems that work on the same practice entity. One
 * keeps the score and the remaining time on the view current and turns a press on the exit button
 * into an exit event. The other waits for the clock to reach the timer's duration, then takes the
 * practice down, stores the score and hands it to the callback that presents the result. Both
 * report to the rest of the match through newly created event entities.
 */
#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/practice_end_view_present_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/practice_time_trial_view_component.h"
#include "match/model/components/timer_duration_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/simulation/systems/add_system.h"
#include "metagame/model/player/player_highscore.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/practice_views.h"

namespace modes {

namespace {

using match::GameEntity;
using TimeTrialMatcher = match::GameMatcher;

// Ends practice against the clock when its time is over, and shows the result.
class PracticeTimeTrialEndSystem : public ecs::IExecuteSystem {
 public:
  // A practice enters this group only once it has a clock, so it can't end before the clock is
  // there.
  explicit PracticeTimeTrialEndSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _practices(contexts.game.GetGroup(TimeTrialMatcher::AllOf(
            TimeTrialMatcher::Clock, TimeTrialMatcher::TimerDuration,
            TimeTrialMatcher::PracticeEndViewPresent, TimeTrialMatcher::PracticeTimeTrialView,
            TimeTrialMatcher::PracticeScore))) {}

  void Execute() override {
    // The test is for equality, so a practice ends on the one tick that matches its duration, not
    // on later ones.
    for (GameEntity& practice : _practices)
      if (practice.clock().Tick == practice.timerDuration().Ticks) End(practice);
  }

 private:
  void End(GameEntity& practice) {
    // Score and callback are copied out first, because both are still needed after the entity that
    // holds them is destroyed.
    const match::PracticeScoreComponent score = practice.practiceScore();
    const auto present = practice.practiceEndViewPresent().PresentCallback;
    _contexts.gameState.CreateEntity().isPracticeEnded(true);
    practice.practiceTimeTrialView().View->Dismiss();
    practice.Destroy();
    metagame::PlayerHighscore::SetHighscore(score.Score);
    present(score.Score);
    GameEntity& event = _contexts.game.CreateEntity();
    // The time reported is the full length of 60 seconds, as this path is taken only when the time
    // has run out.
    event.AddPracticeEndEvent(core::TruncToInt32(PracticeTimeTrialView::InitialTime), score.Score,
                              score.BallsIn, score.BallsOut);
    event.isPracticeValidEvent(true);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _practices;
};

// Shows time and score, and lets the player leave. The clock comes with the first ball.
class PracticeTimeTrialViewSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeTimeTrialViewSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _views(contexts.game.GetGroup(TimeTrialMatcher::PracticeTimeTrialView)),
        _practices(contexts.game.GetGroup(TimeTrialMatcher::AllOf(TimeTrialMatcher::PracticeTimeTrialView,
                                                                  TimeTrialMatcher::PracticeScore,
                                                                  TimeTrialMatcher::TimerDuration))) {}

  void Execute() override {
    for (const GameEntity& entity : _views) {
      PracticeTimeTrialView& view = *entity.practiceTimeTrialView().View;
      // The exit button is connected once for each new view; without this check every step would
      // add another handler.
      if (_view != &view) {
        _view = &view;
        _exit = view.ExitClicked.Add([this] { OnExit(); });
      }
    }
    for (const GameEntity& practice : _practices) {
      PracticeTimeTrialView& view = *practice.practiceTimeTrialView().View;
      view.SetupScore(practice.practiceScore().Score);
      // With a duration of 3000 ticks and the clock at 500, 2500 are left, which at 0.02 seconds a
      // tick shows 50 seconds.
      const int32_t left = practice.timerDuration().Ticks - TicksOf(practice);
      view.SetupTime(_contexts.time.FixedStep * static_cast<float>(left));
    }
  }

 private:
  static int32_t TicksOf(const GameEntity& practice) {
    // Before there is a clock no time has passed, so the view shows the full duration.
    return practice.hasClock() ? practice.clock().Tick : 0;
  }

  // Only reports the exit, with the seconds played so far cut to a whole number; the practice
  // entity is left as it is.
  void OnExit() {
    for (const GameEntity& practice : _practices) {
      const match::PracticeScoreComponent& score = practice.practiceScore();
      GameEntity& event = _contexts.game.CreateEntity();
      event.AddPracticeExitEvent(
          core::TruncToInt32(_contexts.time.FixedStep * static_cast<float>(TicksOf(practice))), score.Score,
          score.BallsIn, score.BallsOut, "PressedExit");
      event.isPracticeValidEvent(true);
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _views, _practices;
  core::Ref<PracticeTimeTrialView> _view;
  core::Connection _exit;
};

}  // namespace

void RegisterPracticeTimeTrialSystems(match::SystemRegistry& registry) {
  match::AddSystems<PracticeTimeTrialEndSystem, PracticeTimeTrialViewSystem>(registry);
}

}  // namespace modes
