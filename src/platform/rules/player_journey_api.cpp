#include "platform/rules/player_journey_api.h"

#include "engine/core/format.h"
#include "engine/http/url.h"
#include "foundation/network/secure_networking.h"
#include "foundation/security/crypto.h"
#include "platform/api/player_headers.h"
#include "platform/modules/idempotency_header.h"
#include "platform/popups/platform_requests.h"
#include "platform/popups/service_answer.h"

namespace platform {

using foundation::SecureNetworking;

namespace {

template <class T>
core::Task<T> JourneyAnswer(core::Task<http::Response> request) {
  const http::Response response = co_await request;
  co_return ReadServiceAnswer<T>(response, "journeys");
}

// Throws an ApiError if the request has failed. Ignores what a successful answer contains.
core::Task<> JourneySuccess(core::Task<http::Response> request) {
  const http::Response response = co_await request;
  if (!response.IsSuccess()) ReadServiceAnswer<json::Value>(response, "journeys");
}

core::Task<http::Response> AskJourneysOfPlatform(std::shared_ptr<IPlatformNetworking> networking,
                                                 NetworkRequest request) {
  const std::string address = request.Url;
  const auto asking = AskPlatform(std::move(networking), std::move(request));
  http::Response response = co_await asking;
  if (response.HasAnswer() && !response.IsSuccess())
    throw ApiError(response.status, core::FormatPositional("Failed to get '{0}'; status code: {1}",
                                                           {address, response.status}));
  co_return response;
}

}  // namespace

PlayerJourneyApi::PlayerJourneyApi(const JourneyProfile& profile)
    : _address(profile.address),
      _playerId(profile.playerId),
      _accessToken(profile.accessToken),
      _apiToken(profile.settings.ApiToken),
      _version(profile.version),
      _networking(profile.networking),
      _game(_networking ? std::pair("tenant_id", json::Value(profile.tenantId))
                        : std::pair("game_id", json::Value(profile.settings.GameId))) {}

core::Task<http::Response> PlayerJourneyApi::Ask(HTTPMethod method, const std::string& path, NameValues query,
                                                 const json::Value& body, NameValues moreHeaders) const {
  if (_isPaused) throw core::Cancelled();
  const std::string content = body.IsNull() ? "" : json::Write(body);
  NameValues headers{
      {"Authorization", "Basic " + (_networking ? _apiToken : foundation::ToBase64(_apiToken))},
      {"Source", "SDK"},
      {"Version", _version},
      {"Platform", "Android"}};
  std::ranges::move(moreHeaders, std::back_inserter(headers));
  if (_networking) {
    NetworkRequest request{.Method = method,
                           .Url = _address + path,
                           .QueryParameters = std::move(query),
                           .Headers = std::move(headers)};
    if (!content.empty()) request.Body = content;
    return AskJourneysOfPlatform(_networking, std::move(request));
  }
  headers.emplace_back(PlayerIdHeader, _playerId);
  headers.emplace_back(PlayerTokenHeader, _accessToken);
  SecureNetworking::Request request{
      .url = _address, .path = path, .headers = std::move(headers), .content = content};
  if (!query.empty()) request.queryParameters = std::move(query);
  return method == HTTPMethod::Get    ? SecureNetworking::Get(request)
         : method == HTTPMethod::Post ? SecureNetworking::Post(request)
                                      : SecureNetworking::Patch(request);
}

core::Task<PlayerJourneyState> PlayerJourneyApi::GetPlayerJourneys(bool eligibility) const {
  return JourneyAnswer<PlayerJourneyState>(
      Ask(HTTPMethod::Get, "/api/v1/player/" + _playerId + "/journeys",
          {{_game.first, json::ToText(_game.second)}, {"eligibility", eligibility ? "True" : "False"}}));
}

core::Task<PlayerJourneyState> PlayerJourneyApi::Evaluate(const TriggerEvent& event) const {
  json::Value parameters = json::Object();
  for (const auto& [name, value] : event.Parameters) parameters.Set(name, value);
  return JourneyAnswer<PlayerJourneyState>(Ask(
      HTTPMethod::Post, "/api/v1/evaluate/" + http::PercentEncoded(event.EventName) + "/sync", {},
      json::Object({{_game.first, _game.second}, {"player_id", _playerId}, {"event_parameters", parameters}}),
      _networking ? IdempotencyHeader(_playerId) : NameValues()));
}

core::Task<> PlayerJourneyApi::ConfirmAction(const std::string& actionId) const {
  return JourneySuccess(
      Ask(HTTPMethod::Patch, "/api/v1/journey-instances/progress/" + http::PercentEncoded(actionId), {},
          json::Object({{"action_id", actionId}, {_game.first, _game.second}, {"player_id", _playerId}})));
}

core::Task<JourneyConfigs> PlayerJourneyApi::GetJourneyConfigs(
    const std::vector<std::string>& journeyIds) const {
  NameValues query;
  for (const std::string& id : journeyIds) query.emplace_back("journey_ids", id);
  return JourneyAnswer<JourneyConfigs>(Ask(HTTPMethod::Get, "/api/v1/journeys/configs", std::move(query)));
}

core::Task<> PlayerJourneyApi::UpdatePlayerData(const std::map<std::string, std::string>& data) const {
  return JourneySuccess(Ask(HTTPMethod::Patch, "/api/v1/player/" + _playerId + "/data", {},
                            json::Object({{_game.first, _game.second}, {"data", json::From(data)}})));
}

}  // namespace platform
