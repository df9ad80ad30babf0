#pragma once

#include "platform/api/analytics.h"
#include "platform/store/store_records.h"

// What the store reports. Without analytics nothing is sent, and what fails there is logged alone: no purchase depends
// on it.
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
