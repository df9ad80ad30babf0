#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The player's subscription.
class IMetagamePremiumCacheReadonly : public MetagameCache<IMetagamePremiumCacheReadonly> {
 public:
  virtual bool IsEnabled() const = 0;  // the game has subscriptions
  virtual bool IsActive() const = 0;   // he has one now
  bool IsPurchaseBlocked = false;      // he can't get one
};

}  // namespace metagame
