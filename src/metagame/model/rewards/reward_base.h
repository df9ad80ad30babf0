#pragma once

#include "engine/core/json.h"

namespace metagame {

namespace RewardIds {
inline constexpr std::string_view kSoftCurrencyRewardId = "softCurrency",
                                  kHardCurrencyRewardId = "hardCurrency",
                                  kBullseyeTicketRewardId = "bullseyeTicket",
                                  kTowerOfFortuneTicketRewardId = "towerOfFortuneTicket",
                                  kSurpriseRewardId = "surprise_reward";
}

// So many of something that the player gets.
struct RewardBase {
  std::string Id;
  int32_t Quantity = 0;
  json::Value Metadata;

  // The list under the key, with one entry an id. A missing list is empty.
  static std::vector<RewardBase> GetRewardContentFromJson(const json::Value& data,
                                                          std::string_view rewardsKey);
};

}  // namespace metagame
