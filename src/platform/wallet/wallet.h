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
// It begins with each player who is authenticated, and until it knows what he has everything is refused. A balance from
// the service counts unless something was being paid meanwhile, which it may lack: then a new one is asked for.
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

  void Initialize();  // again, after a failure that WalletOptions::Initialized has told
  bool IsInitialized() const { return _isInitialized; }
  const WalletCache& Cache() const { return *_cache; }

  core::Task<Result<WalletBalance>> GetWalletBalance(bool useCacheIfAvailable = false);
  core::Task<Result<CurrencyConversionChart>> GetConversionRates(bool useCacheIfAvailable = false);
  Result<WalletBalance> AddFunds(
      const TransactionParams& transaction);  // on this device, until the next balance
  core::Task<Result<WalletBalance>> DeductFunds(
      TransactionParams transaction, WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
  // What an amount costs, by each currency that buys it.
  Result<CurrencyAmounts> GetConversionCosts(const std::string& destination, int64_t amount) const;
  core::Task<Result<WalletBalance>> ConvertFunds(
      std::string source, std::string destination, int64_t destinationAmount, std::string reason,
      WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);
  // For developers: the service adds them, too, if its operator allows cheats.
  core::Task<Result<WalletBalance>> AddFundsByCheat(
      TransactionParams transaction, WalletUpdatePolicy policy = WalletUpdatePolicy::SyncCacheWithService);

  // For games that give currencies themselves, until the next balance.
  std::shared_ptr<platform::CurrencyGiver> CurrencyGiver();

  // For the store.
  std::shared_ptr<store::ICharger> CurrencyCharger();
  std::shared_ptr<store::ICurrencyConverter> CurrencyConverter();
  void BeginPayment();  // what the cache lacks by now the service learns of until the end
  void EndPayment();

 private:
  using Balance = Result<WalletBalance>;

  core::Task<> Load();
  void OnFailedToAuthenticate(const PlatformAccountError& error);
  core::Task<Balance> AskForBalance();
  core::Task<Balance> Pay(core::Task<Balance> request, std::string failure);
  void TakeBalance(const Balance& balance);
  std::optional<WalletError> TryAdding(const TransactionParams& transaction);
  std::optional<WalletError> WhyNotDeduct(const TransactionParams& transaction) const;
  std::optional<WalletError> WhyNotConvert(const std::string& source, const std::string& destination,
                                           int64_t amount) const;

  const Services _services;
  const WalletOptions _options;
  const std::shared_ptr<const WalletApi> _api;
  const std::shared_ptr<WalletCache> _cache = core::Make<WalletCache>();
  std::string _accountId;  // whose it is, or will be; empty: nobody's
  bool _isInitialized = false;
  int64_t _payments = 0, _paymentsUnderWay = 0;  // all that have begun; those that haven't ended
  bool _isBalanceDue = false;                    // the last that came didn't count
};

}  // namespace platform
