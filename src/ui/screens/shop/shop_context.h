#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"
#include "ui/screens/mainhub/hub_context.h"

namespace metagame {
class MetagameShopClient;
}

namespace ui {

class ShopImpressions;
class ShopPurchases;
class ShopRewards;
class ShopSections;
class ShopTrade;
class ShopViewController;

// What the parts of the shop share. The tab owns this object. The parts keep a ShopRef, and look things up
// here when they need them.
struct ShopContext : core::Object {
  static constexpr const char* Location = "Shop";  // the name in statistics

  HubRef Hub;  // its services, wallet and screens are used by all parts
  core::Ref<ShopViewController> Tab;
  std::shared_ptr<ShopSections> Sections;
  std::shared_ptr<ShopPurchases> Purchases;
  std::shared_ptr<ShopRewards> Rewards;
  std::shared_ptr<ShopTrade> CardTrade, StringTrade;
  std::shared_ptr<metagame::MetagameShopClient> Client;
  std::shared_ptr<ShopImpressions> Impressions;

  bool IsStockExpired() const;  // the day's stock has expired, and the next one hasn't arrived
};
using ShopRef = core::Ref<const ShopContext>;

}  // namespace ui
