#include "platform/offers/offers_api.h"

#include "engine/core/time.h"
#include "engine/http/url.h"
#include "platform/offers/algorithm.h"
#include "platform/popups/service_answer.h"

namespace platform {

namespace {

struct OffersAnswer {
  std::string TraceId;
  std::vector<Offer> Offers;
};
struct ConfirmPurchaseRequest {
  std::string gameId, storeTransactionId;
};

std::optional<ApiError> ErrorOfOffers(const http::Response& response) {
  if (response.IsSuccess()) return std::nullopt;
  return ApiError(response.status, response.error);
}

}  // namespace
}  // namespace platform

FIELDS(platform::OffersAnswer, {"traceId", &R::TraceId}, {"offers", &R::Offers})
FIELDS(platform::ConfirmPurchaseRequest, {"gameId", &R::gameId},
       {"storeTransactionId", &R::storeTransactionId})

namespace platform {

core::Task<Result<std::vector<Offer>>> OffersAPI::GetOffers(std::string language) {
  using Answer = Result<std::vector<Offer>>;
  const auto isCurrent = [this] { return core::Time::Real() < _currentUntil && GetCachedOffers(); };
  if (isCurrent()) co_return *_offers;
  const uint32_t changes = _changes;
  const std::string accountId = AccountId();
  const auto asking = _requests.Get(_url, "offers", language, {}, {{"Authorization", _apiToken}});
  const http::Response response = co_await asking;
  if (accountId != AccountId()) {  // the player has changed meanwhile
    const auto again = GetOffers(language);
    co_return co_await again;
  }
  if (const auto error = ErrorOfOffers(response)) co_return Answer::Error(*error);
  std::vector<Offer> offers;
  try {
    offers = ReadServiceAnswer<OffersAnswer>(response, "offers").Offers;
  } catch (const ApiError& error) {
    co_return Answer::Error(error);
  }
  if (changes != _changes && isCurrent()) co_return *_offers;  // a newer answer has come first
  constexpr double kSeconds = 10 * 60;
  if (changes == _changes) _currentUntil = offers.empty() ? 0 : core::Time::Real() + kSeconds;
  _offers = offers;
  _accountId = accountId;
  OnOffers(offers);
  co_return offers;
}

void OffersAPI::InvalidateCachedOffers() {
  _currentUntil = 0;
  ++_changes;
}

const std::vector<Offer>* OffersAPI::GetCachedOffers() const {
  return _offers && _accountId == AccountId() ? &*_offers : nullptr;
}

const Offer* OffersAPI::Find(const std::string& offerId) const {
  const std::vector<Offer>* const offers = GetCachedOffers();
  if (!offers) return nullptr;
  return Algorithm::FindIf([&](const Offer& offer) { return offer.Id == offerId; }, *offers);
}

core::Task<Result<>> OffersAPI::ConfirmPurchase(std::string offerId, std::string productId,
                                                std::string transactionId) {
  if (transactionId.empty())
    co_return Result<>::Error(ApiError(400, "transaction ID cannot be a null or empty value."));
  NetworkRequest request{
      .Method = HTTPMethod::Post,
      .Url = _url + "/api/v1/players/" + http::PercentEncoded(_requests.Player->Player.AccountId) +
             "/offers/" + http::PercentEncoded(offerId) + "/products/" + http::PercentEncoded(productId) +
             "/confirm_purchase",
      .Body = JsonBody(ConfirmPurchaseRequest{std::to_string(_requests.GameId), transactionId}),
      .Headers = {{"Authorization", _apiToken}}};
  const auto telling = AskPlatform(_requests.Networking, std::move(request));
  const http::Response response = co_await telling;
  constexpr int32_t kAlreadyConfirmed = 409;
  const auto error = ErrorOfOffers(response);
  if (error && response.status != kAlreadyConfirmed) co_return Result<>::Error(*error);
  InvalidateCachedOffers();
  co_return Result<>::Success();
}

}  // namespace platform
