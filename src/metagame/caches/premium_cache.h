#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The pro pass: a subscription that opens the golden track of each battle pass and has other advantages.
class IMetagamePremiumCacheReadonly : public MetagameCache<IMetagamePremiumCacheReadonly> {
 public:
  virtual bool IsEnabled() const = 0;  // whether the game offers subscriptions
  virtual bool IsActive() const = 0;   // whether the player has a subscription now
  bool IsPurchaseBlocked = false;      // whether the player can't buy a subscription
};

}  // namespace metagame
