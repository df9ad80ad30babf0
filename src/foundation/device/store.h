#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"

namespace foundation {

class INativePopupHandler;

struct StoreProduct {
  std::string Sku, Price;  // "$4.99"
};

// One purchase. Its owner delivers the goods: "game", or a platform service.
struct StoreOrder {
  std::string Owner, TransactionId, Sku;
  std::string PackId, PackType, Documents;  // what the owner needs for the delivery
};

ENUM(StoreOutcome, int32_t, Bought, Cancelled, Failed, Pending, AlreadyOwned)

ENUM(StoreReviewError, int32_t, NoError, PlayStoreNotFound, InvalidRequest, InternalError)

// Lets players rate the game without leaving it. The store decides whether there is anything to see.
class IStoreReview {
 public:
  virtual ~IStoreReview() = default;
  virtual core::Task<StoreReviewError> RequestReviewFlow() = 0;
  virtual core::Task<StoreReviewError> LaunchReviewFlow() = 0;  // call after RequestReviewFlow has succeeded
};

// A web page of the game's maker where players can pay for the same products. Its orders, too, stay in the
// store until they are delivered.
class IWebCheckout {
 public:
  virtual ~IWebCheckout() = default;
  virtual core::Task<StoreOutcome> Buy(StoreOrder order) = 0;
};

// The device's store, where players pay with money. A paid order stays until its owner has given the player
// the goods, even if the program crashes.
class IStore {
 public:
  virtual ~IStore() = default;
  virtual void SetProducts(std::vector<StoreProduct> products) = 0;
  virtual const std::vector<StoreProduct>& Products() const = 0;
  // Returns AlreadyOwned if the product is paid for but not delivered yet.
  virtual core::Task<StoreOutcome> Buy(StoreOrder order) = 0;
  virtual std::vector<StoreOrder> UndeliveredOrders(std::string_view owner) const = 0;
  virtual void Finish(const std::string& transactionId) = 0;
  virtual std::shared_ptr<IStoreReview> Review() const { return nullptr; }  // null if unsupported
  virtual std::shared_ptr<IWebCheckout> WebCheckout() { return nullptr; }   // null: there is none
};

// Asks the player instead of taking money. Orders are stored in a file of this installation. Developers may
// also use it in place of a web checkout.
class TestStore final : public IStore, public IWebCheckout, public std::enable_shared_from_this<TestStore> {
 public:
  static constexpr const char* kHasWebCheckout = "test-store-web-checkout";  // a preference

  explicit TestStore(std::shared_ptr<INativePopupHandler> popups) : _popups(std::move(popups)) {}

  void SetProducts(std::vector<StoreProduct> products) override { _products = std::move(products); }
  const std::vector<StoreProduct>& Products() const override { return _products; }
  core::Task<StoreOutcome> Buy(StoreOrder order) override;
  std::vector<StoreOrder> UndeliveredOrders(std::string_view owner) const override;
  void Finish(const std::string& transactionId) override;
  std::shared_ptr<IWebCheckout> WebCheckout() override;

 private:
  const std::shared_ptr<INativePopupHandler> _popups;
  std::vector<StoreProduct> _products;
};

}  // namespace foundation
