/*
 * Turns purchases and store content into analytics messages and sends them through one helper,
 * which skips a null receiver. Three events follow a purchase through its attempt, success or
 * failure, and a fourth tells what it contained and cost. All four carry the purchase id, by which
 * they can be joined. The functions keep no state, so the order of the events is the order of the
 * calls.
 */
#include "platform/store/store_events.h"

#include "analytics/catalog/buy_product_attempted.h"
#include "analytics/catalog/buy_product_failed.h"
#include "analytics/catalog/buy_product_succeeded.h"
#include "analytics/catalog/purchase_info.h"
#include "analytics/catalog/store_content_updated.h"
#include "engine/core/guard.h"

namespace platform::store {

static void SendStoreEvent(IAnalytics* analytics, catalog::MessageRef event) {
  if (analytics) core::Guarded("An event of the store", [&] { analytics->Send(event); });
}

// Keeps the order in which the amounts are stored. SendPurchaseInfo relies on this, as it reports
// the first entry as the cost. No currencies give an empty list.
static std::vector<catalog::WalletCurrency> EncodeCurrencies(const CurrencyAmounts& currencies) {
  std::vector<catalog::WalletCurrency> encoded;
  for (const auto& [type, amount] : currencies) encoded.push_back({.currency_type = type, .amount = amount});
  return encoded;
}

void SendBuyProductAttempted(IAnalytics* analytics, const PurchaseReport& purchase) {
  SendStoreEvent(analytics, catalog::BuyProductAttempted{.purchase_id = purchase.PurchaseId,
                                                         .product_id = purchase.ProductId,
                                                         .placement = purchase.Placement});
}

void SendBuyProductSucceeded(IAnalytics* analytics, const PurchaseReport& purchase,
                             bool convertedCurrencies) {
  SendStoreEvent(analytics, catalog::BuyProductSucceeded{.purchase_id = purchase.PurchaseId,
                                                         .order_id = "not_implemented",
                                                         .product_id = purchase.ProductId,
                                                         .placement = purchase.Placement,
                                                         .converted_currencies = convertedCurrencies});
}

void SendBuyProductFailed(IAnalytics* analytics, const PurchaseReport& purchase, const std::string& reason) {
  SendStoreEvent(analytics, catalog::BuyProductFailed{.purchase_id = purchase.PurchaseId,
                                                      .product_id = purchase.ProductId,
                                                      .placement = purchase.Placement,
                                                      .reason = reason});
}

void SendPurchaseInfo(IAnalytics* analytics, const PurchaseReport& purchase, const Product& product) {
  catalog::PurchaseInfo event{.product_id = purchase.ProductId, .purchase_id = purchase.PurchaseId};
  // Creates the optional content inside the event. The reference stays valid because the event is
  // neither moved nor assigned before it is sent.
  catalog::Content& content = event.content.emplace();
  content.currencies = EncodeCurrencies(product.Content.Currencies);
  // Items aren't grouped: two entries with the same ItemInfoId become two entries of amount 1, not
  // one of amount 2.
  for (const Item& item : product.Content.Items)
    content.items.push_back(
        {.item_id = item.ItemInfoId, .amount = 1, .custom_fields = json::Write(item.CustomFields)});
  // A free product has no currencies in its price.
  if (const auto cost = EncodeCurrencies(product.Price.Currencies); !cost.empty())
    event.currency_cost = cost.front();
  SendStoreEvent(analytics, event);
}

void SendStoreContentUpdated(IAnalytics* analytics, const StoreContent& content) {
  catalog::StoreContentUpdated event;
  // The ids keep the order of the products, and an id that occurs twice is listed twice. Empty
  // content still sends an event.
  for (const Product& product : content.Products) event.product_ids.push_back(product.Id);
  SendStoreEvent(analytics, event);
}

}  // namespace platform::store
