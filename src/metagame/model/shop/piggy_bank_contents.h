#pragma once

#include "metagame/model/shop/metagame_piggy_bank_config.h"

namespace metagame {

// The contents of piggy banks. Clients and the back end both compute them here, so that they agree.
float GetFillRate(const PiggyBank& bank, int32_t points);  // at most 1
std::vector<PiggyBankReward> GetCurrentRewards(const PiggyBank& bank, int32_t points);
bool CanBeBought(const MetagamePiggyBankConfig& config, const PiggyBank& bank, int32_t points);

// Returns the coins that a match adds. Zero for a tour without rates, as that is no reason to fail at the end
// of a match.
int32_t GetCoinsOfMatch(const MetagameCoinsPiggyBankConfiguration& config, std::string_view tourId,
                        int32_t points, int32_t coinsInBank);

}  // namespace metagame
