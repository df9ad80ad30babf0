#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

using CurrencyAmounts = core::OrderedMap<std::string, int64_t>;  // by the currencies' types

// One of the source is worth `Ratio` of the destination.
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

// PriceFor returns how much of `from` it takes to buy an amount of `to`, GetConversionResult how much of `to`
// an amount of `from` buys, both rounded up. The client and the back end use the same functions, so that they
// agree on prices. Throws core::Argument if there is no rate.
int64_t PriceFor(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                 int64_t amount);
int64_t GetConversionResult(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                            int64_t amount);

}  // namespace platform
