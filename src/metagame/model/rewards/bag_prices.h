#pragma once

#include "engine/core/enumeration.h"

namespace foundation {
class IClock;
}

namespace metagame {

ENUM(MetagameBagState, int32_t, BAG_EMPTY, BAG_READY_TO_OPEN, BAG_QUEUED, BAG_OPENING, BAG_COLLECT)

// How much waiting a gem saves while more than these hours are left.
struct MatchChestAccelerationCost {
  int32_t HoursRemaining = 0, SecondsPerGem = 0;
};
using AccelerationCosts = std::span<const MatchChestAccelerationCost>;  // by hours, ascending

struct AccelerationPrice {
  int32_t gems = 0;
  int64_t seconds = 0;  // what they save
};
// Of the waiting above the highest band's hours alone.
AccelerationPrice GetChestAccelerationCost(AccelerationCosts costs, int64_t timeRemaining);
// Of all of it, each band at its own rate.
int32_t SecondsToHardCurrency(AccelerationCosts costs, int64_t seconds);

int64_t SecondsToCollect(int64_t timeToCollect, const foundation::IClock& clock);  // negative once it's there
// Gems to open a bag now that takes so many seconds, or is open at a Unix time.
int32_t GetHardCurrencyAmountToForceOpen(AccelerationCosts costs, MetagameBagState state, int64_t unlockAt,
                                         int64_t secondsToOpen, const foundation::IClock& clock);

}  // namespace metagame
