#pragma once

#include "engine/core/task.h"
#include "metagame/model/leagues/league_points.h"

namespace metagame {

// Tells how many points the matches of a league give.
class ILeaguePointsInfoCache {
 public:
  virtual ~ILeaguePointsInfoCache() = default;
  virtual core::Task<LeaguePointsTables> GetMatchInfo() = 0;  // asks the back end only once
};

}  // namespace metagame
