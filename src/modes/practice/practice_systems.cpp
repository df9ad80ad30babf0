/*
 * Starts timed practice and the introduction to the first match, settles missed balls, runs the
 * exit callbacks and sets the order of the practice systems. Expired ball requests drive two of
 * these systems: one starts the clock of a waiting practice, the other takes them as the sign that
 * a receiver let the ball pass. The systems do not call each other but meet through components and
 * event entities, so the order listed at the end is part of how they work.
 */
#include "modes/practice/practice_systems.h"

#include "analytics/rudara_analytics.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/practice_end_view_present_component.h"
#include "match/model/components/practice_fake_match_setup_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/pop_a_barrel/collision_systems.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/tutorial/coach.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

using match::GameEntity;
using PracticeMatcher = match::GameMatcher;

// A practice's components tell its state: new without PracticeBeginning and Clock, waiting with
// PracticeBeginning, running with Clock. Both groups leave out Clock, so a running practice is not
// started again. A score without TimerDuration is not taken for a new practice.
PracticeBeginSystem::PracticeBeginSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _new(contexts.game.GetGroup(
          PracticeMatcher::AllOf(PracticeMatcher::PracticeScore, PracticeMatcher::TimerDuration)
              .NoneOf(PracticeMatcher::Clock, PracticeMatcher::PracticeBeginning))),
      _waiting(contexts.game.GetGroup(
          PracticeMatcher::AllOf(PracticeMatcher::PracticeBeginning, PracticeMatcher::PracticeScore)
              .NoneOf(PracticeMatcher::Clock))),
      _balls(contexts.game.GetGroup(PracticeMatcher::Ball)),
      _expired(ExpiredBallRequests(contexts)) {}

void PracticeBeginSystem::Execute() {
  constexpr float untilFirstBall = 2;  // seconds
  for (GameEntity& practice : _new) {
    // Takes the practice out of the new ones; otherwise the next tick would request the balls and
    // create the enter event again.
    practice.isPracticeBeginning(true);
    // The wait becomes whole ticks by dropping the fraction: with a fixed step of 0.03 seconds, 2
    // / 0.03 is 66.67, which gives 66 ticks. If there is no ball yet, nothing is requested here
    // and the clock waits for some other request to expire.
    for (const GameEntity& ball : _balls)
      RequestBall(_contexts, ball.ball().Id, core::TruncToInt32(untilFirstBall / _contexts.time.FixedStep));
    GameEntity& event = _contexts.game.CreateEntity();
    event.isPracticeEnterEvent(true);
    event.isPracticeValidEvent(true);
  }
  // The clock starts with the first ball, so the wait before it does not count as practice time.
  // Requests are not matched to a practice: one that has expired releases whichever practices are
  // waiting.
  if (_expired.IsEmpty()) return;
  for (GameEntity& practice : _waiting) {
    practice.isPracticeBeginning(false);
    // With PracticeBeginning removed, the clock is what keeps the practice from looking new again,
    // so both changes have to happen in the same tick.
    practice.AddClock(0);
    practice.isClockable(true);
  }
}

PracticeFakeMatchBeginSystem::PracticeFakeMatchBeginSystem(
    match::Contexts& contexts, std::shared_ptr<ICoach> coach,
    std::shared_ptr<analytics::RudaraAnalytics> analytics)
    : _coach(std::move(coach)),
      _analytics(std::move(analytics)),
      _starts(contexts.gameState.GetGroup(match::GameStateMatcher::AllOf(
          match::GameStateMatcher::PracticeFakeMatchSetup, match::GameStateMatcher::Start))) {}

void PracticeFakeMatchBeginSystem::Execute() {
  using ui::Localizer;
  for (const match::GameStateEntity& start : _starts) {
    const match::PracticeFakeMatchSetupComponent& setup = start.practiceFakeMatchSetup();
    const int32_t points = setup.PointsToWin;
    // The callback is copied because the coach may call back after the start entity is gone. An
    // empty one is allowed, and then nothing follows the explanation.
    const auto understood = [callback = setup.Callback] {
      if (callback) callback();
    };
    // A full match gets one line and then the callback. Otherwise the same number goes into the
    // explanation and the goal, so PointsToWin of 3 puts 3 into both, and the callback waits until
    // the goal has been shown.
    if (setup.FullMatch)
      _coach->Say({Localizer::Localize("tutorial_dialog_match")}, understood);
    else
      _coach->Say({Localizer::Localize("tutorial_dialog_points_alternative"),
                   Localizer::Localize("tutorial_dialog_points_explained", {points})},
                  [coach = _coach, points, understood] {
                    coach->ShowGoal(Localizer::Localize("tutorial_goal_points", {points}), understood);
                  });
    if (_analytics) _analytics->TutorialTournamentFinalScreen();
  }
}

// A receiver with StrokeContact has met the ball and is left out, so he does not count as having
// missed.
PracticeMissedBallSystem::PracticeMissedBallSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _expired(ExpiredBallRequests(contexts)),
      _receivers(contexts.game.GetGroup(PracticeMatcher::Receiver.NoneOf(PracticeMatcher::StrokeContact))),
      _bombs(contexts.game.GetGroup(PracticeMatcher::AllOf(PracticeMatcher::Ball, PracticeMatcher::Bomb))),
      _launches(contexts.game.GetGroup(PracticeMatcher::BallMachineLaunch)) {}

void PracticeMissedBallSystem::Execute() {
  if (_expired.IsEmpty() || _receivers.IsEmpty()) return;
  for (GameEntity& ball : _bombs) {
    ExplodeBomb(_contexts.game, ball);
    if (!_launches.IsEmpty()) continue;  // the machine has thrown this ball again already
    // Taking the ball out of game also makes PracticeStrokeCleanupSystem drop the remembered
    // stroke. A ball that has been thrown again must skip both lines, or it would vanish in
    // flight.
    ball.isVisible(false);
    ball.isInGame(false);
  }
  // Runs for ordinary balls too, not just bombs. With no receiver left, the same miss is not
  // handled again in the next tick, even if an expired request is still there.
  for (GameEntity& player : _receivers) player.RemoveReceiver();
}

PracticeExitSystem::PracticeExitSystem(match::Contexts& contexts)
    : _exits(contexts.game.GetGroup(
          PracticeMatcher::AllOf(PracticeMatcher::PracticeExitEvent, PracticeMatcher::PracticeValidEvent))),
      _endViews(contexts.game.GetGroup(PracticeMatcher::PracticeEndViewPresent)) {}

void PracticeExitSystem::Execute() {
  // Just the presence of an exit event is tested, so two in one tick still run the callbacks once.
  // An exit event without PracticeValidEvent is ignored.
  if (_exits.IsEmpty()) return;
  for (const GameEntity& practice : _endViews) {
    const auto exit = practice.practiceEndViewPresent().ExitCallback;  // a copy, as it may end the match
    exit();
  }
}

void RegisterPracticeSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // Systems that pass data within a tick depend on this order. PracticeStrokesSystems reads target
  // hit events, so it stands after GroundTargetCollisionSystem and before
  // TargetEventCleanupSystem. A name can also stand for a group, as PracticeTimeTrialSystems does,
  // whose own order follows below.
  static const match::FeatureOrder features[] = {
      {"PracticeSystems",
       "Client Fixed Systems",
       {"PracticeStrokeCleanupSystem",
        "PracticeStrokeCreateSystem",
        "PracticeInboundsUpdateSystem",
        "PracticeBeginSystem",
        "StopwatchInitializerSystem",
        "GroundTargetCollisionSystem",
        "PracticeStrokesSystems",
        "PracticePointsSystems",
        "PracticeRoundStatsAccumulatorSystem",
        "CourtLessonSystem",
        "PracticeFakeMatchBeginSystem",
        "PracticeTimeTrialSystems",
        "PracticeMissedBallSystem",
        "PracticeProgressSystem",
        "PracticeNoStreakSystems",
        "TargetHitEventAnimationSystem",
        "PracticeHitBallWatcherSystem",
        "PracticeAnalyticsSystems",
        "PracticeExitSystem",
        "PracticeShortLivedMessageRequestSystems",
        "TargetEventCleanupSystem",
        "PracticeAnalyticsCleanupSystem",
        "PracticeRoundChangeCleanUpSystem",
        "StopwatchUpdaterSystem"}},
      {"PracticeTimeTrialSystems",
       "Practice Time Trial Systems",
       {"PracticeTimeTrialEndSystem", "PracticeTimeTrialViewSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterBallMachineSystems, RegisterBossModeSystems, RegisterBullseyeSystems,
                   RegisterCourtLesson, RegisterFreeKickSystems, RegisterGroundTargetSystems,
                   RegisterMinigameSystems, RegisterPopABarrelSystems, RegisterPracticeAnalyticsSystems,
                   RegisterPracticeMessageSystems, RegisterPracticePointsSystems, RegisterPracticeProgress,
                   RegisterPracticeRoundStatsSystems, RegisterPracticeStreakSystems,
                   RegisterPracticeStrokeSystems, RegisterPracticeStrongShotSystems,
                   RegisterPracticeTimeTrialSystems, RegisterSequenceSystems, RegisterStopwatchSystems);
  AddSystem<PracticeBeginSystem>(registry);
  AddSystem<PracticeFakeMatchBeginSystem>(
      registry, [](match::MatchBuild& build) -> std::shared_ptr<PracticeFakeMatchBeginSystem> {
        const auto coach = build.Services.Find<ICoach>();  // without a coach, there is no first match
        // Execute calls the coach without a check, so the system must not be built without one.
        // Analytics may be missing, since Execute tests for it before reporting.
        if (!coach) return nullptr;
        return std::make_shared<PracticeFakeMatchBeginSystem>(
            build.Contexts, coach, build.Services.Find<analytics::RudaraAnalytics>());
      });
  AddSystem<PracticeMissedBallSystem>(registry);
  AddSystem<PracticeExitSystem>(registry);
}

}  // namespace modes
