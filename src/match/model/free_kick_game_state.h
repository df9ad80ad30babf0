#pragma once

#include "engine/core/json.h"
#include "match/model/free_kick_ball_outcome.h"

namespace match {

struct FreeKickBallResult {
  FreeKickBallOutcome Outcome = FreeKickBallOutcome::None;
  int32_t Score = 0;
  bool Crossed = false;  // the goal's line, so far beside its middle and so high
  float CrossX = 0, CrossY = 0;
};

// How a free kick match stands.
class FreeKickGameState {
 public:
  std::string MatchId;
  bool IsTutorial = false, IsForcedTutorial = false;
  int32_t MaxScore = 0;

  bool IsInitializationFinished = false;
  int32_t BallsLaunched = 0, BallsResolved = 0;
  int32_t Score = 0;
  FreeKickBallOutcome LastBallOutcome = FreeKickBallOutcome::None;
  std::vector<FreeKickBallResult> ScoreTracker;  // a ball after the other

  // As the back end reads them.
  json::Value ProgressReport() const;
  json::Value FinishReport() const;

 private:
  json::Value Report() const;
};

}  // namespace match
