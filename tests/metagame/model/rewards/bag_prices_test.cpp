/*
 * Checks how a remaining waiting time turns into a price in hard currency, first for plain
 * durations and then for a bag in a given state.
 */
#include "metagame/model/rewards/bag_prices.h"

#include <gtest/gtest.h>

#include "metagame/model/clock_at.h"

namespace metagame {
namespace {

constexpr int32_t kMost = std::numeric_limits<int32_t>::max();
// Pairs of a lower bound in hours and the seconds that one unit buys from there on. The parts add
// up: 12 hours cost 10800 / 360 + 18000 / 600 + 14400 / 900 = 30 + 30 + 16 = 76. A started unit is
// charged in full, so 36 seconds cost 1.
constexpr std::array<MatchChestAccelerationCost, 3> kCosts{{{0, 360}, {3, 600}, {8, 900}}};

TEST(BagPrices, EachBandOfTheWaitingHasItsRate) {
  constexpr std::pair<double, int32_t> cases[] = {{0, 0}, {-1, 0}, {0.01, 1}, {3, 30}, {8, 60}, {12, 76}};
  for (const auto& [hours, gems] : cases)
    EXPECT_EQ(SecondsToHardCurrency(kCosts, static_cast<int64_t>(hours * 3600)), gems) << hours;
  EXPECT_EQ(SecondsToHardCurrency({}, 3600), 0);
  // A rate of 0 can't be divided by: any wait then costs the maximum, and no wait costs nothing.
  constexpr MatchChestAccelerationCost noRate[] = {{0, 0}};
  EXPECT_EQ(SecondsToHardCurrency(noRate, 5), kMost);
  EXPECT_EQ(SecondsToHardCurrency(noRate, 0), 0);
}

TEST(BagPrices, ABagCostsWhatIsLeftOfItsWaiting) {
  const auto price = [](MetagameBagState state, int64_t secondsLeft = 3 * 3600) {
    return GetHardCurrencyAmountToForceOpen(kCosts, state, 1000 + secondsLeft, 8 * 3600, ClockAt(1000));
  };
  // A queued bag hasn't started, so it costs its full 8 hours whatever its unlock time says.
  EXPECT_EQ(price(MetagameBagState::BAG_QUEUED), 60);
  EXPECT_EQ(price(MetagameBagState::BAG_OPENING), 30);
  // The remaining time is capped at the full 8 hours; without the cap the 3 extra seconds would
  // round up to 61.
  EXPECT_EQ(price(MetagameBagState::BAG_OPENING, 8 * 3600 + 3), 60) << "this clock is behind the back end's";
  EXPECT_EQ(price(MetagameBagState::BAG_COLLECT), 0);
}

}  // namespace
}  // namespace metagame
