#pragma once

#include "platform/accounts/platform_account_manager.h"
#include "platform/api/analytics.h"
#include "platform/api/economy_options.h"
#include "platform/wallet/wallet_api.h"
#include "platform/wallet/wallet_cache.h"

namespace platform {

class CurrencyGiver;

// The player's currencies, which a service keeps:
//
//   wallet->Cache().Updated.Add<&Purse::Show>(this);  // also after purchases in the store
//   const auto paying = wallet->DeductFunds({"Repairs", {{"gems", 5}}});
//   const auto balance = co_await paying;
//   if (!balance.IsSuccessful()) Tell(*balance.Exception());  // a WalletError
//
// The wallet starts anew for each player, once they are authenticated, and refuses everything until it knows their
// balance. A balance that the service sends during a payment may lack that payment, so another one is
// requested afterwards.
class Wallet final : public core::Object {
 public:
  struct Services {
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<IAnalytics> Analytics;  // may be null
    std::shared_ptr<IPlatformLogger> Logger;
  };
  Wallet(Services services, WalletOptions options);

  void Initialize();  // call it to try again after WalletOptions::Initialized got an error
  bool IsInitialized() const { return _isInitialized; }
  const WalletCache& Cache() const { return *_cache; }

  core::Task<Result<WalletBalance>> GetWalletBalance(bool useCacheIfAvailable = false);
  core::Task<Result<CurrencyConversionChart>> GetConversionRates(bool useCacheIfAvailable = false);
  // Adds the funds only on this device, until the service sends the next balance.
  Result<WalletBalance> AddFunds(const TransactionParams& transaction);
  core::Task<Result<WalletBalance>> DeductFunds(
      TransactionParams transaction, WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
  // Returns what an amount costs in each currency that can buy it.
  Result<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
  core::Task<Result<WalletBalance>> ConvertFunds(
      std::string source, std::string destination, int64_t destinationAmount, std::string reason,
      WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
  // For developers: the service adds the funds, too, if its operator allows cheats.
  core::Task<Result<WalletBalance>> AddFundsByCheat(
      TransactionParams transaction, WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);

  // For games that give currencies on this device. They last until the service sends the next balance.
  std::shared_ptr<platform::CurrencyGiver> CurrencyGiver();

  // For the store.
  std::shared_ptr<store::ICharger> CurrencyCharger();
  std::shared_ptr<store::ICurrencyConverter> CurrencyConverter();
  // Call BeginPayment before spending from the cache, and EndPayment once the service has answered.
  void BeginPayment();
  void EndPayment();

 private:
  using Balance = Result<WalletBalance>;

  // A login with a provider may change the account without raising OnAuthenticated.
  void OnPlayerUpdated(const PlatformPlayer& player) {
    if (player.AccountId != _accountId) Initialize();
  }
  core::Task<> Load();
  void OnFailedToAuthenticate(const PlatformAccountError& error);
  core::Task<Balance> AskForBalance();
  core::Task<Balance> Pay(core::Task<Balance> request, std::string failure);
  void CacheBalance(const Balance& balance);
  std::optional<WalletError> TryAdding(const TransactionParams& transaction);
  std::optional<WalletError> WhyNotDeduct(const TransactionParams& transaction) const;
  std::optional<WalletError> WhyNotConvert(const std::string& source, const std::string& destination,
                                           int64_t amount) const;

  const Services _services;
  const WalletOptions _options;
  const std::shared_ptr<const WalletApi> _api;
  const std::shared_ptr<WalletCache> _cache = core::Make<WalletCache>();
  std::string _accountId;  // of the player whose balance is loaded or loading; may be empty
  bool _isInitialized = false;
  int64_t _payments = 0, _paymentsUnderWay = 0;  // all that have begun; those that haven't ended
  // A payment overlapped with the last request for the balance, so the service must be asked again.
  bool _mustReloadBalance = false;
};

}  // namespace platform
