#pragma once

#include "engine/core/enumeration.h"
#include "platform/api/currency_conversion.h"

namespace platform {

ENUM(WalletErrorType, int32_t, UnknownCurrencyType, InvalidCurrencyAmount, NotInitialized, InsufficientFunds,
     UnknownConversionRate, NetworkResponseError)

class WalletError final : public core::Error {
 public:
  WalletError(WalletErrorType type, const std::string& reason) : Error(reason), Type(type) {}
  // `code` is a type's name in any letter case, as in the errors of services. Throws if there is no such type.
  WalletError(std::string_view code, const std::string& reason)
      : WalletError(core::ParseIgnoringCase<WalletErrorType>(code).value(), reason) {}

  WalletErrorType Type;

  std::string ToString() const { return std::string(core::Name(Type)) + ": " + what(); }
};

// Whether the service learns of a change, too.
ENUM(WalletUpdatePolicy, int32_t, SyncCacheWithService, CacheOnly)

struct TransactionParams {
  std::string TransactionLocation;  // where in the game, for the service and analytics
  CurrencyAmounts Currencies;
};

struct CurrencyMetadata {
  core::OrderedMap<std::string, std::string> PropertyMap;
};

struct WalletCurrency {
  std::string Type;
  int64_t Amount = 0;
  core::OrderedMap<std::string, CurrencyMetadata> Metadata;
};

struct WalletBalance {
  core::OrderedMap<std::string, WalletCurrency> Currencies;
};

}  // namespace platform
