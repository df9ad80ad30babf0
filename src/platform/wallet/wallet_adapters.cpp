#include "platform/wallet/wallet_adapters.h"

#include "platform/wallet/wallet_events.h"

namespace platform {

bool CurrencyCharger::HasEnoughCurrency(const CurrencyAmounts& currencies) {
  return std::ranges::all_of(currencies, [&](const auto& currency) {
    return _cache->CanSpendCurrency(currency.first, currency.second);
  });
}

bool CurrencyCharger::SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) {
  if (!HasEnoughCurrency(currencies)) return false;
  _wallet->BeginPayment();
  for (const auto& [type, amount] : currencies) {
    _cache->SpendCurrency(type, amount);
    SendSpendCurrency(_analytics.get(), {type, amount, _cache->Currency(type)}, reason);
  }
  return true;
}

void CurrencyCharger::EndPayment() {
  if (_wallet) _wallet->EndPayment();
}

bool CurrencyConverter::ExistsConversionsTo(const std::vector<std::string>& currencies) {
  return !_source.empty() && std::ranges::all_of(currencies, [&](const std::string& type) {
    return CanConvertCurrency(_wallet->Cache().Conversions(), _source, type);
  });
}

CurrencyAmounts CurrencyConverter::MissingCurrencies(const CurrencyAmounts& expected) {
  CurrencyAmounts missing;
  for (const auto& [type, amount] : expected)
    if (const int64_t balance = _wallet->Cache().Currency(type); balance < amount)
      missing[type] = amount - balance;
  return missing;
}

std::vector<ConversionPair> CurrencyConverter::GetConversionPairs(const CurrencyAmounts& amounts) {
  std::vector<ConversionPair> pairs;
  for (const auto& [type, amount] : amounts)
    pairs.push_back(
        {{PriceFor(_wallet->Cache().Conversions(), _source, type, amount), _source}, {amount, type}});
  return pairs;
}

CurrencyAmounts CurrencyConverter::GetConversionCosts(const CurrencyAmounts& amounts) {
  CurrencyAmounts costs;
  for (const ConversionPair& pair : GetConversionPairs(amounts))
    if (int64_t& sum = costs[pair.Source.Type]; __builtin_add_overflow(sum, pair.Source.Amount, &sum))
      sum = INT64_MAX;
  return costs;
}

core::Task<> CurrencyConverter::ConvertCurrencies(std::vector<ConversionPair> pairs) {
  std::vector<core::Task<>> conversions;
  for (const auto& [source, target] : pairs)
    conversions.push_back(
        _wallet->ConvertFunds(source.Type, target.Type, target.Amount, "AdapterCurrencyConversion").Ended());
  return core::WhenAll(std::move(conversions));
}

void CurrencyGiver::Give(const std::vector<Currency>& currencies, const std::string& reason) {
  for (const auto& [amount, type] : currencies) {
    _cache->Currency(type);
    if (amount < 0) throw InvalidCurrencyAmountException(amount);
  }
  for (const auto& [amount, type] : currencies) {
    _cache->EarnCurrency(type, amount);
    SendEarnCurrency(_analytics.get(), {type, amount, _cache->Currency(type)}, reason);
  }
}

}  // namespace platform
