#include "platform/popups/popup_api.h"

#include "platform/popups/service_answer.h"

namespace platform {

namespace {

// A product as this service sends it: with more members, and with the SKU inside the price.
struct PricedProduct : OfferData {
  struct Price {
    std::string SKU;
    core::OrderedMap<std::string, int64_t> Currencies;
  };
  Price price;
};
struct PricedPopups {
  struct Popup : PopupData {
    std::vector<PricedProduct> products;
  };
  std::vector<Popup> popups;
};

}  // namespace
}  // namespace platform

FIELDS(platform::PopupReward, {"id", &R::Id}, {"quantity", &R::Quantity}, {"category", &R::Category},
       {"contentType", &R::ContentType})
FIELDS(platform::PricedProduct::Price, {"sku", &R::SKU}, {"currencies", &R::Currencies})
FIELDS(platform::PricedProduct, {json::BaseFields<platform::OfferData>()}, {"type", &R::Type},
       {"price", &R::price}, {"rewards", &R::Rewards}, {"source", &R::Source}, {"metadata", &R::Metadata})
FIELDS(platform::PricedPopups::Popup, {json::BaseFields<platform::PopupData>()}, {"offers", &R::products})
FIELDS(platform::PricedPopups, {"popups", &R::popups})

namespace platform {

core::Task<PopupsData> PopupAPI::GetPopupsById(std::vector<std::string> popupIds, std::string language) {
  CheckIsRunning();
  NameValues ids;
  for (std::string& id : popupIds) ids.emplace_back("ids", std::move(id));
  const auto asking = _requests.Get(_url, "popups", language, ids);
  const http::Response response = co_await asking;
  PopupsData answer;
  for (PricedPopups::Popup& popup : ReadServiceAnswer<PricedPopups>(response, "popups").popups) {
    for (size_t i = 0; i < popup.products.size(); ++i) {
      PricedProduct& product = popup.products[i];
      product.Sku = std::move(product.price.SKU);
      product.Currencies = std::move(product.price.Currencies);
      popup.Offers[i] = std::move(product);
    }
    answer.Popups.push_back(std::move(popup));
  }
  co_return answer;
}

core::Task<PopupTags> PopupAPI::GetPopupIdsWithTags(std::string language) {
  CheckIsRunning();
  const auto asking = _requests.Get(_url, "popups_tags", language);
  const http::Response response = co_await asking;
  co_return ReadServiceAnswer<PopupTags>(response, "popups_tags");
}

}  // namespace platform
