#pragma once

#include "metagame/caches/bag_cache.h"

namespace metagame {

// For programs whose players have no bags.
class NullMetagameBagCache final : public IMetagameBagCache {
 public:
  int32_t GetHardCurrencyAmountToForceOpen(int32_t) const override { return 0; }
  void CollectedPrize(int32_t) override {}
};

}  // namespace metagame
