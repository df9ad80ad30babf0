#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The season's reward tracks.
class IMetagameSeasonCache : public MetagameCache<IMetagameSeasonCache> {
 public:
  virtual void UnlockPremiumTrack() = 0;
  virtual int32_t IncrementScore(int32_t amount) = 0;  // returns how many points were added
};

}  // namespace metagame
