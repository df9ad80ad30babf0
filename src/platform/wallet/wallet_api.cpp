#include "platform/wallet/wallet_api.h"

#include "engine/core/text.h"
#include "platform/http/platform_networking.h"
#include "platform/modules/idempotency_header.h"
#include "platform/service_url.h"
#include "platform/wallet/service_calls.h"

FIELDS(platform::CurrencyMetadata, {"propertyMap", &R::PropertyMap})
FIELDS(platform::WalletCurrency, {"type", &R::Type}, {"amount", &R::Amount}, {"metadata", &R::Metadata})
FIELDS(platform::WalletBalance, {"currencies", &R::Currencies})
FIELDS(platform::CurrencyConversionRate, {"from", &R::SourceCurrency}, {"to", &R::DestinationCurrency},
       {"ratio", &R::Ratio})

namespace platform {

static constexpr const char* kWalletFailure = "NetworkResponseError";

static NetworkRequest WalletRequest(HTTPMethod method, const std::string& path) {
  return {.Method = method, .Url = ServiceUrl(PlatformServiceHosts().WalletHost) + "/v1/wallet" + path};
}

static WalletBalance ReadWalletBalance(const json::Value& answer) {
  return json::Read<WalletBalance>(answer.At("walletBalance"), json::Strict, "walletBalance");
}

static WalletApi::Rates ReadConversionRates(const json::Value& answer) {
  return json::Read<WalletApi::Rates>(answer["conversionRates"], json::Strict, "conversionRates");
}

core::Task<Result<WalletApi::WalletInitializationData>> WalletApi::Initialize() const {
  NetworkRequest request = WalletRequest(HTTPMethod::Get, "/init");
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  co_return ReadAnswer<WalletInitializationData>(response, kWalletFailure, [](const json::Value& answer) {
    const std::string text = answer.At("walletConfigJson").Text();
    const json::Value config = core::IsBlank(text) ? json::Value() : json::Parse(text, "wallet config");
    if (!config.IsObject())
      throw ServiceException(
          Error{kWalletFailure, "failed to deserialize wallet config JSON", {{"statusCode", "500"}}});
    return WalletInitializationData{ReadWalletBalance(answer), ReadConversionRates(config)};
  });
}

core::Task<Result<WalletApi::Rates>> WalletApi::GetConversionRates() const {
  NetworkRequest request = WalletRequest(HTTPMethod::Get, "/conversions");
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  co_return ReadAnswer<Rates>(response, kWalletFailure, &ReadConversionRates);
}

core::Task<Result<WalletBalance>> WalletApi::GetWalletBalance() const {
  NetworkRequest request = WalletRequest(HTTPMethod::Get, "");
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  co_return ReadAnswer<WalletBalance>(response, kWalletFailure, &ReadWalletBalance);
}

// Counts how often `request`, known by its idempotency header, is sent while the returned connection lives.
static core::Connection CountAttempts(IPlatformNetworking& networking, const NetworkRequest& request,
                                      std::shared_ptr<int32_t> attempts) {
  auto* const platforms = dynamic_cast<PlatformNetworking*>(&networking);
  if (!platforms) return {};
  return platforms->OnRequest.Add(
      [attempts = std::move(attempts), key = request.Headers](const NetworkRequest& sent) {
        if (sent.Headers == key) ++*attempts;
      });
}

core::Task<Result<WalletBalance>> WalletApi::Change(std::string path, json::Value body) const {
  NetworkRequest request = WalletRequest(HTTPMethod::Post, path);
  request.Body = json::Write(body);
  request.Headers = IdempotencyHeader(_identification->Player.AccountId);
  const auto attempts = std::make_shared<int32_t>(0);
  const core::Connection counting = CountAttempts(*_networking, request, attempts);
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  const auto balance = ReadAnswer<WalletBalance>(response, kWalletFailure, &ReadWalletBalance);
  if (!balance.IsSuccessful() || *attempts < 2) co_return balance;
  // A repeated request gets the answer to its first attempt. Since then the player may have paid elsewhere.
  const auto latest = co_await GetWalletBalance();
  co_return latest.IsSuccessful() ? latest : balance;
}

static json::Value BodyOfTransaction(const TransactionParams& transaction) {
  return json::Object(
      {{"currencies", json::From(transaction.Currencies)}, {"reason", transaction.TransactionLocation}});
}

core::Task<Result<WalletBalance>> WalletApi::DeductFunds(const TransactionParams& transaction) const {
  return Change("/deduct", BodyOfTransaction(transaction));
}

core::Task<Result<WalletBalance>> WalletApi::AddFunds(const TransactionParams& transaction) const {
  return Change("/add", BodyOfTransaction(transaction));
}

core::Task<Result<WalletBalance>> WalletApi::ConvertFunds(const std::string& source,
                                                          const std::string& destination,
                                                          int64_t destinationAmount,
                                                          const std::string& reason) const {
  return Change("/convert", json::Object({{"sourceCurrencyType", source},
                                          {"destinationCurrencyType", destination},
                                          {"destinationCurrencyAmount", destinationAmount},
                                          {"reason", reason}}));
}

}  // namespace platform
