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
//   if (!bought.IsSuccessful()) Tell(*bought.Exception());  // a ServiceException; store::Errors has what to expect
//
// It begins with each player who is authenticated, and asks until the service has answered. Only a refusal, or silence,
// makes it give up.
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

  void Initialize();  // again, after a failure that StoreInitialized has told
  bool IsInitialized() const { return _isInitialized; }
  const store::StoreCache& Cache() const { return *_cache; }  // empty until then
  Content GetStoreContent() const;                            // null until then
  core::Task<Result<Content>> RequestStoreContent();          // anew

  core::Task<Result<store::Content>> Buy(store::PurchaseParams purchase);
  // What an offer presents, wherever the game has it from. Its source says which offers' service that is.
  core::Task<Result<store::Content>> Buy(store::Product product, store::PurchaseParams purchase);

 private:
  core::Task<> Load();
  core::Task<Result<Content>> Request(std::optional<PlatformNetworkingOptions> options);
  bool AssertInitialized() const;

  const Services _services;
  const StoreOptions _options;
  const std::shared_ptr<store::StoreCache> _cache = std::make_shared<store::StoreCache>();
  const std::shared_ptr<const store::StoreApi> _api;
  const std::shared_ptr<store::AttemptPurchaseProvider> _attempts;
  std::string _accountId;  // whose content it is, or will be; empty: nobody's
  bool _isInitialized = false;
};

}  // namespace platform
