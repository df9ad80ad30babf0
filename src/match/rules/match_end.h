#pragma once

#include "match/model/team.h"
#include "match/netcode/messages/end_match_player_result.h"

// What a match tells its server at the end.

namespace match {

struct IndividualMatchStats {
  int32_t ServerWinner = 0, VolleyWinner = 0, BackhandWinner = 0, ForehandWinner = 0;
  // Rallies won with the help of a skill of the racket's string.
  int32_t LongcatchWonRally = 0, QuickCatchWonRally = 0, PowerBuffWonRally = 0;
  float StaminaBefore = 0, StaminaConsumed = 0;
  // How many inputs were for ticks that the client can have reached, and how far ahead the others were.
  int32_t ValidInputCount = 0, InvalidInputCount = 0;
  int32_t InvalidTickMin = 0, InvalidTickMinClientTick = 0;
  int32_t InvalidTickMax = 0, InvalidTickMaxClientTick = 0;
  float InvalidTickMean = 0;
  int32_t InvalidTickFirstValue = 0, InvalidTickFirstClientTick = 0;
  int32_t InvalidTickLastValue = 0, InvalidTickLastClientTick = 0;
};

// The course of the match.
struct ServerMatchReport {
  std::deque<Team> ScoreHistory, ServeHistory;
  std::deque<int32_t> RallyLengths;
  float MatchDuration = 0;  // seconds
  std::vector<float> LastStrokeRadialError, LastStrokeBallScore;
  std::string TerrainType;
};

struct MatchEnd {
  struct TeamResult {
    match::Team Team = match::Team::None;
    int32_t Score = 0;
    std::optional<match::FootballGoals> FootballGoals;
  };
  struct PlayerResult {
    int32_t Id = 0;
    std::string ItemId, PackId;  // the racket string played with; empty without one
    IndividualMatchStats Stats;
    match::SignatureMoveMatchStats SignatureMoveStats;
  };

  std::array<TeamResult, 2> Teams;
  std::vector<PlayerResult> Players;
  std::vector<int32_t> Forfeiters;
  // The longest run of steps without a running timer, and the tick when it began.
  int32_t MaxTicksUnhealthy = 0, MaxUnhealthyGlobalTickBegin = 0;
  ServerMatchReport Report;
};

// How a recorded match ended.
struct ReplayOutcome {
  bool recorded = false;
  int32_t scoreTeamA = 0, scoreTeamB = 0;
  Team winner = Team::None;
};

}  // namespace match
