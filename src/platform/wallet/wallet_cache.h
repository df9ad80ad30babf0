#pragma once

#include "engine/core/event.h"
#include "platform/wallet/wallet_records.h"

namespace platform {

class NonExistingCurrencyException final : public core::OutOfRange {
 public:
  explicit NonExistingCurrencyException(std::string_view type)
      : OutOfRange("Currency type " + std::string(type) + " does not exist.") {}
};

class InvalidCurrencyAmountException final : public core::Argument {
 public:
  explicit InvalidCurrencyAmountException(int64_t amount)
      : Argument("Currency amount " + std::to_string(amount) + " is invalid.") {}
};

// What the player has, as far as this device knows. Each change raises `Updated`. Unknown currencies and
// negative amounts throw the exceptions above and change nothing.
class WalletCache final : public core::Object {
 public:
  mutable core::Event<const WalletCache&> Updated;

  const WalletBalance& Balance() const { return _balance; }
  const CurrencyConversionChart& Conversions() const { return _conversions; }
  void SetBalance(WalletBalance balance);
  void SetConversions(CurrencyConversionChart conversions);

  int64_t Currency(std::string_view type) const;  // the amount
  bool IsInDebt(std::string_view type) const { return Currency(type) < 0; }
  bool CanSpendCurrency(std::string_view type, int64_t amount) const;

  bool SpendCurrency(std::string_view type, int64_t amount);  // false: there isn't enough, nothing changes
  void EarnCurrency(std::string_view type, int64_t amount);   // stops at the largest number
  // Convert at the chart's rates, to get an amount or to spend one. Return false if there isn't enough.
  bool ConvertTo(int64_t destinationAmount, std::string_view source, std::string_view destination);
  bool ConvertFrom(int64_t sourceAmount, std::string_view source, std::string_view destination);

 private:
  void Notify() const;
  void ChangeBy(std::string_view type, int64_t amount);

  WalletBalance _balance;
  CurrencyConversionChart _conversions;
};

}  // namespace platform
