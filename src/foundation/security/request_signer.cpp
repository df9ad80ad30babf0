#include "foundation/security/request_signer.h"

#include "engine/core/error.h"
#include "engine/http/url.h"
#include "foundation/security/crypto.h"

namespace foundation {

static std::string LowerHex(std::span<const uint8_t> bytes) {
  std::string text = ToHex(bytes);
  std::ranges::transform(text, text.begin(), [](uint8_t c) { return std::tolower(c); });
  return text;
}

static std::string Hmac(std::string_view key, std::string_view text) {
  const auto digest = HmacSha256(key, text);
  return {digest.begin(), digest.end()};
}

RequestSigner::RequestSigner(std::string accessKey, std::string secretKey, std::string region,
                             std::string service)
    : _accessKey(std::move(accessKey)),
      _secretKey(std::move(secretKey)),
      _region(std::move(region)),
      _service(std::move(service)) {
  if (_accessKey.empty() || _secretKey.empty())
    throw core::Argument("requests can't be signed without a key");
}

std::string RequestSigner::HashOf(std::string_view content) { return LowerHex(Sha256(content)); }

std::string RequestSigner::SignedHeaders(const Request& request) {
  std::string names;
  for (const auto& [name, value] : request.headers) names += (names.empty() ? "" : ";") + name;
  return names;
}

std::string RequestSigner::Scope(const std::string& time) const {
  return time.substr(0, 8) + "/" + _region + "/" + _service + "/aws4_request";
}

std::string RequestSigner::Credential(const std::string& time) const {
  return _accessKey + "/" + Scope(time);
}

std::string RequestSigner::Signature(const Request& request, const std::string& time) const {
  std::string canonical = request.method + "\n" + http::PercentEncoded(request.path, "/") + "\n";
  std::string query;
  for (const auto& [name, value] : request.query)
    query += (query.empty() ? "" : "&") + http::PercentEncoded(name) + "=" + http::PercentEncoded(value);
  canonical += query + "\n";
  for (const auto& [name, value] : request.headers) canonical += name + ":" + value + "\n";
  canonical += "\n" + SignedHeaders(request) + "\n" + request.contentHash;

  std::string key = Hmac("AWS4" + _secretKey, time.substr(0, 8));
  for (const std::string_view part :
       {std::string_view(_region), std::string_view(_service), std::string_view("aws4_request")})
    key = Hmac(key, part);
  const std::string text = "AWS4-HMAC-SHA256\n" + time + "\n" + Scope(time) + "\n" + HashOf(canonical);
  return LowerHex(HmacSha256(key, text));
}

std::string RequestSigner::Authorization(const Request& request, const std::string& time) const {
  return "AWS4-HMAC-SHA256 Credential=" + Credential(time) + ",SignedHeaders=" + SignedHeaders(request) +
         ",Signature=" + Signature(request, time);
}

std::map<std::string, std::string> RequestSigner::Presign(Request request, const std::string& time,
                                                          int32_t seconds) const {
  request.contentHash = "UNSIGNED-PAYLOAD";
  request.query["X-Amz-Algorithm"] = "AWS4-HMAC-SHA256";
  request.query["X-Amz-Credential"] = Credential(time);
  request.query["X-Amz-Date"] = time;
  request.query["X-Amz-Expires"] = std::to_string(seconds);
  request.query["X-Amz-SignedHeaders"] = SignedHeaders(request);
  request.query["X-Amz-Signature"] = Signature(request, time);
  return request.query;
}

}  // namespace foundation
