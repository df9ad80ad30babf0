#pragma once

#include "analytics/purchase_analytics.h"
#include "engine/core/task.h"
#include "ui/screens/shop/shop_context.h"

namespace ui {

class BasicPurchaseHandler;
class ViewController;
struct ShopBagsInfo;
struct ShopCoinsInfo;

// What happens when something is bought in the shop: it asks, pays, offers what is missing, reports it, and lets the
// goods fly from the place where they stood.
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
  static bool IsPaying();  // for anything: the device's store or the back end hasn't answered yet

 private:
  core::Task<> BuyCoins(core::Ref<ViewController> popup, ShopCoinsInfo pack, core::Vector2 position);
  core::Task<> BuyBag(core::Ref<ViewController> popup, ShopBagsInfo bag, core::Vector2 position);
  core::Task<> OpenBag(core::Ref<ViewController> popup, ShopBagsInfo bag, core::Vector2 position);

  const ShopRef _shop;
  std::shared_ptr<BasicPurchaseHandler> _gems;
  core::Connection _answer;  // of the store, to the purchase before
};

}  // namespace ui
