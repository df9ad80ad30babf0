/*
 * Records values of each rally's last stroke and decides whether a game is won. Both register
 * methods share one helper, which grows the list on demand.
 */
#include "match/model/components/score_component.h"

namespace match {

static void Register(std::vector<float>& values, float value, int32_t rallyIndex) {
  // A negative index counts as rally 0.
  const size_t index = static_cast<size_t>(std::max(rallyIndex, 0));
  // Skipped rallies get this value too: with one entry so far, index 3 fills entries 1 to 3.
  if (values.size() <= index) values.resize(index + 1, value);
  values[index] = value;
}

void ScoreComponent::RegisterLastStrokeRadialErrorCandidate(float radialError, int32_t rallyIndex) {
  Register(LastStrokeRadialError, radialError, rallyIndex);
}

void ScoreComponent::RegisterLastStrokeBallScoreCandidate(float ballScore, int32_t rallyIndex) {
  Register(LastStrokeBallScore, ballScore, rallyIndex);
}

bool ScoreComponent::IsGame(int32_t pointsToWinGame) const {
  const int32_t leader = std::max(ScoreTeamA, ScoreTeamB);
  // With 7 points to win, 7:5 is a game, 7:6 isn't, and 8:7 is.
  return leader > pointsToWinGame || (leader == pointsToWinGame && std::abs(ScoreTeamA - ScoreTeamB) > 1);
}

}  // namespace match
