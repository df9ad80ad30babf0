#pragma once

#include "analytics/purchase_analytics.h"
#include "engine/core/task.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

class BasicPurchaseHandler;
class ViewController;
struct ShopBagsInfo;
struct ShopCoinsInfo;

// Handles purchases in the shop: asks the player, pays, offers missing gems, reports the purchase, and lets
// the goods fly from their place to the player.
class ShopPurchases : public core::Object {
 public:
  explicit ShopPurchases(const ShopRef& shop) : _shop(shop) {}

  void OfferCoins(const ShopCoinsInfo& pack, core::Vector2 position);
  void OfferBag(const ShopBagsInfo& bag, core::Vector2 position);
  void BuyGems(std::shared_ptr<const metagame::PurchasePackData> pack, metagame::ProductKind kind,
               core::Vector2 position);  // for money
  static analytics::PurchaseAnalyticsDTO Describe(const Services& services,
                                                  const metagame::PurchasePackData& gems,
                                                  metagame::ProductKind kind);
  static bool IsPaying();  // true until the device's store and the back end have answered, whatever is bought

 private:
  core::Task<> BuyCoins(core::Ref<ViewController> popup, ShopCoinsInfo pack, core::Vector2 position);
  core::Task<> BuyBag(core::Ref<ViewController> popup, ShopBagsInfo bag, core::Vector2 position);
  core::Task<> OpenBag(core::Ref<ViewController> popup, ShopBagsInfo bag, core::Vector2 position);

  const ShopRef _shop;
  std::shared_ptr<BasicPurchaseHandler> _gems;
  core::Connection _answer;  // to the last purchase of gems
};

}  // namespace ui
