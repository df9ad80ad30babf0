#pragma once

#include "match/model/pop_a_barrel_match_data.h"

namespace match {

// The machine's last shot.
struct PopABarrelBallLaunch {
  int32_t BallLaunchInterval = 0;  // which of the match's, from 0
  bool IsBomb = false;
  int32_t ShotQueueIndex = 0;
};

// How often which barrels were broken where.
struct PopABarrelStatsAnalytics {
  using Counts = core::OrderedMap<std::string, int32_t>;
  Counts BarrelsPerPosition, BarrelsPerTemplate, BarrelsPerTemplatePosition;

  PopABarrelStats ToTexts() const;  // ["a":3"b":1], nothing for none
};

// A pop-a-barrel match that runs: what the back end set up, and what the player has made of it.
class PopABarrelGameState : public PopABarrelMatchData {
 public:
  // Points that he has brought along are counted on from there.
  PopABarrelGameState(PopABarrelMatchData match, int32_t initialXp, int32_t rejoinBallLaunchSampleRate);

  static constexpr float SecondsToBegin = 2;
  const float TotalGameTime;                 // seconds, after these
  const int32_t RejoinBallLaunchSampleRate;  // shots between two reports, so that he can come back

  int32_t Level = -1;  // his own in the event, which the last report names
  bool IsInitializationFinished = false, IsGameStarted = false;
  int32_t Ticks = 0;
  PopABarrelBallLaunch BallLaunch;
  PopABarrelStatsAnalytics Stats;

  const PopABarrelBarrelTemplate* FindTemplate(
      std::string_view templateId) const;  // null: the match has none
  int32_t CalculateMatchXp() const;

  // As the back end reads them.
  json::Value ProgressReport() const;
  json::Value FinishReport() const;

 private:
  json::Value Report() const;

  const int32_t _initialXp;
  std::map<std::string, const PopABarrelBarrelTemplate*, std::less<>> _barrelTemplates;
};

}  // namespace match
