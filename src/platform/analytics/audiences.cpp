/*
 * Posts the player's attributes to the segment service and turns the answer into a list of
 * audiences or an error. Fetch builds the request from the ids and the token kept since
 * construction, and the networking service parses the answer into an EvaluateResponse. Bad
 * statuses and unreadable answers are logged and then go through ErrorOf, so the caller finds them
 * in the Result.
 */
#include "platform/analytics/audiences.h"

namespace platform {

struct EvaluateResponse {
  std::vector<Audience> Segments;
};

}  // namespace platform

FIELDS(platform::Audience, {"Id", &R::Id, json::Plain, "id"},
       {"IsDefault", &R::IsDefault, json::Plain, "is_default"})
FIELDS(platform::EvaluateResponse, {"Segments", &R::Segments, json::Plain, "segments"})

namespace platform {

// The ids are copied here, so an instance keeps asking about the player who was known when it was
// made.
Audiences::Audiences(std::shared_ptr<const Identification> identification, std::string url,
                     std::string apiToken, std::shared_ptr<IPlatformNetworking> networking,
                     std::shared_ptr<IPlatformLogger> logger)
    : _tenantId(identification->TenantId()),
      _playerId(identification->Player.AccountId),
      _url(std::move(url)),
      _apiToken(std::move(apiToken)),
      _networking(std::move(networking)),
      _logger(std::move(logger)) {
  _logger->WithPrefix("[Audience]");
}

// Returns the error of a failed request, or of an answer with status 200 that can't be read.
static AudienceException ErrorOf(const PlatformNetworkResponse<EvaluateResponse>& response) {
  // For the listed statuses the message is the parsing error, if there was one, or empty. The
  // rest, including an unreadable 200, also show the body: a 503 with the body "busy" and no Error
  // gives "raw data: busy; error message: ".
  switch (response.StatusCode) {
    case 400:
    case 401:
    case 404:
    case 500:
      return AudienceException(response.StatusCode, response.DeserializationException
                                                        ? response.DeserializationException->what()
                                                        : "");
    default:
      return AudienceException(response.StatusCode, "raw data: " + response.RawData + "; error message: " +
                                                        (response.Error ? response.Error->Message : ""));
  }
}

core::Task<Result<std::vector<Audience>>> Audiences::Fetch(json::Value attributes) {
  NetworkRequest request{.Method = HTTPMethod::Post, .Url = _url + "/api/v1/segments/evaluate"};
  request.Headers = {{"Authorization", "keypair " + _apiToken}};
  request.Body = json::Write(
      json::Object({{"tenant_id", _tenantId}, {"player_id", _playerId}, {"attributes", attributes}}));
  const auto response = co_await _networking->SendRequestAsync<EvaluateResponse>(std::move(request));
  // Status 200 alone isn't enough: if the body couldn't be parsed, Segments doesn't hold the
  // service's answer.
  if (response.StatusCode == 200 && !response.DeserializationException)
    co_return Result<std::vector<Audience>>::Success(response.Data.Segments);
  _logger->LogError("Audience evaluate request failed: HTTP {0}; {1}",
                    {response.StatusCode, response.Error ? response.Error->Message : ""});
  co_return Result<std::vector<Audience>>::Error(ErrorOf(response));
}

}  // namespace platform
