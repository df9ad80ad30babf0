/*
 * Builds the URLs and requests for the chat's web services and judges their answers.
 */
#include "platform/chat/chat_requests.h"

#include "engine/core/text.h"
#include "engine/http/url.h"
#include "platform/service_url.h"

namespace platform {

std::string ChatServiceUrl(const std::string& custom, const std::string& host) {
  if (custom.empty()) return ServiceUrl(host);
  // A match at position 0 is a prefix, in any letter case. A bare host name gets https.
  const bool hasScheme =
      core::FindIgnoringCase(custom, "http://") == 0 || core::FindIgnoringCase(custom, "https://") == 0;
  return hasScheme ? custom : "https://" + custom;
}

NetworkRequest ChatUserRequest(const std::string& baseUrl, const std::string& gameId,
                               const std::string& playerId, const std::string& operation,
                               const json::Value& body) {
  // The ids are encoded so that each stays one path segment: "a/b" becomes "a%2Fb". `operation`
  // goes in as it is, so it must be a plain route word.
  return {.Method = HTTPMethod::Put,
          .Url = baseUrl + "/api/v1/game/" + http::PercentEncoded(gameId) + "/player/" +
                 http::PercentEncoded(playerId) + "/" + operation,
          .Body = json::Write(body)};
}

std::string ReasonOf(const NetworkResponse& response) {
  if (response.Error && !response.Error->Message.empty()) return response.Error->Message;
  return "HTTP " + std::to_string(response.StatusCode);
}

// Without an Error, 404 and 503 count as failures, but 302 doesn't.
bool HasFailed(const NetworkResponse& response) {
  return response.Error || (response.StatusCode >= 400 && response.StatusCode < 600);
}

}  // namespace platform
