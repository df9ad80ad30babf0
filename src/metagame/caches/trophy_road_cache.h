/*
 * Defines a single question about a character's trophies: whether they're on the grand tour.
 */
#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

class ITrophyRoadCache : public MetagameCache<ITrophyRoadCache> {
 public:
  virtual bool IsCharacterTrophiesOnGrandTour(int32_t trophies) const = 0;
};

}  // namespace metagame
