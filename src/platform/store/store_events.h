#pragma once

#include "platform/api/analytics.h"
#include "platform/store/store_records.h"

// The store's analytics events. Nothing is sent if `analytics` is null. Errors are only logged, as no
// purchase depends on them.
namespace platform::store {

// One purchase, from its attempt to its end.
struct PurchaseReport {
  std::string PurchaseId, ProductId, Placement;
};

void SendBuyProductAttempted(IAnalytics* analytics, const PurchaseReport& purchase);
void SendBuyProductSucceeded(IAnalytics* analytics, const PurchaseReport& purchase, bool convertedCurrencies);
void SendBuyProductFailed(IAnalytics* analytics, const PurchaseReport& purchase, const std::string& reason);
void SendPurchaseInfo(IAnalytics* analytics, const PurchaseReport& purchase, const Product& product);
void SendStoreContentUpdated(IAnalytics* analytics, const StoreContent& content);

}  // namespace platform::store
