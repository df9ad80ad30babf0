#include "platform/rules/player_journey_api.h"

#include "engine/http/url.h"
#include "foundation/security/crypto.h"
#include "platform/api/player_headers.h"
#include "platform/popups/service_answer.h"

FIELDS(platform::PlayerJourneyState::Action, {"actionID", &R::actionID}, {"payload", &R::payload},
       {"actionType", &R::actionType}, {"execute", &R::execute})
FIELDS(platform::PlayerJourneyState::Counter, {"eventName", &R::eventName}, {"counter", &R::counter})
FIELDS(platform::PlayerJourneyState::Journey, {"journeyId", &R::journeyId},
       {"individualCounters", &R::individualCounters}, {"globalCounters", &R::globalCounters})
FIELDS(platform::PlayerJourneyState, {"events", &R::events}, {"actions", &R::actions},
       {"instanceStates", &R::instanceStates})

namespace platform {

using foundation::SecureNetworking;

namespace {

template <class T>
core::Task<T> JourneyAnswer(core::Task<http::Response> request) {
  const http::Response response = co_await request;
  co_return ReadServiceAnswer<T>(response, "journeys");
}

}  // namespace

PlayerJourneyApi::PlayerJourneyApi(const JourneyProfile& profile)
    : _address(profile.address),
      _playerId(profile.playerId),
      _accessToken(profile.accessToken),
      _authorization("Basic " + foundation::ToBase64(profile.settings.ApiToken)),
      _gameId(profile.settings.GameId) {}

SecureNetworking::Request PlayerJourneyApi::RequestTo(std::string path) const {
  if (_isPaused) throw core::Cancelled();
  return {.url = _address,
          .path = std::move(path),
          .headers = {{"Authorization", _authorization},
                      {"Source", "SDK"},
                      {"Version", "2.1.3"},
                      {"Platform", "Android"},
                      {PlayerIdHeader, _playerId},
                      {PlayerTokenHeader, _accessToken}}};
}

core::Task<PlayerJourneyState> PlayerJourneyApi::GetPlayerJourneys(bool eligibility) const {
  SecureNetworking::Request request = RequestTo("/api/v1/player/" + _playerId + "/journeys");
  request.queryParameters = {{"game_id", std::to_string(_gameId)},
                             {"eligibility", eligibility ? "True" : "False"}};
  return JourneyAnswer<PlayerJourneyState>(SecureNetworking::Get(request));
}

core::Task<PlayerJourneyState> PlayerJourneyApi::Evaluate(const TriggerEvent& event) const {
  SecureNetworking::Request request =
      RequestTo("/api/v1/evaluate/" + http::PercentEncoded(event.EventName) + "/sync");
  json::Value parameters = json::Object();
  for (const auto& [name, value] : event.Parameters) parameters.Set(name, value);
  request.content = json::Write(
      json::Object({{"game_id", _gameId}, {"player_id", _playerId}, {"event_parameters", parameters}}));
  return JourneyAnswer<PlayerJourneyState>(SecureNetworking::Post(request));
}

core::Task<> PlayerJourneyApi::ConfirmAction(const std::string& actionId) const {
  SecureNetworking::Request request =
      RequestTo("/api/v1/journey-instances/progress/" + http::PercentEncoded(actionId));
  request.content =
      json::Write(json::Object({{"action_id", actionId}, {"game_id", _gameId}, {"player_id", _playerId}}));
  return JourneyAnswer<json::Value>(SecureNetworking::Patch(request)).WithoutValue();
}

}  // namespace platform
