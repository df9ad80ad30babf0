/*
 * Drives the HUD bar of a drill that has two goals in a row. On each run the system reads the
 * score entities: those without PracticeScoreOnStrongStroke feed the points goal, those with it
 * feed the goal of strong shots. When the points reach kDrillPoints, the bar is completed and set
 * up again for shots, and the step's statistics go to analytics. The flag _hasPoints lasts from
 * one run to the next, so the switch happens at the crossing and isn't repeated while the score
 * stays there.
 */
#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/gameplay_tutorial_progress_visual_component.h"
#include "match/model/components/practice_points_step_stats_component.h"
#include "match/model/components/practice_score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/system_registry.h"
#include "modes/practice/practice_steps.h"
#include "presentation/hud/tutorial_progress_view.h"
#include "ui/kit/localization/localizer.h"

namespace modes {

namespace {

using ProgressMatcher = match::GameMatcher;

// Shows on a drill's bar how far the player has come: first with points, then with strong shots.
class PracticeProgressSystem : public ecs::IExecuteSystem {
 public:
  PracticeProgressSystem(match::Contexts& contexts, std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _analytics(std::move(analytics)),
        _bars(contexts.game.GetGroup(ProgressMatcher::GameplayTutorialProgressVisual)),
        _points(contexts.game.GetGroup(
            ProgressMatcher::PracticeScore.NoneOf(ProgressMatcher::PracticeScoreOnStrongStroke))),
        _shots(contexts.game.GetGroup(ProgressMatcher::AllOf(ProgressMatcher::PracticeScore,
                                                             ProgressMatcher::PracticeScoreOnStrongStroke))),
        _statistics(contexts.gameState.GetGroup(match::GameStateMatcher::PracticePointsStepStats)) {}

  void Execute() override {
    // Passing "{0}" as the argument puts the placeholder back into the localized text, so the view
    // gets a text that still has room for a number.
    const auto withHole = [](std::string_view key) { return ui::Localizer::Localize(key, {"{0}"}).Text; };
    for (const match::GameEntity& bar : _bars) {
      presentation::GameplayTutorialProgressView& view = *bar.gameplayTutorialProgressVisual().Instance;
      for (const match::GameEntity& points : _points) {
        const int32_t score = points.practiceScore().Score;
        // Compares this run with the last one. If the score goes from 990 to 1010, the exchange
        // returns false and stores true, the one case that passes both checks below. At 1010 again
        // it returns true, and the loop moves on.
        const bool hadPoints = std::exchange(_hasPoints, score >= kDrillPoints);
        if (!_hasPoints) view.GoalUpdate(score);
        if (!_hasPoints || hadPoints) continue;
        view.GoalComplete();
        view.GoalSetup(kDrillStrongShots, withHole("tutorial_progress_shots_label_single"),
                       withHole("tutorial_progress_shots_label_multi"));
        ReportPoints();
      }
      // Shots beyond the goal are cut off, so a score of 6 still shows as 4.
      for (const match::GameEntity& shots : _shots)
        view.GoalUpdate(std::min(shots.practiceScore().Score, kDrillStrongShots));
    }
  }

 private:
  void ReportPoints() const {
    if (!_analytics) return;
    for (const match::GameStateEntity& entity : _statistics) {
      const match::PracticePointsStepStatsComponent& step = entity.practicePointsStepStats();
      // Mean speed per stroke; a step without strokes reports 0 instead of dividing by zero. The
      // out-of-court count below leaves out the side misses, which are reported on their own: 5
      // with 2 at the side gives 3.
      const float speed = step.Strokes > 0 ? step.NormalizedStrokeSpeedAccumulator / float(step.Strokes) : 0;
      _analytics->TutorialStepChanged(step.ElapsedTime, 0,
                                      {.BallsHit = step.Hits,
                                       .InCourtMisses = step.InCourtMisses,
                                       .SideCourtMisses = step.SideCourtMisses,
                                       .OutCourtMisses = step.OutOfCourtMisses - step.SideCourtMisses,
                                       .SwipeMisses = step.MissedSwipes,
                                       .NormalizedSwipeSpeed = speed,
                                       .TotalStrokes = step.Strokes});
    }
  }

  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const ecs::Group<match::GameEntity> _bars, _points, _shots;
  const ecs::Group<match::GameStateEntity> _statistics;
  bool _hasPoints = false;  // true once the player has kDrillPoints
};

}  // namespace

void RegisterPracticeProgress(match::SystemRegistry& registry) {
  match::AddSystem<PracticeProgressSystem>(registry, [](match::MatchBuild& build) {
    return std::make_shared<PracticeProgressSystem>(build.Contexts,
                                                    build.Services.Find<analytics::RudaraAnalytics>());
  });
}

}  // namespace modes
