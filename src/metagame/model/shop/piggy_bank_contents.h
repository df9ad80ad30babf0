#pragma once

#include "metagame/model/shop/metagame_piggy_bank_config.h"

namespace metagame {

// What is in piggy banks. Clients and the back end compute it alike.
float GetFillRate(const PiggyBank& bank, int32_t points);  // at most 1
std::vector<PiggyBankReward> GetCurrentRewards(const PiggyBank& bank, int32_t points);
bool CanBeBought(const MetagamePiggyBankConfig& config, const PiggyBank& bank, int32_t points);

// What a match adds to the coins. A tour without rates adds none: no reason to break the end of a match.
int32_t GetCoinsOfMatch(const MetagameCoinsPiggyBankConfiguration& config, std::string_view tourId,
                        int32_t points, int32_t coinsInBank);

}  // namespace metagame
