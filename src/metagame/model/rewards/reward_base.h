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
  int32_t Level = 0;  // for a card that is new to the player
};
using RewardMetadata = std::variant<WildcardCapResult, BagRewardMetadata, ItemRewardMetadata>;

struct RewardBase;
using RewardList = std::vector<std::shared_ptr<RewardBase>>;

// An amount of something that the player gets. The id says what it is: a card's id, a booster's,
// "softCurrency".
struct RewardBase {
  std::string Id;
  int32_t Quantity = 0;
  std::shared_ptr<const RewardMetadata> Metadata;

  const WildcardCapResult* WildcardCap() const { return std::get_if<WildcardCapResult>(Metadata.get()); }
  bool operator==(const RewardBase&) const = default;  // metadata must be the same object

  // Reads the list with this key. Entries with the same id are added up. A missing list is empty.
  static RewardList GetRewardContentFromJson(const json::Value& data, std::string_view rewardsKey);
  json::Value ToJson() const;  // as an entry of such a list
};

}  // namespace metagame
