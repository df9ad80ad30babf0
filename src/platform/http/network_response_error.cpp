#include "platform/http/network_response_error.h"

#include "engine/core/utf8.h"
#include "engine/http/http_client.h"

namespace platform {

static std::string MessageIn(const std::string& body, IPlatformLogger& logger) {
  try {
    const json::Value error = json::Parse(body);
    if (!error.IsObject()) throw core::Format("it is no object");
    const json::Value& message = error["message"];
    return message.IsText() ? message.Text() : "";
  } catch (const std::exception& error) {
    logger.LogDebug("Failed to parse Platform service error body as JSON: {0}", {error.what()});
    return {};
  }
}

static std::string Shortened(const std::string& text) {
  constexpr size_t Most = 256;
  const std::string_view start = core::utf8::Prefix(text, Most);
  return start.size() == text.size() ? text : std::string(start) + "…";
}

NetworkResponseError BuildNetworkResponseError(const http::Response& response, bool isPlatformHost,
                                               IPlatformLogger& logger) {
  if (response.isTimeout) return {"Request timeout"};
  if (!response.HasAnswer()) return {response.error.empty() ? "Network error" : response.error};
  const std::string status = "HTTP " + std::to_string(response.status) + ": ";
  if (response.body.empty() || !core::utf8::IsValid(response.body)) return {status + "ProtocolError"};
  const std::string message = isPlatformHost ? MessageIn(response.body, logger) : "";
  return {message.empty() ? status + Shortened(response.body) : message};
}

}  // namespace platform
