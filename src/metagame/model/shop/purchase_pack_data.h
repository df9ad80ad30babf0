#pragma once

#include "engine/core/json.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/shop/buy_info.h"

namespace foundation {
class IClock;
}

namespace metagame {

// A pack of the shop or of an offer.
struct PurchasePackData {
  std::string Id, NameKey;
  std::string MinTour;  // the lowest tour that it is meant for; empty: all
  metagame::BuyInfo BuyInfo;
  PackReward Reward;
  json::Value Metadata = json::Object();  // further fields, which depend on the kind of pack

  // Throws if there is no price or no reward.
  static PurchasePackData Read(const json::Value& data);
};

// A pack of gems that the shop recommends for a while.
struct GemUpsellData {
  std::shared_ptr<const PurchasePackData> Pack;
  int64_t ValidUntil = 0;  // Unix seconds

  GemUpsellData(std::shared_ptr<const PurchasePackData> pack, std::string_view endTime);
  int64_t TimeLeft(const foundation::IClock& clock) const;  // seconds, not below 0
};

}  // namespace metagame
