/*
 * Builds charts of conversion rates and computes prices from them. Both factories file each rate
 * under the currency that pays, and FindRate is the one lookup behind the check and the prices.
 * Results are whole units, rounded up.
 */
#include "platform/api/currency_conversion.h"

namespace platform {

void CurrencyConversionChart::Add(const CurrencyConversionRate& rate) {
  Rates[rate.SourceCurrency].push_back(rate);
}

CurrencyConversionChart CurrencyConversionChart::OneWay(const std::vector<CurrencyConversionRate>& rates) {
  CurrencyConversionChart chart;
  for (const CurrencyConversionRate& rate : rates) chart.Add(rate);
  return chart;
}

CurrencyConversionChart CurrencyConversionChart::WithInverses(
    const std::vector<CurrencyConversionRate>& rates) {
  CurrencyConversionChart chart;
  for (const CurrencyConversionRate& rate : rates) {
    // Makes an entry even for a currency whose only rate is to itself, which the next line then
    // skips.
    chart.Rates.try_emplace(rate.SourceCurrency);
    if (rate.SourceCurrency == rate.DestinationCurrency) continue;
    chart.Add(rate);
    chart.Add({rate.DestinationCurrency, rate.SourceCurrency, 1 / rate.Ratio});
  }
  return chart;
}

// Returns 0 if there is no rate.
static double FindRate(const CurrencyConversionChart& chart, std::string_view from, std::string_view to) {
  const auto rates = chart.Rates.find(from);
  if (rates == chart.Rates.end()) return 0;
  // The first usable rate wins. After A to B at 10, WithInverses has already added B to A at 0.1,
  // so a later explicit B to A at 0.2 has no effect.
  const auto rate = std::ranges::find_if(rates->second, [&](const CurrencyConversionRate& rate) {
    return rate.DestinationCurrency == to && rate.Ratio != 0;
  });
  return rate == rates->second.end() ? 0 : double{rate->Ratio};
}

bool CanConvertCurrency(const CurrencyConversionChart& chart, std::string_view from, std::string_view to) {
  return FindRate(chart, from, to) != 0;
}

static core::Argument NoRate(std::string_view from, std::string_view to) {
  return core::Argument("Cannot convert from currency '" + std::string(from) + "' to currency '" +
                        std::string(to) + "'");
}

int64_t PriceFor(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                 int64_t amount) {
  const double rate = FindRate(chart, from, to);
  if (rate == 0) throw NoRate(from, to);
  // At a rate of 10, buying 25 costs ceil(2.5) = 3.
  const double price = std::ceil(static_cast<double>(amount) / rate);
  // Casting a double outside int64_t's range is undefined, and 2^63 itself is already outside. The
  // negated form also rejects NaN.
  if (!(price >= -0x1p63 && price < 0x1p63)) throw core::Overflow("no balance covers this conversion");
  return static_cast<int64_t>(price);
}

int64_t GetConversionResult(const CurrencyConversionChart& chart, std::string_view from, std::string_view to,
                            int64_t amount) {
  if (!CanConvertCurrency(chart, from, to)) throw NoRate(from, to);
  // Needs a rate in each direction. With 10 one way and 0.1 back, paying 3 yields 3 / 0.1 = 30.
  return PriceFor(chart, to, from, amount);  // with the rate of the opposite direction
}

}  // namespace platform
