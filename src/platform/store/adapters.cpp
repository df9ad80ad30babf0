#include "platform/store/adapters.h"

#include "engine/core/text.h"

namespace platform::store {

namespace {

std::string ListAmounts(const CurrencyAmounts& currencies) {
  std::vector<std::string> texts;
  for (const auto& [type, amount] : currencies)
    texts.push_back(type + " (amount: " + std::to_string(amount) + ")");
  return core::Join(texts, ", ");
}

class NullCharger final : public ICharger {
 public:
  explicit NullCharger(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {}
  bool SpendCurrencies(const CurrencyAmounts& currencies, const std::string&) override {
    _logger->LogInfo("Spending currencies {0} (no-op).", {ListAmounts(currencies)});
    return true;
  }
  bool HasEnoughCurrency(const CurrencyAmounts&) override { return true; }

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
};

class NullContentGiver final : public IContentGiver {
 public:
  explicit NullContentGiver(std::shared_ptr<IPlatformLogger> logger) : _logger(std::move(logger)) {}
  void Give(const Content& content) override {
    const ContentIdentification order = content.Identification.value_or(ContentIdentification());
    _logger->LogInfo("Delivering content for order ID {0} and transaction ID {1} (no-op).",
                     {order.OrderIdentifier, order.TransactionIdentifier});
    std::vector<std::string> items;
    for (const Item& item : content.Items) items.push_back(item.ItemInfoId);
    if (!items.empty()) _logger->LogInfo("Giving items {0}", {core::Join(items, ", ")});
    if (!content.Currencies.empty())
      _logger->LogInfo("Giving currencies {0}", {ListAmounts(content.Currencies)});
  }

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
};

class NullCurrencyConverter final : public ICurrencyConverter {
 public:
  bool ExistsConversionsTo(const std::vector<std::string>&) override { return false; }
  CurrencyAmounts MissingCurrencies(const CurrencyAmounts&) override { return {}; }
  std::vector<ConversionPair> GetConversionPairs(const CurrencyAmounts&) override { return {}; }
  CurrencyAmounts GetConversionCosts(const CurrencyAmounts&) override { return {}; }
  core::Task<> ConvertCurrencies(std::vector<ConversionPair>) override { return core::Task<>::Completed(); }
};

class NullConversionConfirmationHook final : public IConversionConfirmationHook {
 public:
  core::Task<bool> ConversionConfirmationHook(std::vector<ConversionPair>) override {
    return core::Task<bool>::Completed(false);
  }
};

}  // namespace

StoreOptions WithNullAdapters(StoreOptions options, const std::shared_ptr<IPlatformLogger>& logger) {
  if (!options.Charger) options.Charger = std::make_shared<NullCharger>(logger);
  if (!options.ContentGiver) options.ContentGiver = std::make_shared<NullContentGiver>(logger);
  if (!options.CurrencyConverter) options.CurrencyConverter = std::make_shared<NullCurrencyConverter>();
  if (!options.ConversionConfirmationHook)
    options.ConversionConfirmationHook = std::make_shared<NullConversionConfirmationHook>();
  return options;
}

}  // namespace platform::store
