/*
 * Turns the Point on a state whose review has expired into score, goal count and history. It works
 * only while Expired and a review mark are both present, which is the short time before
 * IntermissionSystem removes them. A state marked ScoreIncreaseSkip gets no points, and the mark
 * is used up in the process.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/football_goals_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/football_court.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using S = GameStateMatcher;

// Adds a decided point to the score when its review is over.
class ScoreUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit ScoreUpdateSystem(Contexts& contexts)
      : _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point, S::Score, S::Rules, S::Expired)
                                                .AndAnyOf(S::OfficialReview, S::NoReview)
                                                .NoneOf(S::ScoreIncreaseSkip))),
        _skipped(contexts.gameState.GetGroup(
            S::AllOf(S::ScoreIncreaseSkip, S::Expired).AndAnyOf(S::OfficialReview, S::NoReview))) {}

  void Execute() override {
    for (GameStateEntity& state : _points) {
      const auto [scoringTeam, isGoal] = state.point();
      ScoreComponent& score = state.score();
      // Football rules are read only for a goal, so other points don't need that component.
      const int32_t earned = isGoal ? state.footballRules().FootballGameplay->GoalScoreMultiplier : 1;
      const int32_t toWin = state.rules().Rules->PointsToWinGame();
      if (scoringTeam == Team::A) {
        IncreasePlayerScore(score.ScoreTeamA, score.ScoreTeamB, toWin, earned);
      } else {
        IncreasePlayerScore(score.ScoreTeamB, score.ScoreTeamA, toWin, earned);
      }
      if (isGoal) {
        FootballGoalsComponent& goals = state.footballGoals();
        // Counts goals, not points, so it rises by one whatever the multiplier.
        ++(scoringTeam == Team::A ? goals.GoalsTeamA : goals.GoalsTeamB);
      }
      // One entry per decided point, even if a goal earned several or the point only lowered the
      // opponent's score.
      score.ScoreHistory.push_back(scoringTeam);
    }
    // Must follow the loop above: without the mark the state would match _points and score after
    // all.
    for (GameStateEntity& state : _skipped) state.isScoreIncreaseSkip(false);
  }

  // If the opponent already has the points to win, the first point earned takes one of theirs instead.
  static void IncreasePlayerScore(int32_t& playerPoints, int32_t& opponentPoints, int32_t pointsToWinGame,
                                  int32_t pointsEarned) {
    // At 7 to win with the opponent on 7, one earned point makes it 6 and adds nothing to the
    // player; three earned points make it 6 and add two.
    if (opponentPoints >= pointsToWinGame) {
      --opponentPoints;
      --pointsEarned;
    }
    // Keeps the score from falling when nothing was earned and the step above took the amount to
    // -1.
    playerPoints += std::max(pointsEarned, 0);
  }

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameStateEntity> _skipped;
};

}  // namespace

void RegisterScoreUpdateSystem(SystemRegistry& registry) { AddSystem<ScoreUpdateSystem>(registry); }

}  // namespace match
