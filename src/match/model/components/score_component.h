#pragma once

#include "match/model/team.h"

namespace match {

// The points, and the course of the match so far.
struct ScoreComponent {
  int32_t ScoreTeamA = 0, ScoreTeamB = 0;
  std::deque<Team> ScoreHistory, ServeHistory;  // by point
  std::deque<int32_t> RallyLengths;
  std::vector<float> LastStrokeRadialError, LastStrokeBallScore;  // by rally
  int32_t CurrentRallyLength = 0;

  int32_t GetTeamScore(Team team) const { return team == Team::A ? ScoreTeamA : ScoreTeamB; }
  int32_t GetOpponentTeamScore(Team myTeam) const { return myTeam == Team::A ? ScoreTeamB : ScoreTeamA; }

  // Called for each stroke. Each call replaces the rally's earlier value, so the last stroke's remains.
  void RegisterLastStrokeRadialErrorCandidate(float radialError, int32_t rallyIndex);
  void RegisterLastStrokeBallScoreCandidate(float ballScore, int32_t rallyIndex);

  // True if a team has won: with exactly `pointsToWinGame` points if it leads by at least two, or with more
  // than `pointsToWinGame` points and any lead.
  bool IsGame(int32_t pointsToWinGame) const;
};

}  // namespace match
