/*
 * Runs the free kick tutorial as a state machine that moves on by at most one step per Execute in
 * a match. Play hides the HUD, handles a skip and hands over to the handler of the current step:
 * CoachStep holds the ball machine until a tap, while PlayStep and LobPlayStep let it throw and
 * watch BallsResolved, which the goal detection counts up. Transition clears the flags that belong
 * to one step, so the next one shows its own message or counter and resumes the machine again.
 * Both a skip and the last tap end in Complete.
 */
#include "modes/free_kick/free_kick_tutorial.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/numbers.h"
#include "match/model/components/ball_machine_state_component.h"
#include "match/model/components/free_kick_game_state_component.h"
#include "match/model/components/free_kick_hud_component.h"
#include "match/model/components/free_kick_obstacle_swapper_component.h"
#include "match/model/components/free_kick_tutorial_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/free_kick/free_kick_hud.h"
#include "modes/free_kick/free_kick_obstacle_swapper.h"

namespace modes {

using TutorialMatcher = match::GameMatcher;

// Balls are counted over both stages: 1 and 2 belong to PlayFirst, 3 to 5 to PlaySecond.
constexpr int32_t kFirstStageBalls = 2, kTutorialBalls = 5;

FreeKickTutorialSystem::FreeKickTutorialSystem(match::Contexts& contexts,
                                               std::shared_ptr<analytics::RudaraAnalytics> analytics)
    : _contexts(contexts),
      _analytics(std::move(analytics)),
      _matches(contexts.gameState.GetGroup(match::GameStateMatcher::FreeKickGameState)),
      _swappers(contexts.game.GetGroup(TutorialMatcher::FreeKickObstacleSwapper)),
      _machines(contexts.game.GetGroup(TutorialMatcher::BallMachineState)),
      _huds(contexts.game.GetGroup(TutorialMatcher::FreeKickHUD)),
      _requests(contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest)) {}

void FreeKickTutorialSystem::Execute() {
  for (match::GameStateEntity& match : _matches)
    if (match.freeKickGameState().State->IsTutorial && _step != Step::Completed) Play(match);
}

void FreeKickTutorialSystem::Play(match::GameStateEntity& match) {
  // The flag outlives Transition, so the HUD is hidden in the first step that finds one and left
  // alone afterwards.
  for (const match::GameEntity& hud : _huds)
    if (!std::exchange(_hudHidden, true)) hud.freeKickHUD().HUDViewController->SetShown(false);
  // The view is fetched anew in each step and may be null. The steps then go on without waiting
  // for taps, so the tutorial can't get stuck.
  IFreeKickTutorialView* const view =
      match.hasFreeKickTutorial() ? match.freeKickTutorial().View.Get() : nullptr;
  // Comes before the switch, so that a skip works in whichever step the tutorial is.
  if (view && view->ConsumeSkip()) return Complete(match, view, true);
  const match::FreeKickGameState& state = *match.freeKickGameState().State;
  switch (_step) {
    case Step::IntroOne: return CoachStep(view, "free_kick_tutorial_step_1", Step::IntroTwo);
    case Step::IntroTwo: return CoachStep(view, "free_kick_tutorial_step_2", Step::PlayFirst);
    case Step::PlayFirst: return PlayStep(view, state);
    case Step::Lob: return CoachStep(view, "free_kick_tutorial_step_3", Step::PlaySecond);
    case Step::PlaySecond: return LobPlayStep(view, state);
    case Step::Outro:
      CoachStep(view, "free_kick_tutorial_end", Step::Completed);
      // Must follow in the same call, as Execute no longer calls Play once the step is Completed.
      if (_step == Step::Completed) Complete(match, view, false);
      return;
    case Step::Completed: return;
  }
}

void FreeKickTutorialSystem::CoachStep(IFreeKickTutorialView* view, std::string_view key, Step next) {
  // Repeated while the coach speaks, because Resolve in the goal detection unpauses the requests
  // whenever a ball ends.
  Pause();
  if (view) {
    view->ShowHandDemo(false);
    if (!std::exchange(_messageShown, true)) view->ShowCoachMessage(key);
    if (!view->ConsumeContinueTap()) return;
  }
  Transition(next);
}

// Ends the first stage at two resolved balls. The stage is advanced here because the goal
// detection doesn't do so for goals in a tutorial.
void FreeKickTutorialSystem::PlayStep(IFreeKickTutorialView* view, const match::FreeKickGameState& state) {
  ResumeOnce();
  if (view) {
    if (!std::exchange(_counterShown, true)) view->ShowBallCounter(kTutorialBalls, 0);
    view->SetBallsResolved(state.BallsResolved);
  }
  if (state.BallsResolved < kFirstStageBalls) return;
  // Runs again in each step of the wait, so no ball comes while the outcome is still on show.
  Pause();
  if (IsOutcomeShown()) return;
  if (view) view->SetBallCounterShown(false);
  AdvanceStage();
  Transition(Step::Lob);
}

// Ball 3 pauses for feedback, ball 4 is just noted, and ball 5 ends the stage. _lastLobBallSeen
// goes 3, 4, 5, and the step after it reaches 5 moves on to Outro.
void FreeKickTutorialSystem::LobPlayStep(IFreeKickTutorialView* view, const match::FreeKickGameState& state) {
  const bool isDone = _lastLobBallSeen >= kTutorialBalls;
  if (_inFeedback) {
    Pause();
    if (!view || view->ConsumeContinueTap()) EndFeedback(view, isDone);
    return;
  }
  if (isDone) return EndFeedback(view, true);
  ResumeOnce();
  if (view) {
    if (!std::exchange(_counterShown, true)) {
      // Starts with two balls filled, those of the first stage.
      view->ShowBallCounter(kTutorialBalls, kFirstStageBalls);
      view->ShowHandDemo(true);
    }
    view->SetBallsResolved(state.BallsResolved);
  }
  // Lets each ball through once. At first the bound is max(2, -1) = 2, so nothing happens until
  // ball 3; after that it is the last ball seen.
  if (state.BallsResolved <= std::max(kFirstStageBalls, _lastLobBallSeen)) return;
  if (state.BallsResolved == kFirstStageBalls + 1 || state.BallsResolved >= kTutorialBalls) {
    Pause();
    if (IsOutcomeShown()) return;
  }
  // Set only after the wait, since the check above would otherwise cut the wait short.
  _lastLobBallSeen = state.BallsResolved;
  if (state.BallsResolved != kFirstStageBalls + 1) return;
  _inFeedback = true;
  if (!view) return;
  view->SetBallCounterShown(false);
  view->ShowHandDemo(false);
  view->ShowCoachMessage(state.LastBallOutcome == match::FreeKickBallOutcome::TargetGoal
                             ? "free_kick_tutorial_hit"
                             : "free_kick_tutorial_dont_rush");
}

// True for a moment after a shot, before the coach covers its outcome.
bool FreeKickTutorialSystem::IsOutcomeShown() {
  // Counts calls, not time: with a result of 60 ticks, 59 calls return true and the 60th returns
  // false and resets the count for the next shot.
  constexpr float seconds = 1.2f;
  if (++_outcomeSteps < core::SecondsToTicks(seconds, _contexts.time.FixedStep)) return true;
  _outcomeSteps = 0;
  return false;
}

void FreeKickTutorialSystem::EndFeedback(IFreeKickTutorialView* view, bool isDone) {
  _inFeedback = false;
  // Pauses if the stage is done and otherwise resumes directly, as ResumeOnce has already been
  // used up in this step.
  Pause(isDone);
  if (view) view->SetBallCounterShown(!isDone);
  if (isDone) Transition(Step::Outro);
}

void FreeKickTutorialSystem::Transition(Step next) {
  _step = next;
  _messageShown = _counterShown = _resumed = _inFeedback = false;
}

void FreeKickTutorialSystem::Complete(match::GameStateEntity& match, IFreeKickTutorialView* view,
                                      bool wasSkipped) {
  _step = Step::Completed;
  Pause();
  const match::FreeKickGameState& state = *match.freeKickGameState().State;
  // Has five entries whatever happened. After a skip with two balls resolved, the last three stay
  // empty strings.
  std::vector<std::string> outcomes(kTutorialBalls);
  for (size_t i = 0; i < std::min(outcomes.size(), state.ScoreTracker.size()); ++i)
    outcomes[i] = core::Name(state.ScoreTracker[i].Outcome);
  if (_analytics) _analytics->SendFreeKickTutorialFinished(state.IsForcedTutorial, wasSkipped, outcomes);
  if (view) view->Dispose();
  if (!match.hasFreeKickTutorial()) return;
  // Calls a local copy, which stays valid even if the callback removes the component.
  if (const auto tell = match.freeKickTutorial().OnComplete) tell();
}

void FreeKickTutorialSystem::Pause(bool isPaused) {
  for (match::GameEntity& machine : _machines) machine.ballMachineState().StopBallMachine = isPaused;
  // Stopping the machine isn't enough, as a request that is already waiting has its own pause
  // flag.
  for (match::TimeoutEntity& request : _requests) request.isPaused(isPaused);
}

void FreeKickTutorialSystem::ResumeOnce() {
  // Resumes on the first call after a Transition, so that later calls don't undo a pause made for
  // an outcome.
  if (!std::exchange(_resumed, true)) Pause(false);
}

void FreeKickTutorialSystem::AdvanceStage() {
  if (const match::GameEntity* swapper = _swappers.GetSingleEntity())
    swapper->freeKickObstacleSwapper().Swapper->AdvanceStage();
}

void RegisterFreeKickTutorial(match::SystemRegistry& registry) {
  match::AddSystem<FreeKickTutorialSystem>(registry, [](match::MatchBuild& build) {
    // Built by hand because the system needs the analytics besides the contexts.
    return std::make_shared<FreeKickTutorialSystem>(build.Contexts,
                                                    build.Services.Find<analytics::RudaraAnalytics>());
  });
}

}  // namespace modes
