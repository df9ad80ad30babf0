/*
 * Builds requests for JSON services and sends them through Transport. Get, Post and Patch differ
 * only in the method they pass to CreateRequest, which joins address and path, adds the query and
 * then sets the headers. Before sending, each of the three touches the trusted clock.
 */
#include "foundation/network/secure_networking.h"

#include "engine/core/text.h"
#include "engine/http/url.h"
#include "foundation/security/crypto.h"
#include "foundation/time/trusted_clock.h"

namespace foundation {

// "/a/b/" becomes "a/b", but a path without a leading slash is kept as it is, even with a slash at
// its end.
static std::string PathOf(std::string_view path) {
  if (!path.starts_with('/')) return std::string(path);
  const size_t first = path.find_first_not_of('/');
  if (first == path.npos) return "";
  return std::string(path.substr(first, path.find_last_not_of('/') - first + 1));
}

// Replaces a header of the same name in any letter case, so that it isn't sent twice.
static void SetHeader(http::Headers& headers, const std::string& name, const std::string& value) {
  const auto old = std::ranges::find_if(
      headers, [&](const auto& header) { return core::EqualsIgnoringCase(header.first, name); });
  if (old == headers.end())
    headers.emplace_back(name, value);
  else
    old->second = value;
}

http::Request SecureNetworking::CreateRequest(const Request& from, std::string method) {
  http::Request request;
  request.method = std::move(method);
  request.url = from.url + (from.url.ends_with('/') ? "" : "/") + PathOf(from.path);
  if (from.queryParameters) {
    char separator = '?';
    for (const auto& [name, value] : *from.queryParameters) {
      // Parameters without a value are left out: a=1, an empty b and c=2 give "?a=1&c=2".
      if (value.empty()) continue;
      request.url +=
          std::exchange(separator, '&') + http::PercentEncoded(name) + "=" + http::PercentEncoded(value);
    }
    // If no parameter was written, the address still ends with a question mark. Without
    // queryParameters it has none.
    if (separator == '?') request.url += separator;
  }
  SetHeader(request.headers, "Content-Type", "application/json; charset=UTF-8");
  if (!from.login.empty() && !from.password.empty())
    SetHeader(request.headers, "Authorization", "Basic " + ToBase64(from.login + ":" + from.password));
  // Set last, so the caller's headers win over the two above.
  for (const auto& [name, value] : from.headers) SetHeader(request.headers, name, value);
  request.body = from.content;
  request.timeout = from.timeout;
  request.patience = 60;
  return request;
}

core::Task<http::Response> SecureNetworking::Get(const Request& request) {
  SafeDateTime::Clock();
  return Transport(CreateRequest(request, "GET"));
}

core::Task<http::Response> SecureNetworking::Post(const Request& request) {
  SafeDateTime::Clock();
  return Transport(CreateRequest(request, "POST"));
}

core::Task<http::Response> SecureNetworking::Patch(const Request& request) {
  SafeDateTime::Clock();
  return Transport(CreateRequest(request, "PATCH"));
}

bool SecureNetworking::IsSuccess(const http::Response& response) {
  // An answer with status 304 has no body, so callers must still have the earlier content.
  return response.IsSuccess() || response.status == 304;
}

}  // namespace foundation
