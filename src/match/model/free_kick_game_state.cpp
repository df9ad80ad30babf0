/*
 * Turns a free kick match's score and ball results into the back end's JSON. Both public reports
 * start from the same Report, then add the one field in which they differ.
 */
#include "match/model/free_kick_game_state.h"

namespace match {

json::Value FreeKickGameState::Report() const {
  json::Value balls = json::Array();
  for (const FreeKickBallResult& ball : ScoreTracker) {
    json::Value result = json::Object({{"outcome", core::Name(ball.Outcome)}, {"score", ball.Score}});
    // Without a crossing, CrossX and CrossY are just their zero defaults, so no position is
    // written.
    if (ball.Crossed) result.Set("position", json::Object({{"x", ball.CrossX}, {"y", ball.CrossY}}));
    balls.Add(std::move(result));
  }
  return json::Object({{"gameType", "free_kick"},
                       {"result", json::Object({{"goals", Score}, {"scoreTracker", std::move(balls)}})}});
}

json::Value FreeKickGameState::ProgressReport() const {
  json::Value report = Report();
  // Progress is counted in resolved balls here, not in time.
  report.Set("gameTicks", BallsResolved);
  return report;
}

json::Value FreeKickGameState::FinishReport() const {
  json::Value report = Report();
  report.Set("matchId", MatchId);
  return report;
}

}  // namespace match
