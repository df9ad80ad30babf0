/*
 * Turns the events of a practice into analytics calls. Entry, end and exit events are reported
 * only if they also carry PracticeValidEvent, while the record of a ball is first completed with
 * its landing and points and then given that mark by the reporting system itself. Round changes
 * come from the game state and are paired with the round statistics held there. The cleanup system
 * destroys what carries the mark, so it has to run after the readers. The reporting systems are
 * built only if the match provides the analytics service.
 */
#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/practice_end_event_component.h"
#include "match/model/components/practice_exit_event_component.h"
#include "match/model/components/practice_hit_ball_event_component.h"
#include "match/model/components/practice_points_round_stats_component.h"
#include "match/model/components/practice_round_change_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/components/target_hit_event_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// Analytics of a practice: its beginning, its end, each ball and each round.
namespace modes {

namespace {

using analytics::RudaraAnalytics;
using match::GameEntity;
using match::GameStateEntity;
using ReportMatcher = match::GameMatcher;
using ReportStateMatcher = match::GameStateMatcher;

// Reports one entry for each event that is both PracticeEnterEvent and PracticeValidEvent. An
// entry without the mark is passed over.
class PracticeStartTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeStartTrainingAnalyticsSystem(match::Contexts& contexts, std::shared_ptr<RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _beginnings(contexts.game.GetGroup(
            ReportMatcher::AllOf(ReportMatcher::PracticeEnterEvent, ReportMatcher::PracticeValidEvent))) {}

  void Execute() override {
    // Only the number of events matters, since the call takes nothing from them.
    for (uint32_t i = 0; i < _beginnings.Count(); ++i) _analytics->TrainingCampEnter();
  }

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _beginnings;
};

// Sends the totals that a valid end event carries, then clears the running totals that
// PracticeBallHitAnalyticsSystem stores with each ball.
class PracticeEndTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeEndTrainingAnalyticsSystem(match::Contexts& contexts, std::shared_ptr<RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _ends(contexts.game.GetGroup(
            ReportMatcher::AllOf(ReportMatcher::PracticeEndEvent, ReportMatcher::PracticeValidEvent))) {}

  void Execute() override {
    for (const GameEntity& entity : _ends) {
      const match::PracticeEndEventComponent& end = entity.practiceEndEvent();
      _analytics->TrainingCampEnd(end.ElapsedTime, end.TotalPoints, end.BallsWithPoints,
                                  end.BallsWithoutPoints);
      // Done once the final totals are out. Without it, the totals stored with the last ball would
      // outlast the practice.
      _analytics->ResetPracticeMemory();
    }
  }

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _ends;
};

// Does for a practice that is left what the end system does for one that is completed. The totals
// come from the exit event, not from the score entity.
class PracticeInterruptTrainingAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeInterruptTrainingAnalyticsSystem(match::Contexts& contexts,
                                           std::shared_ptr<RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _exits(contexts.game.GetGroup(
            ReportMatcher::AllOf(ReportMatcher::PracticeExitEvent, ReportMatcher::PracticeValidEvent))) {}

  void Execute() override {
    for (const GameEntity& entity : _exits) {
      const match::PracticeExitEventComponent& exit = entity.practiceExitEvent();
      _analytics->TrainingCampInterruptedOnExit(exit.ElapsedTime, exit.TotalPoints, exit.BallsWithPoints,
                                                exit.BallsWithoutPoints);
      // The running totals are dropped here too, so that the next practice does not begin with
      // those of the one just left.
      _analytics->ResetPracticeMemory();
    }
  }

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameEntity> _exits;
};

// Reports each ball once its points are known. A ball that goes out is worth none.
class PracticeBallHitAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticeBallHitAnalyticsSystem(match::Contexts& contexts, std::shared_ptr<RudaraAnalytics> analytics)
      : _contexts(contexts),
        _analytics(std::move(analytics)),
        _players(contexts.game.GetGroup(ReportMatcher::AllOf(
            ReportMatcher::Player, ReportMatcher::LocalPlayer, ReportMatcher::Position))),
        _balls(contexts.game.GetGroup(
            ReportMatcher::AllOf(ReportMatcher::Ball, ReportMatcher::Owner, ReportMatcher::FlightState))),
        _records(contexts.game.GetGroup(ReportMatcher::PracticeHitBallEvent)),
        _hits(contexts.game.GetGroup(ReportMatcher::TargetHitEvent)),
        _practices(contexts.game.GetGroup(
            ReportMatcher::AllOf(ReportMatcher::PracticeScore, ReportMatcher::Clock))) {}

  // Picks out the ball that the local player owns and completes each pending record with it. If
  // the player, the ball or the practice is absent, its group is empty, the loops do nothing and
  // the record is left as it is.
  void Execute() override {
    for (const GameEntity& player : _players)
      for (const GameEntity& ball : _balls) {
        // A ball with another owner would supply the landing of somebody else's stroke.
        if (ball.owner().Id != player.player().Id) continue;
        for (GameEntity& record : _records)
          for (const GameEntity& practice : _practices) Report(record, ball, practice);
      }
  }

 private:
  // Fills in the landing and sends the record once its worth is settled. A ball that is out is
  // settled at once, with 0 points. A ball that is in takes the total points of a target hit, and
  // without a TargetHitEvent it is not sent, so its record stays unmarked for a later step.
  void Report(GameEntity& record, const GameEntity& ball, const GameEntity& practice) {
    match::PracticeHitBallEventComponent& event = record.practiceHitBallEvent();
    event.BallLandingPosition = ball.flightState().Trajectory().BouncePosition(1);  // of the player's stroke
    event.BallLandedInbounds = ball.isLandInbounds();
    event.BallPoints = 0;
    // Returning here keeps a target hit found in the same step from being credited to a ball that
    // is out.
    if (!event.BallLandedInbounds) return Send(record, practice);
    for (const GameEntity& hit : _hits) {
      event.BallPoints = hit.targetHitEvent().GetTotalPoints();
      Send(record, practice);
    }
  }

  // Expects a record that Report has completed. Besides the ball itself it stores the totals of
  // the practice so far, which the end and exit systems reset.
  void Send(GameEntity& record, const GameEntity& practice) {
    const match::PracticeHitBallEventComponent& event = record.practiceHitBallEvent();
    const match::PracticeScoreComponent& score = practice.practiceScore();
    // The mark hands the record to PracticeAnalyticsCleanupSystem, which destroys it. Without the
    // mark it would stay in _records and be reported again in the next step.
    record.isPracticeValidEvent(true);
    _analytics->TrainingCampHitBall({.Speed = event.BallSpeed,
                                     .SpeedOut = event.BallSpeedOut,
                                     .Distance = event.Distance,
                                     .Height = event.BallHeight,
                                     .RelativeHeight = event.BallRelativeHeight,
                                     .PlayerPosition = event.PlayerPosition,
                                     .LandingPosition = event.BallLandingPosition,
                                     .LandedInbounds = event.BallLandedInbounds,
                                     .Points = event.BallPoints});
    // Ticks times the length of a step give the time played, and the fraction is dropped: with a
    // step of 0.02, tick 1525 gives 30.5, which is stored as 30.
    const float elapsed = _contexts.time.FixedStep * static_cast<float>(practice.clock().Tick);
    _analytics->SetPracticeMemory(core::TruncToInt32(elapsed), score.Score, score.BallsIn, score.BallsOut);
  }

  // Kept for the length of a step, which Send reads at each report.
  const match::Contexts& _contexts;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  // _records holds the strokes to be reported, _hits the target hits that give a ball its points,
  // and _practices the entities that have both a score and a clock.
  const ecs::Group<match::GameEntity> _players, _balls, _records, _hits, _practices;
};

// Reports the statistics of a round when there is a PracticeRoundChange, such as
// PracticePointsTargetSequenceSystem creates when the targets move on. Each change is paired with
// each holder of statistics, so without a holder nothing is sent.
class PracticePointsTargetSequenceRoundChangeAnalyticsSystem : public ecs::IExecuteSystem {
 public:
  PracticePointsTargetSequenceRoundChangeAnalyticsSystem(match::Contexts& contexts,
                                                         std::shared_ptr<RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _changes(contexts.gameState.GetGroup(ReportStateMatcher::PracticeRoundChange)),
        _statistics(contexts.gameState.GetGroup(ReportStateMatcher::PracticePointsRoundStats)) {}

  void Execute() override {
    for (const GameStateEntity& change : _changes)
      for (const GameStateEntity& holder : _statistics) {
        const match::PracticePointsRoundStatsComponent& round = holder.practicePointsRoundStats();
        // The sum of the normalized stroke speeds, averaged below: 2.4 over 3 strokes gives 0.8. A
        // sum of 0 is sent as 0 without dividing, which covers a round without strokes.
        const float speeds = round.NormalizedStrokeSpeedAccumulator;
        // Side misses are taken off the out of court count so that no ball is reported under both:
        // 5 out of court with 2 of them at the side are sent as 3 and 2.
        _analytics->TutorialPointsRoundChanged(
            change.practiceRoundChange().Round,
            {.BallsHit = round.Hits,
             .InCourtMisses = round.InCourtMisses,
             .SideCourtMisses = round.SideCourtMisses,
             .OutCourtMisses = round.OutOfCourtMisses - round.SideCourtMisses,
             .SwipeMisses = round.MissedSwipes,
             .NormalizedSwipeSpeed = speeds > 0 ? speeds / static_cast<float>(round.Strokes) : 0,
             .TotalStrokes = round.Strokes});
      }
  }

 private:
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  const ecs::Group<match::GameStateEntity> _changes, _statistics;
};

// Removes events that all other systems have read by then.
class PracticeAnalyticsCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeAnalyticsCleanupSystem(match::Contexts& contexts)
      : _events(contexts.game.GetGroup(ReportMatcher::PracticeValidEvent)) {}

  void Execute() override {
    // The whole entity goes, not just the mark, and with it the event data it carries.
    for (GameEntity& event : _events) event.Destroy();
  }

 private:
  const ecs::Group<match::GameEntity> _events;
};

}  // namespace

// Names the reporting systems as one feature, then adds them and the cleanup to the registry.
void RegisterPracticeAnalyticsSystems(match::SystemRegistry& registry) {
  static const match::FeatureOrder features[] = {
      {"PracticeAnalyticsSystems",
       "Practice Analytics Systems",
       {"PracticeStartTrainingAnalyticsSystem", "PracticeEndTrainingAnalyticsSystem",
        "PracticeInterruptTrainingAnalyticsSystem", "PracticeBallHitAnalyticsSystem",
        "PracticePointsTargetSequenceRoundChangeAnalyticsSystem"}},
  };
  RegisterFeatures(registry, features);
  // One generic lambda serves all five reporting systems, because their constructors take the same
  // two arguments. The type_identity argument has no data and only tells the lambda which system
  // to add.
  const auto reporting = [&]<class System>(std::type_identity<System>) {
    match::AddSystem<System>(registry, [](match::MatchBuild& build) -> std::shared_ptr<System> {
      const auto analytics = build.Services.Find<RudaraAnalytics>();
      // Without the service the factory returns null instead of a system. That is why the systems
      // can use _analytics without testing it.
      return analytics ? std::make_shared<System>(build.Contexts, analytics) : nullptr;
    });
  };
  reporting(std::type_identity<PracticeStartTrainingAnalyticsSystem>());
  reporting(std::type_identity<PracticeEndTrainingAnalyticsSystem>());
  reporting(std::type_identity<PracticeInterruptTrainingAnalyticsSystem>());
  reporting(std::type_identity<PracticeBallHitAnalyticsSystem>());
  reporting(std::type_identity<PracticePointsTargetSequenceRoundChangeAnalyticsSystem>());
  // Added without asking for the service, so that valid events are destroyed even in a match that
  // reports nothing.
  match::AddSystem<PracticeAnalyticsCleanupSystem>(registry);
}

}  // namespace modes
