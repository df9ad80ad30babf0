#include "modes/tutorial/swipe_chapter.h"

#include "analytics/rudara_analytics.h"
#include "match/model/components/ball_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/lesson_screen.h"

namespace modes {

using analytics::RudaraAnalytics;

core::Task<> SwipeChapter::Explain() {
  const auto report = [self = core::Ref<SwipeChapter>(this)](Event event) {
    return [=] {
      if (self) self->Report(event);
    };
  };
  Report(&RudaraAnalytics::OnboardingV2_StartTutorial);
  const core::Task<> explanation =
      _court.Screen->Welcome(report(&RudaraAnalytics::OnboardingV2_DismissCoachIntroduction),
                             report(&RudaraAnalytics::OnboardingV2_Gameplay_DismissCoachPopup));
  co_await explanation;
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_StrongShotStart);
}

core::Task<> SwipeChapter::Play() {
  constexpr int32_t goal = 5;
  constexpr float untilTask = 1, untilFirstBall = 1.1f, untilTargetsGo = 1.5f,
                  untilNextChapter = 1.1f;  // seconds
  Player().isLockedMoveInput(true);
  OverrideBallScore(85);
  const core::Task<> explanation = Explain();
  co_await explanation;

  ILessonScreen& screen = *_court.Screen;
  screen.ShowHowToSwipe(true);
  co_await Wait(untilTask);
  screen.ShowGoal("tutorial_v2_basic_swipe_objective", goal);
  _court.Targets->Show(
      FullMissesGroundTargetFactory(FullMissesGroundTargetFactory::Court::Cyclic).GenerateNextTarget());
  BallMachineCommandsFactory(_court.Contexts.game, BallMachineScript::EndlessAngular).AddCommands();
  RequestBall(_court.Contexts, Ball().ball().Id, Ticks(untilFirstBall));
  for (int32_t hits = 0; hits < goal;) {
    co_await NextStep();
    const bool hasLanded = RollIfLanded();
    if (hasLanded && Ball().isLandInbounds())
      screen.ShowScore(++hits);
    else if (hasLanded || HasMissed())
      RequestBallLater();
  }

  screen.ShowHowToSwipe(false);
  _court.Contexts.timeout.CreateEntity().isBallMachineRequestCleanUp(true);
  co_await Wait(untilTargetsGo);
  _court.Targets->FadeAway();
  co_await Wait(untilNextChapter);
}

// True if the player has let a ball pass, and the machine would throw the next one in this step.
bool SwipeChapter::HasMissed() const {
  using T = match::TimeoutMatcher;
  return _court.Contexts.input.GetGroup(match::InputMatcher::StrokeInput).IsEmpty() &&
         !_court.Contexts.timeout
              .GetGroup(T::AllOf(T::BallMachineRequest, T::BallMachineStrokeFail, T::Expired))
              .IsEmpty();
}

// Gives players who have just failed a moment to recover.
void SwipeChapter::RequestBallLater() {
  constexpr float pause = 1.5f;  // seconds
  for (match::TimeoutEntity& request :
       _court.Contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest))
    request.Destroy();
  RequestBall(_court.Contexts, Ball().ball().Id, Ticks(pause));
  Release(Player());
}

}  // namespace modes
