#pragma once

#include "engine/core/task.h"
#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The prizes that players get for trophies, tour by tour.
class ITrophyRoadCache : public MetagameCache<ITrophyRoadCache> {
 public:
  virtual core::Task<> UpdateData() = 0;  // asks the back end
  // True if the grand tour currently has a trophy road of its own, and a character with that many trophies is
  // on it.
  virtual bool IsCharacterTrophiesOnGrandTour(int32_t trophies) const = 0;
  virtual void RegisterStarChampionChange() = 0;  // the number of changes in a season is limited
};

}  // namespace metagame
