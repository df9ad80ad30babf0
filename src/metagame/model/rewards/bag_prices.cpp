/*
 * Prices the skipping of a bag's waiting time in gems. The costs form bands by hours left, each
 * with its own rate. GetChestAccelerationCost prices the part of the time within the highest band
 * that applies, and SecondsToHardCurrency repeats this from the top band down until no time is
 * left. GetHardCurrencyAmountToForceOpen chooses which waiting time to price from the bag's state.
 */
#include "metagame/model/rewards/bag_prices.h"

#include "foundation/time/clock.h"

namespace metagame {
namespace {

// Returns a price in whole gems, rounded up. Without a valid rate it is unaffordable rather than free.
int32_t Gems(int64_t amount, float perGem) {
  constexpr int32_t most = std::numeric_limits<int32_t>::max();
  if (amount <= 0) return 0;
  const float gems = std::ceil(static_cast<float>(amount) / perGem);
  // The limit is checked before the cast, because converting a float that does not fit into an
  // int32_t is undefined.
  return perGem > 0 && gems < static_cast<float>(most) ? static_cast<int32_t>(gems) : most;
}

}  // namespace

AccelerationPrice GetChestAccelerationCost(AccelerationCosts costs, int64_t timeRemaining) {
  // Searches from the most hours down, so the first match is the highest band. The comparison is
  // strict: exactly 3 hours left belongs to the band below the one that starts at 3.
  const auto band = std::find_if(costs.rbegin(), costs.rend(), [&](const MatchChestAccelerationCost& cost) {
    return static_cast<float>(timeRemaining) / 3600 > static_cast<float>(cost.HoursRemaining);
  });
  if (band == costs.rend()) return {};
  const int64_t seconds = timeRemaining - int64_t{band->HoursRemaining} * 3600;
  return {Gems(seconds, static_cast<float>(band->SecondsPerGem)), seconds};
}

int32_t SecondsToHardCurrency(AccelerationCosts costs, int64_t seconds) {
  int64_t gems = 0;
  while (seconds > 0) {
    const AccelerationPrice price = GetChestAccelerationCost(costs, seconds);
    // Stops when no band applies, as with an empty list; the loop would otherwise never end.
    if (price.gems < 1 || price.seconds < 1) break;
    gems += price.gems;
    // With 600 seconds per gem from 0 hours and 900 from 3 hours, 4 hours cost 3600 / 900 = 4 gems
    // for the top hour, then 10800 / 600 = 18 for the rest, 22 in all.
    seconds -= price.seconds;
  }
  return static_cast<int32_t>(std::min<int64_t>(gems, std::numeric_limits<int32_t>::max()));
}

int64_t SecondsToCollect(int64_t timeToCollect, const foundation::IClock& clock) {
  return timeToCollect - clock.Now();
}

int32_t GetHardCurrencyAmountToForceOpen(AccelerationCosts costs, MetagameBagState state, int64_t unlockAt,
                                         int64_t secondsToOpen, const foundation::IClock& clock) {
  switch (state) {
    case MetagameBagState::BAG_READY_TO_OPEN:
    case MetagameBagState::BAG_QUEUED: return SecondsToHardCurrency(costs, secondsToOpen);
    case MetagameBagState::BAG_OPENING:
      // The game's clock may be behind the back end's. Opening never costs more than before the unlocking.
      return SecondsToHardCurrency(costs, std::min(SecondsToCollect(unlockAt, clock), secondsToOpen));
    // An empty bag or one ready to collect has no waiting time to buy off.
    default: return 0;
  }
}

}  // namespace metagame
