/*
 * Computes what a piggy bank holds and when it can be bought, from its configuration and the
 * points or coins collected so far.
 */
#include "metagame/model/shop/piggy_bank_contents.h"

#include "engine/core/numbers.h"

namespace metagame {

float GetFillRate(const PiggyBank& bank, int32_t points) {
  return std::min(1.f, static_cast<float>(points) / static_cast<float>(bank.MaxPoints));
}

std::vector<PiggyBankReward> GetCurrentRewards(const PiggyBank& bank, int32_t points) {
  std::vector<PiggyBankReward> rewards = bank.Rewards;
  // Fractions are dropped: at 150 of 200 points, an amount of 10 becomes 7. Rewards that come to 0
  // stay in the list.
  for (PiggyBankReward& reward : rewards)
    reward.Amount = core::TruncToInt32(GetFillRate(bank, points) * static_cast<float>(reward.Amount));
  return rewards;
}

bool CanBeBought(const MetagamePiggyBankConfig& config, const PiggyBank& bank, int32_t points) {
  // The threshold is rounded down, so with 0.5 of 25 points 12 are enough.
  return points >= core::TruncToInt32(config.ThresholdToOpen * bank.MaxPoints);
}

int32_t GetCoinsOfMatch(const MetagameCoinsPiggyBankConfiguration& config, std::string_view tourId,
                        int32_t points, int32_t coinsInBank) try {
  const int32_t rate = config.GetSoftCurrencyPerPoints(tourId, coinsInBank);
  // Truncated once, after multiplying: 0.5 * 3 points * 5 coins gives 7.
  return core::TruncToInt32(config.FillingRatioMultiplier * static_cast<float>(points) *
                            static_cast<float>(rate));
} catch (const core::OutOfRange&) {
  return 0;
}

}  // namespace metagame
