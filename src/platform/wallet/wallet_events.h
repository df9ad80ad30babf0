#pragma once

#include "platform/api/analytics.h"
#include "platform/api/currency_conversion.h"

// The wallet's analytics events. Nothing is sent if `analytics` is null. Errors are only logged.
namespace platform {

struct CurrencyChange {
  std::string Currency;
  int64_t Amount = 0, Balance = 0;
};

void SendEarnCurrency(IAnalytics* analytics, const CurrencyChange& earned, const std::string& reason);
void SendSpendCurrency(IAnalytics* analytics, const CurrencyChange& spent, const std::string& reason);
void SendConvertCurrency(IAnalytics* analytics, const CurrencyChange& spent, const CurrencyChange& earned,
                         const std::string& reason);
void SendCurrenciesBalance(IAnalytics* analytics, const CurrencyAmounts& balances);

}  // namespace platform
