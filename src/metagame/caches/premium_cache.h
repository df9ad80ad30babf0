#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The pro pass: a subscription that opens the golden track of each battle pass, and brings more beside it.
class IMetagamePremiumCacheReadonly : public MetagameCache<IMetagamePremiumCacheReadonly> {
 public:
  virtual bool IsEnabled() const = 0;  // the game has subscriptions
  virtual bool IsActive() const = 0;   // he has one now
  bool IsPurchaseBlocked = false;      // he can't get one
};

}  // namespace metagame
