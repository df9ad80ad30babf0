#pragma once

#include "engine/core/enumeration.h"

namespace foundation {
class IClock;
}

namespace metagame {

ENUM(MetagameBagState, int32_t, BAG_EMPTY, BAG_READY_TO_OPEN, BAG_QUEUED, BAG_OPENING, BAG_COLLECT)

// How much waiting time a gem saves while more than these hours are left.
struct MatchChestAccelerationCost {
  int32_t HoursRemaining = 0, SecondsPerGem = 0;
};
using AccelerationCosts = std::span<const MatchChestAccelerationCost>;  // sorted by hours, ascending

struct AccelerationPrice {
  int32_t gems = 0;
  int64_t seconds = 0;  // the waiting time that these gems save
};
// Returns the price for skipping only that part of the waiting time to which the current rate applies.
AccelerationPrice GetChestAccelerationCost(AccelerationCosts costs, int64_t timeRemaining);
// Returns the gems for all of the waiting time, each part of it at its own rate.
int32_t SecondsToHardCurrency(AccelerationCosts costs, int64_t seconds);

// Negative once the time is over.
int64_t SecondsToCollect(int64_t timeToCollect, const foundation::IClock& clock);
// The gems for opening a bag now. `unlockAt` (Unix time) counts for a bag that is opening, `secondsToOpen`
// for others.
int32_t GetHardCurrencyAmountToForceOpen(AccelerationCosts costs, MetagameBagState state, int64_t unlockAt,
                                         int64_t secondsToOpen, const foundation::IClock& clock);

}  // namespace metagame
