#include "modes/practice/practice_systems.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/practice_end_view_present_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/minigames/minigame_systems.h"
#include "modes/practice/ball_machine_systems.h"
#include "modes/practice/ground_target_systems.h"
#include "modes/practice/practice_points_systems.h"
#include "modes/practice/practice_stroke_systems.h"
#include "modes/practice/practice_time_trial_systems.h"
#include "modes/practice/stopwatch_systems.h"

namespace modes {

using match::GameEntity;
using PracticeMatcher = match::GameMatcher;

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
    practice.isPracticeBeginning(true);
    for (const GameEntity& ball : _balls)
      RequestBall(_contexts, ball.ball().Id, core::TruncToInt32(untilFirstBall / _contexts.time.FixedStep));
    GameEntity& event = _contexts.game.CreateEntity();
    event.isPracticeEnterEvent(true);
    event.isPracticeValidEvent(true);
  }
  if (_expired.IsEmpty()) return;
  for (GameEntity& practice : _waiting) {
    practice.isPracticeBeginning(false);
    practice.AddClock(0);
    practice.isClockable(true);
  }
}

PracticeMissedBallSystem::PracticeMissedBallSystem(match::Contexts& contexts)
    : _expired(ExpiredBallRequests(contexts)),
      _receivers(contexts.game.GetGroup(PracticeMatcher::Receiver.NoneOf(PracticeMatcher::StrokeContact))) {}

void PracticeMissedBallSystem::Execute() {
  if (_expired.IsEmpty()) return;
  for (GameEntity& player : _receivers) player.RemoveReceiver();
}

PracticeExitSystem::PracticeExitSystem(match::Contexts& contexts)
    : _exits(contexts.game.GetGroup(
          PracticeMatcher::AllOf(PracticeMatcher::PracticeExitEvent, PracticeMatcher::PracticeValidEvent))),
      _endViews(contexts.game.GetGroup(PracticeMatcher::PracticeEndViewPresent)) {}

void PracticeExitSystem::Execute() {
  if (_exits.IsEmpty()) return;
  for (const GameEntity& practice : _endViews) {
    const auto exit = practice.practiceEndViewPresent().ExitCallback;  // may end the match
    exit();
  }
}

void RegisterPracticeSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  static const match::FeatureOrder features[] = {
      {"PracticeSystems",
       "Client Fixed Systems",
       {"PracticeInboundsUpdateSystem",
        "PracticeBeginSystem",
        "StopwatchInitializerSystem",
        "GroundTargetCollisionSystem",
        "PracticeStrokesSystems",
        "PracticePointsSystems",
        "PracticeRoundStatsAccumulatorSystem",
        "TutorialSystems",
        "PracticeFakeMatchBeginSystem",
        "PracticeTimeTrialSystems",
        "PracticeMissedBallSystem",
        "TutorialProgressUpdateSystems",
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
      {"PracticePointsSystems",
       "Practice Points Systems",
       {"PracticePointsBeginSystem", "PracticePointsSetupSystem", "PracticePointsEndSystem",
        "PracticePointsEndHandlerSystem", "PracticePointsCleanupSystem", "PracticePointsScoreSystem",
        "PracticePointsTargetSequenceSystem"}},
      {"PracticeTimeTrialSystems",
       "Practice Time Trial Systems",
       {"PracticeTimeTrialEndSystem", "PracticeTimeTrialViewSystem"}},
  };
  RegisterFeatures(registry, features);
  RegisterBallMachineSystems(registry);
  RegisterMinigameSystems(registry);
  AddSystem<PracticeBeginSystem>(registry);
  AddSystem<StopwatchInitializerSystem>(registry);
  AddSystem<GroundTargetCollisionSystem>(registry);
  AddSystem<PracticeMissedBallSystem>(registry);
  AddSystem<TargetHitEventAnimationSystem>(registry);
  AddSystem<PracticeExitSystem>(registry);
  AddSystem<TargetEventCleanupSystem>(registry);
  AddSystem<StopwatchUpdaterSystem>(registry);
  AddSystem<PracticeStrokeCreateSystem>(registry);
  AddSystem<PracticeStrokeCleanupSystem>(registry);
  AddSystem<PracticeHitBallWatcherSystem>(registry);
  AddSystem<PracticePointsScoreSystem>(registry);
  AddSystem<PracticeTimeTrialEndSystem>(registry);
  AddSystem<PracticeTimeTrialViewSystem>(registry);
}

}  // namespace modes
