/*
 * Steers the course of the match, from the request for the first ball to the report that the match
 * is over. The systems share one FreeKickGameState: the launch system counts BallsLaunched, while
 * BallsResolved is only read here and decides when to report progress and when to finish.
 * Components on the ball carry the state of the present shot, namely when it was struck and
 * whether its outcome is known, and each launch clears them. RegisterFreeKickSystems lists the
 * systems in the order in which they depend on each other within a step.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/remove_present.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_state_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/free_kick_config_component.h"
#include "match/model/components/free_kick_end_game_component.h"
#include "match/model/components/free_kick_game_state_component.h"
#include "match/model/components/free_kick_hud_component.h"
#include "match/model/components/free_kick_progress_tracking_component.h"
#include "match/model/contexts.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ball_machine_systems.h"

// Free kick: a ball machine throws a number of balls, which the player shoots at a football goal. The next
// ball comes only once the outcome of the last one is known. Each goal brings the next stage of obstacles.
namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using FreeKickMatcher = match::GameMatcher;
using FreeKickStateMatcher = match::GameStateMatcher;

// Only sets a flag, so callers may repeat it in every step.
void StopMachines(const ecs::Group<GameEntity>& machines) {
  for (GameEntity& machine : machines) machine.ballMachineState().StopBallMachine = true;
}

// Asks for the first ball, and stops the machine after the last one.
class FreeKickGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickGameStateSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(contexts.gameState.GetGroup(FreeKickStateMatcher::AllOf(
            FreeKickStateMatcher::FreeKickGameState, FreeKickStateMatcher::FreeKickConfig,
            FreeKickStateMatcher::FreeKickEndGame))),
        _balls(contexts.game.GetGroup(FreeKickMatcher::Ball)),
        _machines(contexts.game.GetGroup(FreeKickMatcher::BallMachineState)) {}

  void Execute() override {
    for (GameStateEntity& match : _matches) {
      match::FreeKickGameState& state = *match.freeKickGameState().State;
      const match::FreeKickConfigComponent& config = match.freeKickConfig();
      // Worked out anew in each step, for FreeKickGameFinishedSystem further down the order. A
      // match with no balls to play counts as resolved from the start.
      match.freeKickEndGame().AllBallsResolved = state.BallsResolved >= config.TotalBalls;
      // The exchange returns the old flag and sets it, so the first ball is requested only in the
      // first step with this state. The request waits SecondsToBegin, converted to ticks.
      if (!std::exchange(state.IsInitializationFinished, true))
        for (const GameEntity& ball : _balls)
          RequestBall(_contexts, ball.ball().Id,
                      core::SecondsToTicks(config.SecondsToBegin, _contexts.time.FixedStep));
      // Covers a resumed match whose balls have all been launched already, where no further launch
      // would stop the machine.
      if (state.BallsLaunched >= config.TotalBalls) StopMachines(_machines);
    }
  }

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _balls, _machines;
};

// After a stroke, holds back the next ball until the struck ball's outcome is known.
class FreeKickPauseRequestsOnStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickPauseRequestsOnStrokeSystem(match::Contexts& contexts)
      : _collisions(contexts.game.GetGroup(FreeKickMatcher::StrokeCollision)),
        _unresolved(
            contexts.game.GetGroup(FreeKickMatcher::Ball.NoneOf(FreeKickMatcher::FreeKickBallResolution))),
        _requests(contexts.timeout.GetGroup(match::TimeoutMatcher::BallMachineRequest)) {}

  // A ball is unresolved as long as it has no FreeKickBallResolution. FreeKickBallLaunchSystem
  // removes that component at each launch, so the check starts afresh with every shot. This system
  // only sets the pause and does not lift it.
  void Execute() override {
    if (_collisions.IsEmpty() || _unresolved.IsEmpty()) return;  // no stroke, or its outcome is known
    for (match::TimeoutEntity& request : _requests) request.isPaused(true);
  }

 private:
  const ecs::Group<match::GameEntity> _collisions, _unresolved;
  const ecs::Group<match::TimeoutEntity> _requests;
};

// Notes on the ball the tick at which its stroke was first seen. Tagged balls are left out of the
// group, so later steps do not overwrite the tick until the next launch removes the tag. A flight
// whose stroke type is None does not count as struck.
class FreeKickBallStruckTagSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickBallStruckTagSystem(match::Contexts& contexts)
      : _balls(
            contexts.game.GetGroup(FreeKickMatcher::AllOf(FreeKickMatcher::Ball, FreeKickMatcher::FlightState)
                                       .NoneOf(FreeKickMatcher::FreeKickStruckAt))),
        _clocks(contexts.gameState.GetGroup(FreeKickStateMatcher::Clock)) {}

  // The tick comes from the clock entity, so without a clock no ball is tagged.
  void Execute() override {
    for (const GameStateEntity& clock : _clocks)
      for (GameEntity& ball : _balls)
        if (ball.flightState().StrokeType() != match::StrokeType::None)
          ball.AddFreeKickStruckAt(clock.clock().Tick);
  }

 private:
  const ecs::Group<match::GameEntity> _balls;
  const ecs::Group<match::GameStateEntity> _clocks;
};

// Counts the machine's balls, and clears the previous shot's outcome from the ball.
class FreeKickBallLaunchSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickBallLaunchSystem(match::Contexts& contexts)
      : _launches(contexts.game.GetGroup(FreeKickMatcher::BallMachineLaunch)),
        _balls(contexts.game.GetGroup(
            FreeKickMatcher::AllOf(FreeKickMatcher::Ball, FreeKickMatcher::FlightState))),
        _machines(contexts.game.GetGroup(FreeKickMatcher::BallMachineState)),
        _matches(contexts.gameState.GetGroup(FreeKickStateMatcher::AllOf(
            FreeKickStateMatcher::FreeKickGameState, FreeKickStateMatcher::FreeKickConfig))) {}

  void Execute() override {
    // Every launch entity counts as one ball, so two launches in the same step raise the count by
    // 2.
    for (const GameStateEntity& match : _matches)
      for (uint32_t launch = 0; launch < _launches.Count(); ++launch) {
        const int32_t launched = ++match.freeKickGameState().State->BallsLaunched;
        for (GameEntity& ball : _balls) {
          // Without this, the pause system would take the new ball's outcome as known, and the tag
          // system would not record its stroke. Before the first shot there may be nothing to
          // remove, hence the check for presence.
          ecs::RemoveIfPresent(ball,
                               {FreeKickMatcher::FreeKickBallResolution, FreeKickMatcher::FreeKickStruckAt});
          ball.isFreeKickObstacleHit(false);
          ball.isInvisible(false);  // hidden if the previous shot was settled in this same step
        }
        // Stops the machine in the very step of the last launch. FreeKickGameStateSystem has its
        // turn earlier in the order and would notice only in the next step.
        if (launched >= match.freeKickConfig().TotalBalls) StopMachines(_machines);
      }
  }

 private:
  const ecs::Group<match::GameEntity> _launches, _balls, _machines;
  const ecs::Group<match::GameStateEntity> _matches;
};

// Reports once that the match has ended.
class FreeKickGameFinishedSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickGameFinishedSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(contexts.gameState.GetGroup(FreeKickStateMatcher::AllOf(
            FreeKickStateMatcher::FreeKickGameState, FreeKickStateMatcher::FreeKickEndGame))),
        _huds(contexts.game.GetGroup(FreeKickMatcher::FreeKickHUD)) {}

  // Waits until the player has seen the last ball's outcome.
  void Execute() override {
    // Counting begins once AllBallsResolved is set, and one counter serves the whole system, which
    // suits the single game state entity that SetupFreeKick uses.
    for (GameStateEntity& match : _matches) {
      match::FreeKickEndGameComponent& end = match.freeKickEndGame();
      if (!end.AllBallsResolved) continue;
      // Counts steps instead of reading a clock. With a timeout of 3 seconds and a fixed step of
      // 0.02, 150 steps pass and the next one reports.
      if (_steps++ < core::SecondsToTicks(end.EndMatchTimeoutSeconds, _contexts.time.FixedStep)) continue;
      // A match may run without a HUD, in which case the callback gets a null controller.
      const GameEntity* const hud = _huds.GetSingleEntity();
      // The callback is taken out before it is called, so later steps find it empty and the end is
      // reported once. If none was set, nothing is called.
      if (const auto tell = std::exchange(end.EndMatchCallback, nullptr))
        tell(match.freeKickGameState().State, hud ? hud->freeKickHUD().HUDViewController : nullptr);
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
  int32_t _steps = 0;  // since the last ball was resolved
};

// Reports the match's state whenever a ball's outcome is known.
class FreeKickProgressTrackingSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickProgressTrackingSystem(match::Contexts& contexts)
      : _matches(contexts.gameState.GetGroup(FreeKickStateMatcher::AllOf(
            FreeKickStateMatcher::FreeKickGameState, FreeKickStateMatcher::FreeKickProgressTracking))) {}

  // Compares counts instead of waiting for an event. If the count rises from 4 to 6 within one
  // step, there is a single report with the newest state.
  void Execute() override {
    for (GameStateEntity& match : _matches) {
      const auto& state = match.freeKickGameState().State;
      match::FreeKickProgressTrackingComponent& tracking = match.freeKickProgressTracking();
      if (tracking.LastTrackedBallsResolved >= state->BallsResolved) continue;
      // Stored before the call and also when there is no callback, so the same count is not
      // handled twice.
      tracking.LastTrackedBallsResolved = state->BallsResolved;
      if (tracking.Callback) tracking.Callback(state);
    }
  }

 private:
  const ecs::Group<match::GameStateEntity> _matches;
};

}  // namespace

// Makes the free kick systems known to the registry and fixes their order.
void RegisterFreeKickSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // The order carries meaning. Strokes are tagged before goal detection runs, and the launch
  // system comes after it, so a launch in the same step clears the old shot's outcome and not the
  // new one's. The end of the match stands before progress tracking, but its timeout of several
  // seconds lets the last ball's progress be reported first.
  static const match::FeatureOrder features[] = {
      {"FreeKickSystems",
       "FreeKick Client Fixed Systems",
       {"PracticeInboundsUpdateSystem", "StopwatchInitializerSystem", "PracticeFakeMatchBeginSystem",
        "PracticeMissedBallSystem", "FreeKickGameStateSystem", "FreeKickPauseRequestsOnStrokeSystem",
        "FreeKickBallStruckTagSystem", "FreeKickGoalDetectionSystem", "FreeKickAudioSystem",
        "FreeKickBallLaunchSystem", "FreeKickHUDSystem", "FreeKickOutcomeIndicatorSystem",
        "FreeKickGameFinishedSystem", "FreeKickProgressTrackingSystem", "FreeKickTutorialSystem",
        "StopwatchUpdaterSystem"}},
  };
  RegisterFeatures(registry, features);
  // Adds the systems for feedback, the tutorial and goal detection, which are registered by
  // functions of their own.
  REGISTER_SYSTEMS(registry, RegisterFreeKickFeedback, RegisterFreeKickTutorial, RegisterGoalDetection);
  // The order of these calls differs in purpose from the list above: they supply the classes,
  // whose names all appear in that list. Keep the two in step when a system is added or renamed.
  AddSystem<FreeKickGameStateSystem>(registry);
  AddSystem<FreeKickPauseRequestsOnStrokeSystem>(registry);
  AddSystem<FreeKickBallStruckTagSystem>(registry);
  AddSystem<FreeKickBallLaunchSystem>(registry);
  AddSystem<FreeKickGameFinishedSystem>(registry);
  AddSystem<FreeKickProgressTrackingSystem>(registry);
}

}  // namespace modes
