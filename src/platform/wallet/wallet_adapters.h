#pragma once

#include "engine/core/ref.h"
#include "platform/store/adapters.h"
#include "platform/wallet/wallet.h"

namespace platform {

// Deducts the price from the wallet's cache at once. The service deducts it for good before the payment ends.
class CurrencyCharger final : public store::ICharger {
 public:
  CurrencyCharger(Wallet& wallet, std::shared_ptr<WalletCache> cache, std::shared_ptr<IAnalytics> analytics)
      : _wallet(&wallet), _cache(std::move(cache)), _analytics(std::move(analytics)) {}

  bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string& reason) override;
  bool HasEnoughCurrency(const CurrencyAmounts& currencies) override;
  void EndPayment() override;

 private:
  const core::Ref<Wallet> _wallet;
  const std::shared_ptr<WalletCache> _cache;
  const std::shared_ptr<IAnalytics> _analytics;
};

// Buys missing currencies with `conversionSource`. If that is empty, nothing is converted.
class CurrencyConverter final : public store::ICurrencyConverter {
 public:
  CurrencyConverter(Wallet& wallet, std::string conversionSource)
      : _wallet(&wallet), _source(std::move(conversionSource)) {}

  bool ExistsConversionsTo(const std::vector<std::string>& currencies) override;
  CurrencyAmounts MissingCurrencies(const CurrencyAmounts& expected) override;
  std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts& amounts) override;
  CurrencyAmounts GetConversionCosts(const CurrencyAmounts& amounts) override;
  core::Task<> ConvertCurrencies(std::vector<ConversionPair> pairs) override;

 private:
  const core::Ref<Wallet> _wallet;
  const std::string _source;
};

// Adds currencies that the game gives to the wallet's cache.
class CurrencyGiver final {
 public:
  CurrencyGiver(std::shared_ptr<WalletCache> cache, std::shared_ptr<IAnalytics> analytics)
      : _cache(std::move(cache)), _analytics(std::move(analytics)) {}

  void Give(const std::vector<Currency>& currencies, const std::string& reason = {});  // all of them, or none

 private:
  const std::shared_ptr<WalletCache> _cache;
  const std::shared_ptr<IAnalytics> _analytics;
};

}  // namespace platform
