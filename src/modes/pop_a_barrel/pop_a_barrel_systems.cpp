/*
 * Runs the course of a match from its clock. One system works out the start and the end tick,
 * stops the ball machines when time is up and asks for the first balls; a second finds the
 * interval the clock has reached and hands its shots to the machines; a third calls the end
 * callback once. Start, end and intervals are all counted from the same countdown, SecondsToBegin.
 * The feature list at the bottom puts the state system ahead of the other two, so the end tick is
 * up to date when the finish is tested.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_state_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/minigame_ball_machine_interval_component.h"
#include "match/model/components/pop_a_barrel_collision_component.h"
#include "match/model/components/pop_a_barrel_end_game_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/pop_a_barrel_interval_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/simulation/config/mini_game_positions.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ball_machine_systems.h"

// Pop-a-barrel: a ball machine throws balls, and now and then a bomb. The player breaks barrels with the
// balls to win their contents, and shoots the bombs into the bomb boxes.
namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using match::PopABarrelGameState;
using PopABarrelMatcher = match::GameMatcher;
using PopABarrelStateMatcher = match::GameStateMatcher;

int32_t DurationInTicks(const match::PopABarrelGameplayInterval& interval, float fixedStep) {
  // Goes through seconds in float, so parts of a second in Duration are kept until the conversion
  // to ticks.
  return core::SecondsToTicks(std::chrono::duration<float>(interval.Duration).count(), fixedStep);
}

// Begins the match, and ends it when its time is over.
class PopABarrelGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameStateSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(contexts.gameState.GetGroup(
            PopABarrelStateMatcher::AllOf(PopABarrelStateMatcher::GameState, PopABarrelStateMatcher::Clock,
                                          PopABarrelStateMatcher::PopABarrelEndGame))),
        _boosters(contexts.game.GetGroup(PopABarrelMatcher::Boosters)),
        _balls(contexts.game.GetGroup(PopABarrelMatcher::Ball)),
        _machines(contexts.game.GetGroup(PopABarrelMatcher::BallMachineState)) {}

  void Execute() override {
    const float step = _contexts.time.FixedStep;
    for (GameStateEntity& match : _matches) {
      PopABarrelGameState& state = *match.popABarrelGameState().State;
      match::PopABarrelEndGameComponent& end = match.popABarrelEndGame();
      // The countdown is part of the match clock. With a countdown of 100 ticks and 3000 ticks of
      // play, the game starts at tick 100 and EndMatchTick is 3100; tick 3100 itself already
      // counts as finished.
      const int32_t begin = core::SecondsToTicks(state.SecondsToBegin, step);
      NoteConsumedBoosters(match);
      state.Ticks = match.clock().Tick;
      state.IsGameStarted = state.Ticks >= begin;
      end.EndMatchTick = begin + core::SecondsToTicks(state.TotalGameTime, step);
      end.GameTimeFinished = state.Ticks >= end.EndMatchTick;
      // The flag is set again on every step after the end and is not cleared here, so a machine
      // that appears late is stopped too.
      if (end.GameTimeFinished)
        for (GameEntity& machine : _machines) machine.ballMachineState().StopBallMachine = true;
      // The exchange sets the flag and returns its old value, so Begin runs once per state. A
      // state that arrives with the flag already set, as after a return to the match, does not
      // start over.
      if (!std::exchange(state.IsInitializationFinished, true)) Begin();
    }
  }

 private:
  void NoteConsumedBoosters(GameStateEntity& match) const {
    auto& consumed = match.popABarrelGameState().State->Metadata.ConsumedBoosters;
    // The list is rebuilt on each step from the current amounts; without the clear, try_emplace
    // would keep the old amounts. If a BoosterId turns up twice, the first amount found stays: 1
    // and then 2 gives 1. Boosters with nothing consumed are left out.
    consumed.clear();
    for (const GameEntity& player : _boosters)
      for (const match::PlayerBooster& booster : player.boosters().EquippedBoosters)
        if (booster.ConsumedAmount > 0) consumed.try_emplace(booster.BoosterId, booster.ConsumedAmount);
  }

  void Begin() {
    // The event entity announces the beginning to other systems; PopABarrelAudioSystem starts the
    // soundtrack on it. The late destroy mark must be set, or the event would linger and start the
    // music again on later steps.
    GameEntity& event = _contexts.game.CreateEntity();
    event.isFixedLateDestroy(true);
    event.isPopABarrelInitialized(true);
    // Length of the countdown in whole ticks, with any fraction cut off: 3 seconds at a step of
    // 0.25 give 12. It goes along with the request for each ball.
    const int32_t ticks = core::TruncToInt32(PopABarrelGameState::SecondsToBegin / _contexts.time.FixedStep);
    for (const GameEntity& ball : _balls) RequestBall(_contexts, ball.ball().Id, ticks);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _boosters, _balls, _machines;
};

// Sets the ball machine up for each interval of the match.
class PopABarrelGameplayIntervalSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameplayIntervalSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(contexts.gameState.GetGroup(
            PopABarrelStateMatcher::AllOf(PopABarrelStateMatcher::PopABarrelInterval,
                                          PopABarrelStateMatcher::Clock, PopABarrelStateMatcher::Rules))),
        _machines(contexts.game.GetGroup(PopABarrelMatcher::BallMachine)),
        _launchIntervals(contexts.game.GetGroup(PopABarrelMatcher::MinigameBallMachineInterval)) {}

  void Execute() override {
    const float step = _contexts.time.FixedStep;
    for (GameStateEntity& match : _matches) {
      const match::PopABarrelIntervalComponent& intervals = match.popABarrelInterval();
      // Starts at the end of the countdown, and each pass moves it to the end of the next
      // interval. With a countdown of 100 ticks and intervals of 300 and 200, tick 350 is below
      // 400 and picks the first, tick 400 picks the second, and tick 700 runs through the list and
      // stays with the second. During the countdown the first interval is already chosen, so the
      // machine is ready before play begins.
      int32_t end = core::SecondsToTicks(PopABarrelGameState::SecondsToBegin, step);
      std::shared_ptr<match::PopABarrelGameplayInterval> current;  // the last interval never ends
      for (const auto& interval : intervals.Intervals) {
        current = interval;
        end += DurationInTicks(*interval, step);
        if (match.clock().Tick < end) break;
      }
      // Compares pointers, not contents, so the machines are set up once per change and two equal
      // intervals in a row still count as a change. With no CurrentInterval yet, the first step
      // sets up whichever interval the clock is in. An empty list leaves both pointers null and
      // nothing happens.
      if (current != intervals.CurrentInterval) Switch(match, std::move(current));
    }
  }

 private:
  void Switch(GameStateEntity& match, std::shared_ptr<match::PopABarrelGameplayInterval> interval) {
    // Stored first, so that the next step finds no change. The interval must not be null, as its
    // configuration is read right after.
    match.popABarrelInterval().CurrentInterval = interval;
    const match::BallMachineConfiguration& shots = interval->BallMachineConfiguration;
    // Shot positions are given as percentages and become places on the positive half of the court,
    // using the size from this match's rules.
    for (GameEntity& machine : _machines)
      machine.ReplaceMinigameBallMachineControl(
          0,
          match::MiniGameHelpers::ConvertPercentageToPositions(
              shots.ShotPositions, match.rules().Rules->CourtProperties(), match::HalfCourtSide::Positive),
          shots.TimeToLand, true);
    // The pause between launches lives in a component of its own, so it is written through a
    // separate group.
    for (GameEntity& machine : _launchIntervals)
      machine.minigameBallMachineInterval().MinimumLaunchIntervalTicks =
          shots.ConvertLaunchIntervalToTicks(_contexts.time.FixedStep);
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _machines, _launchIntervals;
};

// Reports once that the match has ended.
class PopABarrelGameFinishedSystem : public ecs::IExecuteSystem {
 public:
  explicit PopABarrelGameFinishedSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _matches(contexts.gameState.GetGroup(
            PopABarrelStateMatcher::AllOf(PopABarrelStateMatcher::GameState, PopABarrelStateMatcher::Clock,
                                          PopABarrelStateMatcher::PopABarrelEndGame))),
        // Includes a ball that was never thrown, as when the player returns after the time is up.
        _balls(contexts.game.GetGroup(PopABarrelMatcher::Ball)),
        _collisions(contexts.game.GetGroup(PopABarrelMatcher::PopABarrelCollision)) {}

  // Waits until the player has seen what the last ball won.
  void Execute() override {
    constexpr float seconds = 1.5f;
    // A hit on a target starts the wait afresh; a miss does not delay the end.
    for (const GameEntity& event : _collisions)
      if (!event.popABarrelCollision().MissedTarget)
        _stepsToShow = core::SecondsToTicks(seconds, _contexts.time.FixedStep);
    // The step of the hit counts as well: a wait of 3 goes to 2 and 1, which return, and then to
    // 0, which goes on to the test below in that same step.
    if (_stepsToShow > 0 && --_stepsToShow > 0) return;
    for (GameStateEntity& match : _matches) {
      match::PopABarrelEndGameComponent& end = match.popABarrelEndGame();
      // The callback is taken out before it is called, so several finished balls, later steps or a
      // call back into this code cannot report twice. A null callback is simply skipped.
      for (const GameEntity& ball : _balls)
        if (end.MatchFinished(ball, match.clock().Tick, _contexts.time.FixedStep))
          if (const auto tell = std::exchange(end.EndMatchCallback, nullptr))
            tell(match.popABarrelGameState().State);
    }
  }

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _balls, _collisions;
  int32_t _stepsToShow = 0;  // steps for which the last hit still shows
};

}  // namespace

void RegisterPopABarrelSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  // The order here differs from that of the registrations below. Collision detection stands before
  // the systems that read its events, and tracking before PopABarrelGameFinishedSystem, so the end
  // callback gets a state that already includes the last ball.
  static const match::FeatureOrder features[] = {
      {"PopABarrelSystems",
       "PopABarrel Client Fixed Systems",
       {"PracticeInboundsUpdateSystem", "StopwatchInitializerSystem", "PracticeFakeMatchBeginSystem",
        "PracticeMissedBallSystem", "PopABarrelGameStateSystem", "PopABarrelGameplayIntervalSystem",
        "PopABarrelBallLaunchSystem", "PopABarrelBarrelSpawnSystem", "PopABarrelCollisionDetectionSystem",
        "PopABarrelTrackingSystem", "PopABarrelHUDSystem", "PopABarrelBarrelRewardSystem",
        "PopABarrelAudioSystem", "PopABarrelStatsAnalyticsSystem", "PopABarrelGameFinishedSystem",
        "StopwatchUpdaterSystem"}},
  };
  RegisterFeatures(registry, features);
  REGISTER_SYSTEMS(registry, RegisterBarrelSystems, RegisterCollisionSystems, RegisterTrackingSystems);
  AddSystem<PopABarrelGameStateSystem>(registry);
  AddSystem<PopABarrelGameplayIntervalSystem>(registry);
  AddSystem<PopABarrelGameFinishedSystem>(registry);
}

}  // namespace modes
