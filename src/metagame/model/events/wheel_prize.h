#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// A prize of a prize wheel, as operators write it.
struct WheelPrize {
  std::string Id;  // of the item, skin or bag; a bag's subtype alone means a bag of the first tour
  int32_t Quantity = 0;
  std::string Category;  // "coins", "gems", "bags", "strings", "cards" or "skins"

  PackReward AsPackReward() const;
  std::string GetRewardID() const;  // the id that the prize has in a RewardBase
};

// Identifies the premium spin that an order pays for. It is sent in the field that holds the pack type of
// other orders.
struct WheelTicketOrder {
  std::string WheelID, TicketID, LiveopsTraceID;

  std::string ToPackType() const;
  // Returns nullopt for any other order.
  static std::optional<WheelTicketOrder> FromPackType(std::string_view packType);
};

}  // namespace metagame
