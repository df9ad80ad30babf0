/*
 * Downloads the rules through a replaceable `Ask` function and hands them, parsed, to OnRules. The
 * two factories build such functions for different services. GetRules starts Download unless one
 * is running; Download repeats unanswered or failed requests with growing waits, and Pause and
 * Resume hold back and release those repeats through `_pause` and `_nextAttempt`.
 */
#include "platform/rules/rules_api.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "foundation/network/secure_networking.h"
#include "foundation/security/crypto.h"
#include "platform/popups/live_ops_log.h"
#include "platform/popups/platform_requests.h"

namespace platform {

RulesApi::Ask RulesApi::ServiceOfGame(const std::string& address, const std::string& apiToken,
                                      const std::string& bundleId, const std::string& playerId) {
  if (apiToken.empty()) return nullptr;
  // The request is built once and sent unchanged on every attempt, unlike ServiceOfPlatform, which
  // reads the tenant, the account and the parameters anew each time.
  return [request = foundation::SecureNetworking::Request{
              .url = address,
              .path = "api/v1/bundles/" + bundleId + "/rules",
              .queryParameters = http::Headers{{"player_id", playerId}},
              .headers = {{"Authorization", "Bearer " + foundation::ToBase64(apiToken)}},
              .timeout = 5}] { return foundation::SecureNetworking::Get(request); };
}

RulesApi::Ask RulesApi::ServiceOfPlatform(std::shared_ptr<IPlatformNetworking> networking,
                                          std::string address,
                                          std::shared_ptr<const Identification> identification,
                                          std::function<NameValues()> parameters) {
  if (!address.ends_with('/')) address += '/';
  return [networking = std::move(networking), address = std::move(address),
          identification = std::move(identification), parameters = std::move(parameters)] {
    NetworkRequest request{.Method = HTTPMethod::Get,
                           .Url = address + "api/v1/tenants/" + identification->TenantId() + "/rules",
                           .QueryParameters = {{"player_id", identification->Player.AccountId}},
                           .Options = PlatformNetworkingOptions{.ExponentialBackoffMaxAttempts = 1}};
    if (parameters)
      for (auto& parameter : parameters()) request.QueryParameters.push_back(std::move(parameter));
    return AskPlatform(networking, std::move(request));
  };
}

void RulesApi::GetRules() {
  if (!std::exchange(_isDownloading, true)) Download().Forget();
}

void RulesApi::Pause() {
  if (_pause) return;
  _pause.emplace();
  _nextAttempt.Cancel();
}

void RulesApi::Resume() {
  // Taken out before it completes, because Download, once it continues, tests `_pause` again. The
  // new cancel source and the short wait must be ready by then too.
  const auto pause = std::exchange(_pause, std::nullopt);
  if (!pause) return;
  _nextAttempt = core::CancelSource();
  _wait = 1;
  pause->Complete();
}

core::Task<> RulesApi::Download() {
  http::Response response = co_await _ask();
  // Statuses below 200 and from 500 up are retried after 1, 2, 4, 8, 16 and then 30 seconds at
  // most; the rest are final.
  for (_wait = 1; response.status < 200 || response.status >= 500; _wait = std::min(_wait * 2, 30.)) {
    LiveOpsLog::Warning("The rules' service answers {status}: {reason}", {response.status, response.error});
    core::Task<> waiting;
    // A pause cancels the delay, which ends the wait early with `_pause` set. The loop then waits
    // for Resume and starts a fresh delay of one second.
    do {
      if (_pause) co_await _pause->GetTask();
      waiting = core::Delay(_wait, _nextAttempt.Token());
      co_await waiting.Ended();
    } while (_pause);
    waiting.Get();  // throws when the program ends
    response = co_await _ask();
  }
  if (!response.IsSuccess()) {
    const std::string reason =
        "failed to get liveops remote action rules; status code: " + std::to_string(response.status);
    OnFailure(ApiError(response.status, reason));
    co_return;  // _isDownloading stays set, so that no more requests follow
  }
  // Cleared before the handlers run, so that they can call GetRules again.
  _isDownloading = false;
  try {
    OnRules(json::Read<ApiConfig>(json::Parse(response.body, "rules")));
  } catch (const std::exception& error) {
    OnFailure(ApiError(response.status, "exception occurred when parsing and processing response data",
                       error.what()));
  }
}

}  // namespace platform
