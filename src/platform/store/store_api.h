#pragma once

#include "platform/api/i_platform_networking.h"
#include "platform/api/identification.h"
#include "platform/store/store_records.h"

namespace platform::store {

// The store's web service, asked in the current player's name. Errors are ServiceExceptions with the code
// "ResponseError".
class StoreApi final : public core::Object {
 public:
  StoreApi(std::shared_ptr<IPlatformNetworking> networking,
           std::shared_ptr<const Identification> identification)
      : _networking(std::move(networking)), _identification(std::move(identification)) {}

  core::Task<Result<StoreContent>> RequestStoreContent(
      std::optional<PlatformNetworkingOptions> options) const;
  // Makes the service take the price and give the content. Returns that content.
  core::Task<Result<Content>> BuyProduct(const Product& product, const PurchaseParams& purchase) const;

 private:
  core::Task<Result<Content>> Buy(NetworkRequest request) const;

  const std::shared_ptr<IPlatformNetworking> _networking;
  const std::shared_ptr<const Identification> _identification;
};

}  // namespace platform::store
