#include "platform/store/purchase_attempt.h"

#include "engine/core/fields.h"
#include "engine/core/guard.h"
#include "foundation/security/unique_id.h"
#include "platform/store/store_errors.h"
#include "platform/store/store_events.h"
#include "platform/wallet/service_calls.h"

namespace platform::store {

static Result<Content> NotBought(const Error& error) {
  return Result<Content>::Error(ServiceException(error));
}

// Returns why the product can't be bought at all, as far as this device knows. Products of offers needn't be
// listed.
static std::optional<Error> Validate(const StoreCache& cache, const Product& product) {
  try {
    const Product listed = cache.GetProduct(product.Id);
    if (listed.IsSupplyLimited && listed.Supply < 1) return Errors::ProductSupplyLimitReached;
    return std::nullopt;
  } catch (const ProductNotFound&) {
    return product.Source.empty() ? std::optional(Errors::ProductNotFound) : std::nullopt;
  }
}

core::Task<Result<Content>> AttemptPurchaseProvider::BuyProduct(Product product, PurchaseParams purchase) {
  const std::shared_ptr<IAnalytics> analytics = _services.Analytics;
  const PurchaseReport report{foundation::UniqueId::Generate().ToString(), product.Id,
                              purchase.AnalyticsPlacement};
  SendBuyProductAttempted(analytics.get(), report);

  bool isConverted = false, isBuying = false, isCharged = false;
  Result<Content> result;
  try {
    if (!_services.Adapters.Charger->HasEnoughCurrency(product.Price.Currencies)) {
      if (const auto error = Validate(*_services.Cache, product)) co_return NotBought(*error);
      const auto conversion = AttemptCurrencyConversion(product.Price.Currencies);
      const std::optional<Error> error = co_await conversion;
      if (error) co_return NotBought(*error);
      isConverted = true;
    }
    isBuying = true;
    isCharged = Charge(product, purchase);
    if (!isCharged) {
      result = NotBought(Errors::InsufficientCurrencies);
    } else if (const auto error = Deliver(product)) {
      result = NotBought(*error);
    } else {
      DecreaseSupply(product.Id);
      _services.Logger->LogDebug("Buying product {0} using currencies.", {product.Id});
      const auto buying = _services.Api->BuyProduct(product, purchase);
      result = co_await buying;
    }
  } catch (const std::exception& exception) {
    _services.Logger->LogError(exception, "The purchase of product {0} has failed.", {product.Id});
    Error error = Errors::PurchaseFailed;
    error.Metadata["ExceptionMessage"] = exception.what();
    result = NotBought(error);
  }
  if (isCharged) core::Guarded("The end of a payment", [&] { _services.Adapters.Charger->EndPayment(); });
  if (result.IsSuccessful()) {
    SendBuyProductSucceeded(analytics.get(), report, isConverted);
    SendPurchaseInfo(analytics.get(), report, product);
  } else if (isBuying) {
    SendBuyProductFailed(analytics.get(), report, result.Exception()->what());
  }
  co_return result;
}

// Adds the price to the conversion's costs, but only in currencies that the conversion takes.
static CurrencyAmounts WithPrice(CurrencyAmounts costs, const CurrencyAmounts& price) {
  for (auto& [type, amount] : costs)
    if (const auto own = price.find(type); own != price.end())
      if (__builtin_add_overflow(amount, own->second, &amount)) amount = INT64_MAX;
  return costs;
}

core::Task<std::optional<Error>> AttemptPurchaseProvider::AttemptCurrencyConversion(CurrencyAmounts price) {
  const StoreOptions& adapters = _services.Adapters;
  const CurrencyAmounts missing = adapters.CurrencyConverter->MissingCurrencies(price);
  std::vector<std::string> types;
  for (const auto& [type, amount] : missing) types.push_back(type);
  if (!adapters.CurrencyConverter->ExistsConversionsTo(types)) co_return Errors::CurrencyConversionFailed;

  const CurrencyAmounts costs = adapters.CurrencyConverter->GetConversionCosts(missing);
  const std::vector<ConversionPair> pairs = adapters.CurrencyConverter->GetConversionPairs(missing);
  const std::string accountId = _services.Identification->Player.AccountId;
  const auto asking = adapters.ConversionConfirmationHook->ConversionConfirmationHook(pairs);
  const bool isAccepted = co_await asking;
  if (!isAccepted) {
    _services.Logger->LogError(Errors::CurrencyConversionDeclined.Message);
    co_return Errors::CurrencyConversionDeclined;
  }
  const auto isSamePlayer = [&] { return _services.Identification->Player.AccountId == accountId; };
  if (isSamePlayer() && adapters.Charger->HasEnoughCurrency(WithPrice(costs, price))) {
    const auto converting = adapters.CurrencyConverter->ConvertCurrencies(pairs);
    co_await converting;
    if (isSamePlayer() && adapters.Charger->HasEnoughCurrency(price)) co_return std::nullopt;
  }
  _services.Logger->LogError(Errors::CurrencyConversionFailed.Message);
  co_return Errors::CurrencyConversionFailed;
}

bool AttemptPurchaseProvider::Charge(const Product& product, const PurchaseParams& purchase) {
  const std::string& placement = purchase.AnalyticsPlacement;
  return _services.Adapters.Charger->SpendCurrencies(
      product.Price.Currencies,
      placement.empty() ? AnalyticsPlacement::OptimisticPurchaseCharging : placement);
}

std::optional<Error> AttemptPurchaseProvider::Deliver(const Product& product) {
  Content content = product.Content;
  content.Identification = {"undefined", "undefined"};  // only purchases with real money have an order
  try {
    _services.Adapters.ContentGiver->Give(content);
    return std::nullopt;
  } catch (const std::exception& exception) {
    _services.Logger->LogError(
        exception,
        "Currency was charged but content delivery failed (product {0}); reporting the purchase as failed.",
        {product.Id});
    const std::string source = core::TypeName(typeid(exception));
    Error error{"500", "PurchaseWithVirtualCurrencyFailedToDeliverContent"};
    error.Metadata = {{"Message", exception.what()},
                      {"InternalCode", source},
                      {"ProductID", product.Id},
                      {"Content", json::Write(json::From(product.Content))},
                      {"ExceptionMessage", exception.what()},
                      {"ExceptionSource", source},
                      {"ExceptionStacktrace", ""}};  // there are no stack traces on this platform
    return error;
  }
}

void AttemptPurchaseProvider::DecreaseSupply(const std::string& productId) {
  try {
    _services.Cache->DecreaseProductSupply(productId);
  } catch (const ProductNotFound&) {
    // The product belongs to an offer, or is no longer listed: the service decides.
  }
}

}  // namespace platform::store
