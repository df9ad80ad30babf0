#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The bags that matches have brought, by their places.
class IMetagameBagCache : public MetagameCache<IMetagameBagCache> {
 public:
  virtual int32_t GetHardCurrencyAmountToForceOpen(int32_t index) const = 0;  // now
  virtual void CollectedPrize(int32_t index) = 0;                             // its place is free again
};

}  // namespace metagame
