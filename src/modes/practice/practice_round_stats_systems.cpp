/*
 * Gathers what the player does in a points step into two sets of statistics on the step's entity.
 * The accumulator reads events and states from the contexts and adds the same amounts to both
 * sets. A PracticeRoundChange entity makes the clean-up system reset the round's set, while the
 * step's set runs on. Nothing here remembers which events were counted, so an event that stayed
 * for two runs would count twice.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/practice_points_round_stats_component.h"
#include "match/model/components/practice_points_step_stats_component.h"
#include "match/model/components/stopwatch_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/strokes/stroke_hint_util.h"
#include "match/simulation/systems/add_system.h"
#include "modes/practice/ball_machine_systems.h"

// Statistics of a lesson's step in which the player collects points: for the whole step, and for the round
// since the targets last changed. The step's entity needs both components.
namespace modes {

namespace {

using match::GameEntity;
using match::GameStateEntity;
using RoundMatcher = match::GameMatcher;
using RoundStateMatcher = match::GameStateMatcher;

class PracticeRoundStatsAccumulatorSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeRoundStatsAccumulatorSystem(match::Contexts& contexts)
      : _contexts(contexts),
        _holders(contexts.gameState.GetGroup(RoundStateMatcher::AllOf(
            RoundStateMatcher::PracticePointsRoundStats, RoundStateMatcher::PracticePointsStepStats))),
        _hits(contexts.game.GetGroup(RoundMatcher::TargetHitEvent)),
        _scores(contexts.game.GetGroup(
            RoundMatcher::AllOf(RoundMatcher::PracticeScore, RoundMatcher::PracticeScoreOnTargetHit))),
        _swings(
            contexts.game.GetGroup(RoundMatcher::AllOf(RoundMatcher::Player, RoundMatcher::StrokeContact))),
        _balls(contexts.game.GetGroup(
            RoundMatcher::AllOf(RoundMatcher::Ball, RoundMatcher::FlightState, RoundMatcher::Owner)
                .NoneOf(RoundMatcher::LandInbounds))),
        _expired(ExpiredBallRequests(contexts)),
        _stopwatches(contexts.timeout.GetGroup(match::TimeoutMatcher::Stopwatch)),
        _strokes(contexts.input.GetGroup(match::InputMatcher::StrokeInput)) {}

  // Both sets get the same additions and differ by the resets at round changes. The elapsed time
  // is copied from the stopwatch rather than added up, and only the step's set receives it here.
  void Execute() override {
    for (GameStateEntity& holder : _holders) {
      Add(holder.practicePointsRoundStats());
      Add(holder.practicePointsStepStats());
      for (const match::TimeoutEntity& stopwatch : _stopwatches)
        holder.practicePointsStepStats().ElapsedTime = stopwatch.stopwatch().ElapsedTime;
    }
  }

 private:
  // A template because the two components are separate types with the same field names; a counter
  // added here must exist in both.
  template <class Statistics>
  void Add(Statistics& statistics) const {
    // Target hits count only while there is a score that is fed by target hits. The target's type
    // picks the counter: a hit on a Trigger target is a miss inside the court, one on an Out
    // target a miss at its side.
    if (!_scores.IsEmpty())
      for (const GameEntity& hit : _hits) switch (hit.targetHitEvent().TargetType) {
          case match::GroundTargetType::Score: ++statistics.Hits; break;
          case match::GroundTargetType::Trigger: ++statistics.InCourtMisses; break;
          case match::GroundTargetType::Out: ++statistics.SideCourtMisses; break;
        }
    // The product needs both sides: one expired request and one player with a StrokeContact add 1,
    // while no such player adds 0.
    statistics.MissedSwipes += static_cast<int32_t>(_expired.Count() * _swings.Count());
    // A ball that is due without LandInbounds is a miss, but only if its owner has an inbounds
    // area at all.
    for (const GameEntity& ball : _balls)
      if (match::StrokeHintUtil::IsDue(_contexts, ball) &&
          !_contexts.gameState.GetEntitiesWithInboundsArea(ball.owner().Id).IsEmpty())
        ++statistics.OutOfCourtMisses;
    for (const match::InputEntity& stroke : _strokes) {
      statistics.NormalizedStrokeSpeedAccumulator += stroke.strokeInput().SwipeNormalizedSpeed;
      ++statistics.Strokes;
    }
  }

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _holders;
  const ecs::Group<match::GameEntity> _hits, _scores, _swings, _balls;
  const ecs::Group<match::TimeoutEntity> _expired, _stopwatches;
  const ecs::Group<match::InputEntity> _strokes;
};

// Clears the statistics for the next round, and removes the last round's targets.
class PracticeRoundChangeCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeRoundChangeCleanUpSystem(match::Contexts& contexts)
      : _changes(contexts.gameState.GetGroup(RoundStateMatcher::PracticeRoundChange)),
        _holders(contexts.gameState.GetGroup(RoundStateMatcher::PracticePointsRoundStats)),
        _retired(contexts.game.GetGroup(RoundMatcher::DelayedDestruction)) {}

  void Execute() override {
    for (GameStateEntity& change : _changes) {
      for (GameStateEntity& holder : _holders) holder.practicePointsRoundStats() = {};
      // Takes every game entity marked with DelayedDestruction; the mark alone decides, not
      // whether it is a target.
      for (GameEntity& target : _retired) target.Destroy();
      // The change is used up here; if it stayed, the round's statistics would be cleared again on
      // each run.
      change.Destroy();
    }
  }

 private:
  const ecs::Group<match::GameStateEntity> _changes, _holders;
  const ecs::Group<match::GameEntity> _retired;
};

}  // namespace

void RegisterPracticeRoundStatsSystems(match::SystemRegistry& registry) {
  match::AddSystems<PracticeRoundStatsAccumulatorSystem, PracticeRoundChangeCleanUpSystem>(registry);
}

}  // namespace modes
