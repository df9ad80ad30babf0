#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/shop/buy_info.h"

namespace metagame {

// Products for money, with the prices that the back end expects in the device's store. Documents give them in
// whole US dollars, while stores charge a cent less.
class MetagameShopConfig {
 public:
  static constexpr std::string_view WelcomePackSKU =
      "com.orvaneworks.courtfall.gems.arena1pack.promotion.alternative1";

  void UpdateConfig(const json::Value& data);

  const core::OrderedMap<std::string, IAPProduct>& Skus() const { return _skus; }
  const std::string& GetExpectedPrice(std::string_view sku) const;  // throws if unknown

  static std::string ParseExpectedPrice(int32_t dollars);  // "$4.99" for 5
  static float UnroundExpectedPrice(int32_t dollars);

 private:
  core::OrderedMap<std::string, IAPProduct> _skus;
};

}  // namespace metagame
