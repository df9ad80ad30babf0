#pragma once

#include "engine/core/json.h"
#include "match/model/free_kick_ball_outcome.h"

namespace match {

struct FreeKickBallResult {
  FreeKickBallOutcome Outcome = FreeKickBallOutcome::None;
  int32_t Score = 0;
  bool Crossed = false;          // whether the ball crossed the goal line
  float CrossX = 0, CrossY = 0;  // where the ball crossed the line: x and height
};

// The state of a free kick match.
class FreeKickGameState {
 public:
  std::string MatchId;
  bool IsTutorial = false, IsForcedTutorial = false;
  int32_t MaxScore = 0;

  bool IsInitializationFinished = false;
  int32_t BallsLaunched = 0, BallsResolved = 0;
  int32_t Score = 0;
  FreeKickBallOutcome LastBallOutcome = FreeKickBallOutcome::None;
  std::vector<FreeKickBallResult> ScoreTracker;  // one entry per ball

  // In the back end's format.
  json::Value ProgressReport() const;
  json::Value FinishReport() const;

 private:
  json::Value Report() const;
};

}  // namespace match
