#pragma once

#include "platform/store/store_records.h"

namespace platform::store {

class ProductNotFound final : public core::OutOfRange {
 public:
  explicit ProductNotFound(const std::string& productId)
      : OutOfRange("Store doesn't contain productId " + productId) {}
};

// What was for sale at the last answer. Each answer brings a new StoreContent; older ones that callers still
// hold no longer change.
class StoreCache {
 public:
  std::shared_ptr<const store::StoreContent> StoreContent() const { return _content; }
  void SetStoreContent(store::StoreContent content) {
    _content = std::make_shared<store::StoreContent>(std::move(content));
  }

  // Throws ProductNotFound for unknown ids.
  Product GetProduct(const std::string& productId) const { return Find(productId); }
  std::vector<Product> GetAllProducts() const { return _content->Products; }
  void DecreaseProductSupply(const std::string& productId) { --Find(productId).Supply; }

 private:
  Product& Find(const std::string& productId) const {
    const auto product = std::ranges::find(_content->Products, productId, &Product::Id);
    if (product == _content->Products.end()) throw ProductNotFound(productId);
    return *product;
  }

  std::shared_ptr<store::StoreContent> _content = std::make_shared<store::StoreContent>();
};

}  // namespace platform::store
