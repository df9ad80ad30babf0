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

// What the parts of the shop share. The tab makes and owns it; parts keep a ShopRef and take from it what they need
// when they need it.
struct ShopContext : core::Object {
  static constexpr const char* Location = "Shop";  // as analytics know it

  HubRef Hub;  // whose services, wallet and screens all of them use
  core::Ref<ShopViewController> Tab;
  std::shared_ptr<ShopSections> Sections;
  std::shared_ptr<ShopPurchases> Purchases;
  std::shared_ptr<ShopRewards> Rewards;
  std::shared_ptr<ShopTrade> CardTrade, StringTrade;
  std::shared_ptr<metagame::MetagameShopClient> Client;
  std::shared_ptr<ShopImpressions> Impressions;

  bool IsStockOld() const;  // its day is over, and the next day's hasn't come yet
};
using ShopRef = core::Ref<const ShopContext>;

}  // namespace ui
