#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"

namespace foundation {

class INativePopupHandler;

struct StoreProduct {
  std::string Sku, Price;  // "$4.99"
};

// One purchase. The goods are the owner's business: "game", or a platform service.
struct StoreOrder {
  std::string Owner, TransactionId, Sku;
  std::string PackId, PackType, Documents;  // what the owner wants to know again
};

ENUM(StoreOutcome, int32_t, Bought, Cancelled, Failed, Pending, AlreadyOwned)

ENUM(StoreReviewError, int32_t, NoError, PlayStoreNotFound, InvalidRequest, InternalError)

// Lets players rate the game without leaving it. The store decides whether there is anything to see.
class IStoreReview {
 public:
  virtual ~IStoreReview() = default;
  virtual core::Task<StoreReviewError> RequestReviewFlow() = 0;
  virtual core::Task<StoreReviewError> LaunchReviewFlow() = 0;  // once that has succeeded
};

// A page of the game's maker where players can pay for the same products. Its orders are the store's, too, which keeps
// them until they are delivered.
class IWebCheckout {
 public:
  virtual ~IWebCheckout() = default;
  virtual core::Task<StoreOutcome> Buy(StoreOrder order) = 0;
};

// The device's store, where players pay with money. An order that is paid stays until its owner has given the
// player what he paid for, also over a crash.
class IStore {
 public:
  virtual ~IStore() = default;
  virtual void SetProducts(std::vector<StoreProduct> products) = 0;
  virtual const std::vector<StoreProduct>& Products() const = 0;
  // Owned is what was paid and hasn't been delivered yet.
  virtual core::Task<StoreOutcome> Buy(StoreOrder order) = 0;
  virtual std::vector<StoreOrder> Undelivered(std::string_view owner) const = 0;
  virtual void Finish(const std::string& transactionId) = 0;
  virtual std::shared_ptr<IStoreReview> Review() const {
    return nullptr;
  }  // null: this device doesn't have it
  virtual std::shared_ptr<IWebCheckout> WebCheckout() { return nullptr; }  // null: there is none
};

// Asks instead of taking money. Its orders are a file of this installation. Developers may have it stand in for a web
// checkout as well.
class TestStore final : public IStore, public IWebCheckout, public std::enable_shared_from_this<TestStore> {
 public:
  static constexpr const char* kHasWebCheckout = "test-store-web-checkout";  // a preference

  explicit TestStore(std::shared_ptr<INativePopupHandler> popups) : _popups(std::move(popups)) {}

  void SetProducts(std::vector<StoreProduct> products) override { _products = std::move(products); }
  const std::vector<StoreProduct>& Products() const override { return _products; }
  core::Task<StoreOutcome> Buy(StoreOrder order) override;
  std::vector<StoreOrder> Undelivered(std::string_view owner) const override;
  void Finish(const std::string& transactionId) override;
  std::shared_ptr<IWebCheckout> WebCheckout() override;

 private:
  const std::shared_ptr<INativePopupHandler> _popups;
  std::vector<StoreProduct> _products;
};

}  // namespace foundation
