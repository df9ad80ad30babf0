#pragma once

#include "metagame/model/rewards/wildcard_cap.h"

namespace metagame {

namespace RewardIds {
inline constexpr std::string_view kSoftCurrencyRewardId = "softCurrency",
                                  kHardCurrencyRewardId = "hardCurrency",
                                  kBullseyeTicketRewardId = "bullseyeTicket",
                                  kTowerOfFortuneTicketRewardId = "towerOfFortuneTicket",
                                  kSurpriseRewardId = "surprise_reward";
}

struct BagRewardMetadata {
  int32_t ChestRerolls = 0;
};
struct ItemRewardMetadata {
  int32_t Level = 0;  // of a card that is new to the player
};
using RewardMetadata = std::variant<WildcardCapResult, BagRewardMetadata, ItemRewardMetadata>;

struct RewardBase;
using RewardList = std::vector<std::shared_ptr<RewardBase>>;

// So many of something that the player gets. What it is its id says: a card's, a booster's, "softCurrency".
struct RewardBase {
  std::string Id;
  int32_t Quantity = 0;
  std::shared_ptr<const RewardMetadata> Metadata;

  const WildcardCapResult* WildcardCap() const { return std::get_if<WildcardCapResult>(Metadata.get()); }
  bool operator==(const RewardBase&) const = default;  // and the very same metadata

  // The list under the key, with one entry an id. A missing list is empty.
  static RewardList GetRewardContentFromJson(const json::Value& data, std::string_view rewardsKey);
  json::Value ToJson() const;  // as such lists have it
};

}  // namespace metagame
