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

// What can be converted into what, by the currency that pays.
struct CurrencyConversionChart {
  core::OrderedMap<std::string, std::vector<CurrencyConversionRate>> Rates;

  static CurrencyConversionChart OneWay(const std::vector<CurrencyConversionRate>& rates);
  static CurrencyConversionChart BothWays(const std::vector<CurrencyConversionRate>& rates);

 private:
  void Add(const CurrencyConversionRate& rate);
};

bool CanConvertCurrency(const CurrencyConversionChart& chart, std::string_view from, std::string_view to);

// What it costs to get an amount, and what comes for an amount, both rounded up. Clients and the back end ask the same
// function, so that both know the same price. A core::Argument without a rate.
int64_t PriceFor(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                 int64_t amount);
int64_t GetConversionResult(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                            int64_t amount);

}  // namespace platform
