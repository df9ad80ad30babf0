/*
 * Keeps a cached balance in step with the wallet service. Authentication leads to Initialize and
 * Load, which fill the cache and open the other calls. Changes are checked against the cache first
 * and, unless the policy is CacheOnly, go to the service through Pay. _payments counts the
 * payments begun and _paymentsUnderWay those not yet ended; together they tell whether a balance
 * from the service may miss a payment. If it may, _mustReloadBalance has the balance requested
 * again once no payment is under way.
 */
#include "platform/wallet/wallet.h"

#include "platform/wallet/service_calls.h"
#include "platform/wallet/wallet_adapters.h"
#include "platform/wallet/wallet_events.h"

namespace platform {

using enum WalletErrorType;
using Balance = Result<WalletBalance>;

// The text in `failure` must end with the subject of the sentence, as in "failed getting wallet
// balance because wallet SDK".
template <class T = WalletBalance>
static Result<T> WalletNotReady(const std::string& failure) {
  return Result<T>::Error(WalletError(NotInitialized, failure + " has not been initialized yet."));
}

Wallet::Wallet(Services services, WalletOptions options)
    : _services(std::move(services)),
      _options(std::move(options)),
      _api(core::Make<WalletApi>(_services.NetworkClient, _services.Identification)) {
  _services.Logger->WithPrefix("[Wallet]");
  _services.Accounts->OnAuthenticated.Add<&Wallet::Initialize>(this);
  _services.Identification->PlayerUpdated.Add<&Wallet::OnPlayerUpdated>(this);
  _services.Accounts->OnFailedToAuthenticate.Add<&Wallet::OnFailedToAuthenticate>(this);
  // Covers a player who was authenticated before this object subscribed; otherwise Initialize
  // returns at once and the event calls it later.
  Initialize();
}

std::shared_ptr<CurrencyGiver> Wallet::CurrencyGiver() {
  return std::make_shared<platform::CurrencyGiver>(_cache, _services.Analytics);
}

std::shared_ptr<store::ICharger> Wallet::CurrencyCharger() {
  return std::make_shared<platform::CurrencyCharger>(*this, _cache, _services.Analytics);
}

std::shared_ptr<store::ICurrencyConverter> Wallet::CurrencyConverter() {
  return std::make_shared<platform::CurrencyConverter>(*this, _options.ConversionSource);
}

void Wallet::OnFailedToAuthenticate(const PlatformAccountError& error) {
  if (!_accountId.empty() || !_options.Initialized) return;  // keeps the wallet of the known player
  // Lives only until the callback returns, so Initialized must copy what it wants to keep. Here it
  // gets the wallet along with the error, while a failed Load passes null for the wallet.
  const WalletError reason(NotInitialized, error.Message);
  _options.Initialized(this, &reason);
}

void Wallet::Initialize() {
  if (!_services.Accounts->IsAuthenticated()) return;
  const std::string& player = _services.Identification->Player.AccountId;
  if (_accountId == player)
    return _services.Logger->LogInfo(
        "Ignoring request to initialize Wallet because it was already requested before");
  // Set before the request starts, so a second call for the same player during the loading is
  // ignored.
  _accountId = player;
  if (std::exchange(_isInitialized, false)) _cache->SetBalance({});  // drops another player's balance
  Load().Forget();
}

core::Task<> Wallet::Load() {
  // A copy to compare after the wait. If Initialize has set another player by then, that player's
  // own Load fills the cache and calls Initialized.
  const std::string accountId = _accountId;
  _services.Logger->LogDebug("Initializing wallet from the backend service");
  const auto data = co_await _api->Initialize();
  if (accountId != _accountId) co_return;  // the player has changed meanwhile
  if (data.IsSuccessful()) {
    // The flag and the cache are set before Initialized is called, so the callback can already use
    // the wallet.
    _isInitialized = true;
    _cache->SetBalance(data.Value().WalletBalance);
    _cache->SetConversions(CurrencyConversionChart::WithInverses(data.Value().ConversionRates));
    _services.Logger->LogInfo("Wallet initialized with {0} currencies.",
                              {data.Value().WalletBalance.Currencies.size()});
    _services.Logger->LogInfo("Wallet service was successfully initialized");
    if (_options.Initialized) _options.Initialized(this, nullptr);
    co_return;
  }
  // Without this, Initialize would take the next attempt for the same player as a repetition and
  // ignore it.
  _accountId.clear();
  // Needs a ServiceException whose metadata has "statusCode", as ErrorOfService writes it. The
  // code is stored as text, hence the comparison with "404".
  const Error& reason = dynamic_cast<const ServiceException&>(*data.Exception()).Error;
  const WalletError error(
      NetworkResponseError,
      std::string("failed initializing wallet from backend service. ") +
          (reason.Metadata.at("statusCode") == "404"
               ? "Please configure your game in the wallet service (backend) because a wallet config could "
                 "not be found for your game"
               : "Please, check your internet connection, required for initializing the Wallet") +
          ": " + reason.Message);
  _services.Logger->LogError(
      "Failed to initialize the Wallet service because the Wallet content could not be fetched: {0}",
      {error.ToString()});
  if (_options.Initialized) _options.Initialized(nullptr, &error);
}

// Only for a failed balance, since it reads the exception.
static Balance ServiceFailure(const std::string& failure, const Balance& balance) {
  return Balance::Error(WalletError(NetworkResponseError, failure + balance.Exception()->what()));
}

// Each call needs one EndPayment. _payments never goes down, so comparing two readings shows
// whether a payment began in between, even if it has ended since.
void Wallet::BeginPayment() {
  ++_payments;
  ++_paymentsUnderWay;
}

// Only the last payment to end asks for the balance; an answer requested earlier might miss the
// others.
void Wallet::EndPayment() {
  if (--_paymentsUnderWay == 0 && _mustReloadBalance) AskForBalance().Forget();
}

// Callers make sure that the balance is a success and that no other payment overlapped its
// request, so a pending reload is no longer needed.
void Wallet::CacheBalance(const Balance& balance) {
  _mustReloadBalance = false;
  _cache->SetBalance(balance.Value());
}

// If the player changes meanwhile, the balance is returned but not kept.
core::Task<Balance> Wallet::AskForBalance() {
  const std::string accountId = _accountId;
  const int64_t payments = _payments;
  const bool isQuiet = _paymentsUnderWay == 0;
  const Balance balance = co_await _api->GetWalletBalance();
  // Leaves _mustReloadBalance as it was, so if a reload was due, the next payment to end tries
  // again.
  if (!balance.IsSuccessful()) co_return ServiceFailure("failed requesting the wallet balance: ", balance);
  if (accountId != _accountId) co_return balance;
  // Both conditions are needed. isQuiet rules out payments that were under way when the request
  // started, the count those that began during it: if it went from 3 to 4, the answer may be older
  // than the fourth payment, even if that has ended.
  if (isQuiet && payments == _payments) {
    CacheBalance(balance);
    co_return balance;
  }
  _mustReloadBalance = true;
  if (_paymentsUnderWay > 0) co_return Balance(_cache->Balance());  // the last payment to end asks again
  const auto again = AskForBalance();
  co_return co_await again;
}

// Waits for a request that changes the balance, and caches the new balance from the service's answer.
core::Task<Balance> Wallet::Pay(core::Task<Balance> request, std::string failure) {
  const std::string accountId = _accountId;
  // Read before BeginPayment, so that this payment doesn't count itself as another; the count
  // below is taken after it for the same reason. If _payments goes from 5 to 6 here and is still 6
  // after the wait, no other payment began. At 7 two payments overlapped, and the order in which
  // the service handled them is unknown.
  const bool isAlone = _paymentsUnderWay == 0;
  BeginPayment();
  const int64_t payments = _payments;
  const Balance balance = co_await request;
  // EndPayment isn't used because it doesn't wait for the reload, whose balance is to be returned
  // below.
  --_paymentsUnderWay;
  const bool isSamePlayer = accountId == _accountId;
  if (balance.IsSuccessful() && isSamePlayer) {
    if (isAlone && payments == _payments)
      CacheBalance(balance);
    else
      _mustReloadBalance = true;
  }
  // Runs even if this payment failed, since an overlapping one that succeeded may have left the
  // reload to the last.
  if (_mustReloadBalance && _paymentsUnderWay == 0) {
    const auto asking = AskForBalance();
    co_await asking;
  }
  if (!balance.IsSuccessful()) co_return ServiceFailure(failure, balance);
  // After a change of player the cache belongs to someone else, so the service's answer is
  // returned instead.
  co_return accountId == _accountId ? Balance(_cache->Balance()) : balance;
}

core::Task<Balance> Wallet::GetWalletBalance(bool useCacheIfAvailable) {
  if (!_isInitialized) co_return WalletNotReady("failed getting wallet balance because wallet SDK");
  if (useCacheIfAvailable) co_return Balance(_cache->Balance());
  const auto asking = AskForBalance();
  co_return co_await asking;
}

core::Task<Result<CurrencyConversionChart>> Wallet::GetConversionRates(bool useCacheIfAvailable) {
  using Chart = Result<CurrencyConversionChart>;
  if (!_isInitialized)
    co_return WalletNotReady<CurrencyConversionChart>(
        "failed getting wallet currency conversion rates because wallet SDK");
  if (useCacheIfAvailable) co_return Chart(_cache->Conversions());
  const std::string accountId = _accountId;
  const auto rates = co_await _api->GetConversionRates();
  if (!rates.IsSuccessful())
    co_return Chart::Error(
        WalletError(NetworkResponseError,
                    std::string("failed requesting the currency rates: ") + rates.Exception()->what()));
  const auto chart = CurrencyConversionChart::WithInverses(rates.Value());
  // As with balances, rates that arrive after a change of player are returned but not kept.
  if (accountId == _accountId) _cache->SetConversions(chart);
  co_return Chart(chart);
}

// Runs `check` and turns its exceptions into wallet errors, whose messages begin with `unknown` or `invalid`.
template <class Check>
static std::optional<WalletError> CheckFunds(const std::string& unknown, const std::string& invalid,
                                             const Check& check) {
  // A WalletError passes unchanged, so that a check can word its own refusal. The handler for
  // core::Error must stay last, as it takes whatever the specific ones leave and reports it as an
  // unknown conversion rate.
  try {
    check();
    return std::nullopt;
  } catch (const WalletError& error) {
    return error;
  } catch (const NonExistingCurrencyException& error) {
    return WalletError(UnknownCurrencyType, unknown + error.what());
  } catch (const InvalidCurrencyAmountException& error) {
    return WalletError(InvalidCurrencyAmount, invalid + error.what());
  } catch (const core::Error& error) {
    return WalletError(UnknownConversionRate, unknown + error.what());
  }
}

std::optional<WalletError> Wallet::TryAdding(const TransactionParams& transaction) {
  // All entries are checked before the first is added, so a refusal leaves the cache untouched: 10
  // of one currency and -1 of another add nothing. An amount of 0 is accepted.
  for (const auto& [type, amount] : transaction.Currencies) {
    const std::string failure = "failed adding funds for currency " + type;
    const auto error = CheckFunds(failure + " (unknown currency): ", failure + " (invalid currency amount): ",
                                  [&, amount = amount, &type = type] {
                                    // Called only for the exception it throws if the currency is
                                    // unknown.
                                    _cache->Currency(type);
                                    if (amount < 0) throw InvalidCurrencyAmountException(amount);
                                  });
    if (error) return error;
  }
  for (const auto& [type, amount] : transaction.Currencies) _cache->EarnCurrency(type, amount);
  return std::nullopt;
}

// The service isn't told, so a balance that it sends later can replace these funds.
Balance Wallet::AddFunds(const TransactionParams& transaction) {
  if (!_isInitialized) return WalletNotReady("failed adding funds to wallet because wallet");
  _services.Logger->LogDebug("Adding currency funds (client only).");
  if (const auto error = TryAdding(transaction)) return Balance::Error(*error);
  return _cache->Balance();
}

core::Task<Balance> Wallet::AddFundsByCheat(TransactionParams transaction, WalletUpdatePolicy policy) {
  if (!_isInitialized) co_return WalletNotReady("failed adding funds to wallet because wallet");
  _services.Logger->LogDebug("Adding currency funds with update policy {0}.", {core::Name(policy)});
  // With either policy the funds are in the cache from here on, before the service has answered.
  if (const auto error = TryAdding(transaction)) co_return Balance::Error(*error);
  if (policy == WalletUpdatePolicy::CacheOnly) {
    // Holds just the currencies of this transaction, whereas DeductFunds returns the whole balance
    // for the same policy.
    WalletBalance added;
    for (const auto& [type, amount] : transaction.Currencies)
      added.Currencies[type] = _cache->Balance().Currencies.at(type);
    co_return Balance(added);
  }
  const auto adding = Pay(_api->AddFunds(transaction), "failed adding funds: ");
  co_return co_await adding;
}

std::optional<WalletError> Wallet::WhyNotDeduct(const TransactionParams& transaction) const {
  for (const auto& [type, amount] : transaction.Currencies) {
    // Ends without the currency, because the message for missing funds puts it in brackets with
    // the amount, as in "(gold, 50)".
    const std::string failure = "failed deducting funds for currency ";
    const auto error = CheckFunds(
        failure + type + " (unknown currency): ", failure + type + " (invalid currency amount): ",
        [&, amount = amount, &type = type] {
          _cache->Currency(type);
          if (!_cache->CanSpendCurrency(type, amount))
            throw WalletError(InsufficientFunds, failure + "(" + type + ", " + std::to_string(amount) +
                                                     "): insufficient funds (cache)");
        });
    if (error) return error;
  }
  return std::nullopt;
}

core::Task<Balance> Wallet::DeductFunds(TransactionParams transaction, WalletUpdatePolicy policy) {
  if (!_isInitialized) co_return WalletNotReady("failed deducting funds because wallet SDK");
  _services.Logger->LogDebug("Deducting currency funds with update policy {0}.", {core::Name(policy)});
  if (const auto error = WhyNotDeduct(transaction)) co_return Balance::Error(*error);
  // Spent before the service is asked, so that a second deduction during the wait can't count on
  // the same money: of 100, a deduction of 80 leaves 20, and another 80 is refused.
  for (const auto& [type, amount] : transaction.Currencies) _cache->SpendCurrency(type, amount);
  if (policy == WalletUpdatePolicy::CacheOnly) co_return Balance(_cache->Balance());
  const auto deducting = Pay(_api->DeductFunds(transaction), "failed deducting funds: ");
  const Balance balance = co_await deducting;
  // Analytics hear of the spending only after the service has accepted it. A currency that is
  // absent from the returned balance is reported with 0 left.
  if (balance.IsSuccessful())
    for (const auto& [type, amount] : transaction.Currencies) {
      const auto left = balance.Value().Currencies.find(type);
      const int64_t rest = left == balance.Value().Currencies.end() ? 0 : left->second.Amount;
      SendSpendCurrency(_services.Analytics.get(), {type, amount, rest}, transaction.TransactionLocation);
    }
  co_return balance;
}

Result<CurrencyAmounts> Wallet::GetConversionCosts(const std::string& destination, int64_t amount) const {
  using Costs = Result<CurrencyAmounts>;
  if (!_isInitialized)
    return WalletNotReady<CurrencyAmounts>("failed getting wallet conversion costs because wallet SDK");
  const std::string failure = "failed get conversion cost for currency " + destination;
  CurrencyAmounts costs;
  const auto error = CheckFunds(failure + " (unknown currency): ", "", [&] {
    _cache->Currency(destination);
    if (amount < 0) throw WalletError(InvalidCurrencyAmount, failure + " (invalid amount)");
    // The costs are alternatives, not a sum: each entry is the price of the full amount if paid in
    // that currency alone. Two currencies that convert to the destination give two entries.
    for (const auto& [source, rates] : _cache->Conversions().Rates)
      if (CanConvertCurrency(_cache->Conversions(), source, destination))
        costs[source] = PriceFor(_cache->Conversions(), source, destination, amount);
    if (costs.empty()) throw WalletError(UnknownConversionRate, failure + ": unknown conversion rate");
  });
  return error ? Costs::Error(*error) : Costs(costs);
}

std::optional<WalletError> Wallet::WhyNotConvert(const std::string& source, const std::string& destination,
                                                 int64_t amount) const {
  // Leaves the bracket open; each use closes it, directly or after adding to the text.
  const std::string failure = "failed converting funds for currency (" + source + ", " + destination;
  return CheckFunds(failure + "): ", failure + ") (invalid currency amount): ", [&] {
    _cache->Currency(source);
    _cache->Currency(destination);
    // Comes before PriceFor, so that no price is worked out for a negative amount.
    if (amount < 0) throw InvalidCurrencyAmountException(amount);
    // The amount is what the player wants to get; PriceFor turns it into what must be paid in the
    // source currency.
    if (!_cache->CanSpendCurrency(source, PriceFor(_cache->Conversions(), source, destination, amount)))
      throw WalletError(InsufficientFunds, failure + "): insufficient funds (cache)");
  });
}

core::Task<Balance> Wallet::ConvertFunds(std::string source, std::string destination,
                                         int64_t destinationAmount, std::string reason,
                                         WalletUpdatePolicy policy) {
  if (!_isInitialized) co_return WalletNotReady("failed converting wallet funds because wallet SDK");
  if (source == destination)
    co_return Balance::Error(
        WalletError(UnknownConversionRate,
                    "failed converting wallet funds because the source and destination currency types are "
                    "equal and must be different."));
  if (const auto error = WhyNotConvert(source, destination, destinationAmount))
    co_return Balance::Error(*error);
  // Ends here without a request or an analytics event from this method.
  if (policy == WalletUpdatePolicy::CacheOnly) {
    _cache->ConvertTo(destinationAmount, source, destination);
    co_return Balance(_cache->Balance());
  }
  _services.Logger->LogDebug("Converting {0} currencies to get {1} {2} on server.",
                             {source, destinationAmount, destination});
  // The analytics events report the balances before the conversion, as their readers expect.
  const CurrencyChange spent{source, PriceFor(_cache->Conversions(), source, destination, destinationAmount),
                             _cache->Currency(source)};
  // Both changes are recorded before Pay, which may replace the cached balances.
  const CurrencyChange earned{destination, destinationAmount, _cache->Currency(destination)};
  const std::string accountId = _accountId;
  // Unlike in DeductFunds, the cache is left alone until the service has answered.
  const auto converting =
      Pay(_api->ConvertFunds(source, destination, destinationAmount, reason), "failed converting funds: ");
  const Balance balance = co_await converting;
  if (!balance.IsSuccessful()) co_return balance;
  SendConvertCurrency(_services.Analytics.get(), spent, earned, reason);
  _services.Logger->LogDebug("Currencies converted successfully on server.");
  // If no reload is due, Pay has cached a balance that includes the conversion, and applying it
  // again would count it twice. After a change of player the cache isn't this player's to alter.
  // Otherwise the conversion is applied by hand, earning only if the spending worked, until the
  // reload brings the service's balance.
  if (!_mustReloadBalance || accountId != _accountId) co_return balance;
  // Another payment delays the new balance, but the converted amount can be spent already.
  if (_cache->SpendCurrency(source, spent.Amount)) _cache->EarnCurrency(destination, destinationAmount);
  co_return Balance(_cache->Balance());
}

}  // namespace platform
