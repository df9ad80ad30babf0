/*
 * Turns a document's whole-dollar prices into a table of store products by SKU. UpdateConfig
 * builds the table aside and then replaces the old one whole, so products that the new document
 * lacks disappear.
 */
#include "metagame/model/shop/metagame_shop_config.h"

#include "engine/core/fields.h"
#include "engine/core/format.h"

namespace metagame {
namespace {

struct Product {
  int32_t price = 0;
  std::optional<int32_t> renewalPrice;
  std::string type;
};
struct Shop {
  core::OrderedMap<std::string, Product> productSkus;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Product, {"price", &R::price}, {"renewalPrice", &R::renewalPrice, Optional},
       {"type", &R::type, Optional})
FIELDS(metagame::Shop, {"productSkus", &R::productSkus, Optional})

namespace metagame {

void MetagameShopConfig::UpdateConfig(const json::Value& data) {
  core::OrderedMap<std::string, IAPProduct> skus;
  // Without a renewal price a product renews at its first price: 5 gives 4.99 for both. Every type
  // but "subscription", a missing one included, makes a consumable.
  for (const auto& [sku, product] : json::Read<Shop>(data["content"], json::Complete, "shop").productSkus)
    skus.Add(sku, {.ProductId = sku,
                   .LocalizedPrice = ParseExpectedPrice(product.price),
                   .Price = UnroundExpectedPrice(product.price),
                   .RenewalPrice = UnroundExpectedPrice(product.renewalPrice.value_or(product.price)),
                   .Type = product.type == "subscription" ? IAPProductType::Subscription
                                                          : IAPProductType::Consumable});
  _skus = std::move(skus);
}

const std::string& MetagameShopConfig::GetExpectedPrice(std::string_view sku) const {
  return _skus.at(sku).LocalizedPrice;
}

// The lower bound keeps a price of 0 at zero instead of a cent below it.
std::string MetagameShopConfig::ParseExpectedPrice(int32_t dollars) {
  return "$" + core::FormatNumber(std::max(0.0, dollars - 0.01), "n2");
}

// The same rule as in ParseExpectedPrice, as a number: 5 gives 4.99 and 0 stays 0.
float MetagameShopConfig::UnroundExpectedPrice(int32_t dollars) {
  return std::max(0.f, static_cast<float>(dollars) - 0.01f);
}

}  // namespace metagame
