#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The bags that the player has won in matches. `index` is a bag's place.
class IMetagameBagCache : public MetagameCache<IMetagameBagCache> {
 public:
  virtual int32_t GetHardCurrencyAmountToForceOpen(int32_t index) const = 0;  // the price for opening it now
  virtual void CollectedPrize(int32_t index) = 0;                             // frees the bag's place
};

}  // namespace metagame
