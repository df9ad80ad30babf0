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
  virtual bool SpendCurrencies(const CurrencyAmounts& currencies,
                               const std::string& reason) = 0;  // all of them; false: nothing
  virtual bool HasEnoughCurrency(const CurrencyAmounts& currencies) = 0;
  virtual void EndPayment() {}  // after each that was spent: the service has answered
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
  virtual CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) = 0;  // by what pays
  // Ends when all have ended, whatever became of them: the store looks at what the player has then.
  virtual core::Task<> ConvertCurrencies(std::vector<ConversionPair> pairs) = 0;
};

class IConversionConfirmationHook {
 public:
  virtual ~IConversionConfirmationHook() = default;
  virtual core::Task<bool> ConversionConfirmationHook(
      std::vector<ConversionPair> pairs) = 0;  // asks the player
};

// With something in place of each empty adapter that converts nothing, and only logs what it would charge and give.
StoreOptions WithNullAdapters(StoreOptions options, const std::shared_ptr<IPlatformLogger>& logger);

}  // namespace platform::store
