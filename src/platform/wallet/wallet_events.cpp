#include "platform/wallet/wallet_events.h"

#include "analytics/catalog/convert_currency.h"
#include "analytics/catalog/currencies_balance.h"
#include "analytics/catalog/earn_currency.h"
#include "analytics/catalog/spend_currency.h"
#include "engine/core/guard.h"

namespace platform {

static void SendWalletEvent(IAnalytics* analytics, catalog::MessageRef event) {
  if (analytics) core::Guarded("An event of the wallet", [&] { analytics->Send(event); });
}

static catalog::Transaction TransactionOf(const CurrencyChange& change, const std::string& reason) {
  return {
      .currency_type = change.Currency, .amount = change.Amount, .balance = change.Balance, .kind = reason};
}

void SendEarnCurrency(IAnalytics* analytics, const CurrencyChange& earned, const std::string& reason) {
  SendWalletEvent(analytics, catalog::EarnCurrency{.earn_transaction = TransactionOf(earned, reason)});
}

void SendSpendCurrency(IAnalytics* analytics, const CurrencyChange& spent, const std::string& reason) {
  SendWalletEvent(analytics, catalog::SpendCurrency{.spend_transaction = TransactionOf(spent, reason)});
}

void SendConvertCurrency(IAnalytics* analytics, const CurrencyChange& spent, const CurrencyChange& earned,
                         const std::string& reason) {
  SendWalletEvent(analytics, catalog::ConvertCurrency{.earn_transaction = TransactionOf(earned, reason),
                                                      .spend_transaction = TransactionOf(spent, reason)});
}

void SendCurrenciesBalance(IAnalytics* analytics, const CurrencyAmounts& balances) {
  catalog::CurrenciesBalance event;
  for (const auto& [type, amount] : balances)
    event.balances.push_back({.currency_type = type, .amount = amount});
  SendWalletEvent(analytics, event);
}

}  // namespace platform
