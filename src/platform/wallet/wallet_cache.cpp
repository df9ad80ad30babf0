#include "platform/wallet/wallet_cache.h"

#include "engine/core/guard.h"

namespace platform {

void WalletCache::Notify() const {
  core::Guarded("An observer of the wallet", [this] { Updated(*this); });
}

void WalletCache::SetBalance(WalletBalance balance) {
  _balance = std::move(balance);
  Notify();
}

void WalletCache::SetConversions(CurrencyConversionChart conversions) {
  _conversions = std::move(conversions);
  Notify();
}

int64_t WalletCache::Currency(std::string_view type) const {
  const auto currency = _balance.Currencies.find(type);
  if (currency == _balance.Currencies.end()) throw NonExistingCurrencyException(type);
  return currency->second.Amount;
}

bool WalletCache::CanSpendCurrency(std::string_view type, int64_t amount) const {
  if (amount < 0) throw InvalidCurrencyAmountException(amount);
  return Currency(type) >= amount;
}

void WalletCache::ChangeBy(std::string_view type, int64_t amount) {
  int64_t& balance = _balance.Currencies.at(type).Amount;
  if (__builtin_add_overflow(balance, amount, &balance)) balance = INT64_MAX;
  Notify();
}

bool WalletCache::SpendCurrency(std::string_view type, int64_t amount) {
  if (!CanSpendCurrency(type, amount)) return false;
  ChangeBy(type, -amount);
  return true;
}

void WalletCache::EarnCurrency(std::string_view type, int64_t amount) {
  Currency(type);
  if (amount < 0) throw InvalidCurrencyAmountException(amount);
  ChangeBy(type, amount);
}

bool WalletCache::ConvertTo(int64_t destinationAmount, std::string_view source,
                            std::string_view destination) {
  Currency(destination);
  if (destinationAmount < 0) throw InvalidCurrencyAmountException(destinationAmount);
  if (!SpendCurrency(source, PriceFor(_conversions, source, destination, destinationAmount))) return false;
  EarnCurrency(destination, destinationAmount);
  return true;
}

bool WalletCache::ConvertFrom(int64_t sourceAmount, std::string_view source, std::string_view destination) {
  Currency(destination);
  const int64_t result = GetConversionResult(_conversions, source, destination, sourceAmount);
  if (!SpendCurrency(source, sourceAmount)) return false;
  EarnCurrency(destination, result);
  return true;
}

}  // namespace platform
