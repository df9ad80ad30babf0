#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The season's reward tracks.
class IMetagameSeasonCache : public MetagameCache<IMetagameSeasonCache> {
 public:
  virtual void UnlockPremiumTrack() = 0;
};

}  // namespace metagame
