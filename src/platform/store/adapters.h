#pragma once

#include "engine/core/task.h"
#include "platform/api/economy_options.h"
#include "platform/api/i_platform_logger.h"
#include "platform/api/service_records.h"
#include "platform/store/store_records.h"

// How the store reaches what the player has: games and the wallet implement this. Main thread.
namespace platform::store {

class ICharger {
 public:
  virtual ~ICharger() = default;
  // Spends all of the amounts, or returns false and spends nothing.
  virtual bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) = 0;
  virtual bool HasEnoughCurrency(const CurrencyAmounts& currencies) = 0;
  virtual void EndPayment() {}  // called after each payment, once the service has answered
};

class IContentGiver {
 public:
  virtual ~IContentGiver() = default;
  virtual void Give(const Content& content) = 0;  // throws when it can't
};

class ICurrencyConverter {
 public:
  virtual ~ICurrencyConverter() = default;
  virtual bool ExistsConversionsTo(const std::vector<std::string>& currencies) = 0;
  virtual CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) = 0;
  virtual std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) = 0;
  virtual CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) = 0;  // in the paying currencies
  // Ends when all conversions have ended, even if some failed: the store checks the player's balance then.
  virtual core::Task<> ConvertCurrencies(std::vector<ConversionPair> pairs) = 0;
};

class IConversionConfirmationHook {
 public:
  virtual ~IConversionConfirmationHook() = default;
  // Asks the player. Returns true if they agree.
  virtual core::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair> pairs) = 0;
};

// Replaces null adapters with ones that convert nothing, and only log what they would charge and give.
StoreOptions WithNullAdapters(StoreOptions options, const std::shared_ptr<IPlatformLogger>& logger);

}  // namespace platform::store
