#pragma once

#include "platform/api/analytics.h"
#include "platform/api/error.h"
#include "platform/store/adapters.h"
#include "platform/store/store_api.h"
#include "platform/store/store_cache.h"

namespace platform::store {

// Buys a product, from the player's tap to the service's answer. The device charges and delivers first, then
// the service does so for good. If the service refuses, the next balance corrects the device's. Every attempt
// ends with one result, whatever fails. Several may run at once.
class AttemptPurchaseProvider final : public core::Object {
 public:
  struct Services {
    StoreOptions Adapters;  // none of them null
    std::shared_ptr<StoreCache> Cache;
    std::shared_ptr<const StoreApi> Api;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IAnalytics> Analytics;  // may be null
    std::shared_ptr<IPlatformLogger> Logger;
  };
  explicit AttemptPurchaseProvider(Services services) : _services(std::move(services)) {}

  core::Task<Result<Content>> BuyProduct(Product product, PurchaseParams purchase);

 private:
  core::Task<std::optional<Error>> AttemptCurrencyConversion(CurrencyAmounts price);
  bool Charge(const Product& product, const PurchaseParams& purchase);
  std::optional<Error> Deliver(const Product& product);
  void DecreaseSupply(const std::string& productId);

  const Services _services;
};

}  // namespace platform::store
