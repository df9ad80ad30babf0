#pragma once

#include "engine/core/task.h"
#include "metagame/caches/metagame_cache.h"

namespace metagame {

class ITrophyRoadCache : public MetagameCache<ITrophyRoadCache> {
 public:
  virtual core::Task<> UpdateData() = 0;  // asks the back end
  virtual bool IsCharacterTrophiesOnGrandTour(int32_t trophies) const = 0;
  virtual void RegisterStarChampionChange() = 0;  // there are only so many in a season
};

}  // namespace metagame
