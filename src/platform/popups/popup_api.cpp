#include "platform/popups/popup_api.h"

#include "platform/popups/service_answer.h"

namespace platform {

namespace {

// Here products have their SKU in their price.
struct PricedProduct {
  struct Price {
    std::string SKU;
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

FIELDS(platform::PopupTags::PopupList, {"ids", &R::ids})
FIELDS(platform::PopupTags, {"tags", &R::tags})
FIELDS(platform::PricedProduct::Price, {"sku", &R::SKU})
FIELDS(platform::PricedProduct, {"price", &R::price})
FIELDS(platform::PricedPopups::Popup, {json::BaseFields<platform::PopupData>()}, {"offers", &R::products})
FIELDS(platform::PricedPopups, {"popups", &R::popups})

namespace platform {

core::Task<PopupsData> PopupAPI::GetPopupsById(std::vector<std::string> popupIds, std::string language) {
  NameValues ids;
  for (std::string& id : popupIds) ids.emplace_back("ids", std::move(id));
  const auto asking = _requests.Get(_url, "popups", language, ids);
  const http::Response response = co_await asking;
  PopupsData answer;
  for (PricedPopups::Popup& popup : ReadServiceAnswer<PricedPopups>(response, "popups").popups) {
    for (size_t i = 0; i < popup.products.size(); ++i) popup.Offers[i].Sku = popup.products[i].price.SKU;
    answer.Popups.push_back(std::move(popup));
  }
  co_return answer;
}

core::Task<PopupTags> PopupAPI::GetPopupIdsWithTags(std::string language) const {
  const auto asking = _requests.Get(_url, "popups_tags", language);
  const http::Response response = co_await asking;
  co_return ReadServiceAnswer<PopupTags>(response, "popups_tags");
}

}  // namespace platform
