#pragma once

#include "match/model/pop_a_barrel_match_data.h"

namespace match {

// The machine's last shot.
struct PopABarrelBallLaunch {
  int32_t BallLaunchInterval = 0;  // index among the match's intervals
  bool IsBomb = false;
  int32_t ShotQueueIndex = 0;
};

// How many barrels were broken: by position, by template, and by both.
struct PopABarrelStatsAnalytics {
  using Counts = core::OrderedMap<std::string, int32_t>;
  Counts BarrelsPerPosition, BarrelsPerTemplate, BarrelsPerTemplatePosition;

  PopABarrelStats ToTexts() const;  // as ["a":3"b":1], or empty if nothing was counted
};

// A running pop-a-barrel match: what the back end set up, and how it has gone so far.
class PopABarrelGameState : public PopABarrelMatchData {
 public:
  // The match adds its points to `initialXp`, which the player already had.
  PopABarrelGameState(PopABarrelMatchData match, int32_t initialXp, int32_t rejoinBallLaunchSampleRate);

  static constexpr float SecondsToBegin = 2;
  const float TotalGameTime;                 // in seconds, after SecondsToBegin
  const int32_t RejoinBallLaunchSampleRate;  // shots between two progress reports, which let players rejoin

  int32_t Level = -1;  // the player's level in the event, for the final report
  bool IsInitializationFinished = false, IsGameStarted = false;
  int32_t Ticks = 0;
  PopABarrelBallLaunch BallLaunch;
  PopABarrelStatsAnalytics Stats;

  const PopABarrelBarrelTemplate* FindTemplate(
      std::string_view templateId) const;  // null if the match has no such template
  int32_t CalculateMatchXp() const;

  // In the back end's format.
  json::Value ProgressReport() const;
  json::Value FinishReport() const;

 private:
  json::Value Report() const;

  const int32_t _initialXp;
  std::map<std::string, const PopABarrelBarrelTemplate*, std::less<>> _barrelTemplates;
};

}  // namespace match
