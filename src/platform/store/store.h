#pragma once

#include "platform/accounts/platform_account_manager.h"
#include "platform/store/purchase_attempt.h"

namespace platform {

// Sells what the game's operators offer for its own currencies:
//
//   const auto content = store->GetStoreContent();
//   for (const store::Product& product : content->Products) Show(product);
//   const auto buying = store->Buy({"coins1000", store::AnalyticsPlacement::StoreListing});
//   const auto bought = co_await buying;
//   if (!bought.IsSuccessful()) Tell(*bought.Exception());  // a ServiceException; see store::Errors
//
// The store starts anew for each player, once they are authenticated, and asks until the service has answered. It
// gives up only after a refusal or a timeout.
class Store final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<IAnalytics> Analytics;  // may be null
    std::shared_ptr<IPlatformLogger> Logger;
  };
  using Content = std::shared_ptr<const store::StoreContent>;

  Store(Services services, const StoreOptions& options);

  void Initialize();  // call it to try again after StoreInitialized got an error
  bool IsInitialized() const { return _isInitialized; }
  const store::StoreCache& Cache() const { return *_cache; }  // empty until initialized
  Content GetStoreContent() const;                            // null until initialized
  core::Task<Result<Content>> RequestStoreContent();          // asks the service again

  core::Task<Result<store::Content>> Buy(store::PurchaseParams purchase);
  // Buys a product from an offer, which needn't be in the store's content. `product.Source` must name the
  // offers' service.
  core::Task<Result<store::Content>> Buy(store::Product product, store::PurchaseParams purchase);

 private:
  // A login with a provider may change the account without raising OnAuthenticated.
  void OnPlayerUpdated(const PlatformPlayer& player) {
    if (player.AccountId != _accountId) Initialize();
  }
  core::Task<> Load();
  core::Task<Result<Content>> Request(std::optional<PlatformNetworkingOptions> options);
  bool AssertInitialized() const;

  const Services _services;
  const StoreOptions _options;
  const std::shared_ptr<store::StoreCache> _cache = std::make_shared<store::StoreCache>();
  const std::shared_ptr<const store::StoreApi> _api;
  const std::shared_ptr<store::AttemptPurchaseProvider> _attempts;
  std::string _accountId;  // of the player whose content is loaded or loading; may be empty
  bool _isInitialized = false;
};

}  // namespace platform
