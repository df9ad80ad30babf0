#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// What a prize wheel gives, as operators write it.
struct WheelPrize {
  std::string Id;  // of what it is; bags may be named by their subtype alone, then they are the first tour's
  int32_t Quantity = 0;
  std::string Category;  // "coins", "gems", "bags", "strings", "cards" or "skins"

  PackReward AsPackReward() const;
  std::string GetRewardID() const;  // under which cards and analytics know it
};

// The order of a premium spin tells the back end which one, in the text that is other orders' kind.
struct WheelTicketOrder {
  std::string WheelID, TicketID, LiveopsTraceID;

  std::string ToPackType() const;
  static std::optional<WheelTicketOrder> FromPackType(
      std::string_view packType);  // none: it is another order
};

}  // namespace metagame
