#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

using CurrencyAmounts = core::OrderedMap<std::string, int64_t>;  // by the currencies' types

// One unit of the source currency is worth `Ratio` units of the destination currency.
struct CurrencyConversionRate {
  std::string SourceCurrency, DestinationCurrency;
  float Ratio = 0;

  bool operator==(const CurrencyConversionRate&) const = default;
};

// Conversion rates, by the currency that pays.
struct CurrencyConversionChart {
  core::OrderedMap<std::string, std::vector<CurrencyConversionRate>> Rates;

  static CurrencyConversionChart OneWay(const std::vector<CurrencyConversionRate>& rates);
  static CurrencyConversionChart WithInverses(const std::vector<CurrencyConversionRate>& rates);

 private:
  void Add(const CurrencyConversionRate& rate);
};

bool CanConvertCurrency(const CurrencyConversionChart& chart, std::string_view from, std::string_view to);

// PriceFor returns how much of `from` it takes to buy `amount` of `to`. GetConversionResult returns how much
// of `to` can be bought with `amount` of `from`. Both round up, and throw core::Argument if there is no rate.
// The client and the back end use the same functions, so that they agree on prices.
int64_t PriceFor(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                 int64_t amount);
int64_t GetConversionResult(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                            int64_t amount);

}  // namespace platform
