#include "platform/store/store_api.h"

#include "platform/http/platform_service_hosts.h"
#include "platform/modules/idempotency_header.h"
#include "platform/service_url.h"
#include "platform/wallet/service_calls.h"

using enum json::Mark;

FIELDS(platform::store::Price, {"currencies", &R::Currencies})
FIELDS(platform::store::Item, {"itemInfoId", &R::ItemInfoId}, {"customFields", &R::CustomFields})
FIELDS(platform::store::Content, {"currencies", &R::Currencies}, {"items", &R::Items})
FIELDS(platform::store::Section, {"id", &R::Id}, {"metadata", &R::Metadata})
FIELDS(platform::store::Product, {"id", &R::Id}, {"type", &R::Type}, {"price", &R::Price},
       {"content", &R::Content}, {"metadata", &R::Metadata}, {"isSupplyLimited", &R::IsSupplyLimited},
       {"initialSupply", &R::InitialSupply}, {"supply", &R::Supply}, {"isTimeLimited", &R::IsTimeLimited},
       {"availabilityStartTime", &R::AvailabilityStart, Optional},
       {"availabilityEndTime", &R::AvailabilityEnd, Optional}, {"sectionIds", &R::SectionIds})
FIELDS(platform::store::StoreContent, {"sections", &R::Sections}, {"products", &R::Products})

namespace platform::store {

static constexpr const char* kStoreFailure = "ResponseError";

static NetworkRequest StoreRequest(HTTPMethod method, const std::string& path) {
  return {.Method = method, .Url = ServiceUrl(PlatformServiceHosts().StoreHost) + "/v1" + path};
}

// A time without a zone is the device's local time.
static core::DateTime InUtc(core::DateTime time) {
  if (time.kind != core::DateTime::Kind::Unspecified || time == core::DateTime::Min) return time;
  time.kind = core::DateTime::Kind::Local;
  return time.ToUtc();
}

// Refuses the whole answer if any product lacks its price or content. Without a price, it would be free.
static StoreContent ReadStoreContent(const json::Value& answer) {
  const json::Value content = answer.At("storeContent"), products = content.At("products");
  content.At("sections").Items();
  for (const json::Value& product : products.Items())
    for (const char* part : {"price", "content"})
      if (!product[part].IsObject())
        throw core::Format("product " + json::ToText(product["id"]) + " has no " + part);
  auto read = json::Read<StoreContent>(content, json::Strict, "storeContent");
  for (Product& product : read.Products) {
    product.AvailabilityStart = InUtc(product.AvailabilityStart);
    product.AvailabilityEnd = InUtc(product.AvailabilityEnd);
  }
  return read;
}

core::Task<Result<StoreContent>> StoreApi::RequestStoreContent(
    std::optional<PlatformNetworkingOptions> options) const {
  NetworkRequest request = StoreRequest(HTTPMethod::Get, "/store-content");
  request.Options = options;
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  co_return ReadAnswer<StoreContent>(response, kStoreFailure, &ReadStoreContent);
}

core::Task<Result<Content>> StoreApi::Buy(NetworkRequest request) const {
  request.Headers = IdempotencyHeader(_identification->Player.AccountId);
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  co_return ReadAnswer<Content>(response, kStoreFailure, [](const json::Value& answer) {
    const json::Value content = answer.At("content");
    if (!content.IsObject()) throw core::Format("the purchase has no content");
    return json::Read<Content>(content, json::Strict, "content");
  });
}

core::Task<Result<Content>> StoreApi::BuyProduct(const Product& product,
                                                 const PurchaseParams& purchase) const {
  constexpr const char *nameOfProduct = "__orvane_platform_productid", *undefined = "undefined";
  json::Value metadata = json::From(purchase.CustomMetadata);
  const bool isOffer = !product.Source.empty() && product.Source != undefined;
  NetworkRequest request = StoreRequest(HTTPMethod::Post, isOffer ? "/offers/products/buy" : "/products/buy");
  json::Value body = json::Object({{"productId", product.Id}});
  if (isOffer) {
    body.Set("offerId", product.OfferId.empty() ? undefined : product.OfferId);
    body.Set("source", product.Source);
  } else {
    metadata.Set(nameOfProduct, product.Id);
  }
  body.Set("customMetadata", metadata);
  request.Body = json::Write(body);
  return Buy(std::move(request));
}

}  // namespace platform::store
