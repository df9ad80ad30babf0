#include "platform/http/platform_networking.h"

#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/http/http_client.h"
#include "engine/http/url.h"
#include "platform/api/histogram_timer.h"
#include "platform/api/player_headers.h"
#include "platform/http/network_response_error.h"

namespace platform {

namespace {

constexpr const char* SDKVersionHeader = "Orvane-Platform-SDK-Version";
constexpr const char* BundleIdHeader = "Orvane-Platform-Bundle-Id";
constexpr const char* TenantIdHeader = "Orvane-Platform-Tenant-Id";
constexpr const char* RuntimePlatformHeader = "Orvane-Platform-Runtime-Platform";

bool IsPlatformHeader(std::string_view name) {
  const auto names = {SDKVersionHeader, BundleIdHeader,        TenantIdHeader,
                      PlayerIdHeader,   RuntimePlatformHeader, PlayerTokenHeader};
  return std::ranges::find(names, name) != names.end();
}

void SetHeader(NameValues& headers, const std::string& name, const std::string& value) {
  const auto known = std::ranges::find_if(
      headers, [&](const auto& header) { return core::EqualsIgnoringCase(header.first, name); });
  if (known == headers.end())
    headers.emplace_back(name, value);
  else
    *known = {name, value};
}

// Joins the values of each name.
core::OrderedMap<std::string, std::string> Joined(const NameValues& values, const char* separator) {
  core::OrderedMap<std::string, std::string> joined;
  for (const auto& [name, value] : values) {
    const auto [known, isNew] = joined.try_emplace(name, value);
    if (!isNew) known->second += separator + value;
  }
  return joined;
}

// Adds the names in reverse order.
void AddToQuery(http::Url& url, const NameValues& parameters) {
  const auto joined = Joined(parameters, ", ");
  for (size_t i = joined.size(); i-- > 0;) url.AddToQuery(joined.AtIndex(i).first, joined.AtIndex(i).second);
}

// For the log: without the values of parameters that sound like credentials.
std::string WithoutSecrets(const std::string& url) {
  const size_t query = url.find('?') + 1;
  if (query == 0) return url;
  std::vector<std::string> parameters;
  for (const std::string_view parameter : core::Split(std::string_view(url).substr(query), '&')) {
    const std::string name(parameter.substr(0, parameter.find('=')));
    const auto sounds = [lower = core::utf8::ToLower(name)](const char* word) {
      return lower.find(word) != lower.npos;
    };
    const auto words = {"token", "secret", "password", "signature", "key"};
    parameters.push_back(std::ranges::any_of(words, sounds) ? name + "=***" : std::string(parameter));
  }
  return url.substr(0, query) + core::Join(parameters, "&");
}

std::string WhyRefused(const NetworkRequest& request, const std::optional<http::Url>& url) {
  if (request.Method == HTTPMethod::Get && request.Body) return "GET method does not allow payload";
  if (request.Method == HTTPMethod::Unknown || core::Name(request.Method).empty())
    return "Invalid HTTP method";
  return url ? "" : "Invalid URL";
}

bool IsTransient(const http::Response& response) {
  return response.IsWorthRepeating() && !response.isTimeout;
}

std::string_view HowItEnded(const http::Response& response) {
  if (response.IsSuccess()) return "Request succeeded after {0}ms.";
  if (response.isTimeout) return "Request timed out after {0}ms. Will not retry.";
  if (response.status / 100 == 3) return "Request was redirected after {0}ms. Will not follow.";
  if (!IsTransient(response))
    return "Request failed with status code in the 400 range after {0}ms. Will not retry.";
  return "Reached maximum number of retry attempts after {0}ms. Will not retry.";
}

int64_t SecondsUntilRetry(const PlatformNetworkingOptions& options, int32_t attempt) {
  const int32_t most = options.MaxRetryIntervalInSeconds > 0 ? options.MaxRetryIntervalInSeconds : INT32_MAX;
  const double doubled = std::ldexp(std::max(0, options.ExponentialBackoffRetryIntervalInSeconds), attempt);
  return static_cast<int64_t>(std::min<double>(doubled, most));
}

const char* ToText(bool value) { return value ? "True" : "False"; }

}  // namespace

PlatformNetworking::PlatformNetworking(std::shared_ptr<PlatformThreading> threading,
                                       PlatformNetworkingOptions options, PlatformServiceHosts hosts)
    : _threading(std::move(threading)), _options(options), _hosts(std::move(hosts)) {
  UseTransport(nullptr);
}

void PlatformNetworking::UseTransport(Transport transport) {
  _transport = std::move(transport);
  if (!_transport) _transport = [](http::Request request) { return http::Send(std::move(request)); };
}

void PlatformNetworking::SetLogger(std::shared_ptr<IPlatformLogger> logger) {
  _logger = std::move(logger);
  _logger->WithPrefix("[Networking]");
}

void PlatformNetworking::SetTelemetry(IPlatformTelemetry& telemetry) {
  IPlatformMetrics* const metrics = telemetry.Metrics();
  if (_requestDuration || !metrics) return;
  _requestDuration =
      metrics->CreateHistogram("orvane.platform.sdk.networking.request_duration",
                               "the duration of the networking requests in milliseconds", "ms");
}

void PlatformNetworking::Initialize(const Identification& identification, const DeviceRecord& device) {
  SetPlatformHeaders({{SDKVersionHeader, identification.PlatformVersion},
                      {BundleIdHeader, identification.BundleId},
                      {TenantIdHeader, identification.TenantId()},
                      {PlayerIdHeader, identification.Player.AccountId},
                      {RuntimePlatformHeader, std::string(core::Name(device.System.Platform))}});
}

void PlatformNetworking::UpdatePlayer(const PlayerAccount& account) {
  SetPlatformHeaders({{PlayerIdHeader, account.Id}, {PlayerTokenHeader, account.SecurityToken}});
  _logger->LogInfo("Request headers {0} and {1} were updated.", {PlayerIdHeader, PlayerTokenHeader});
}

void PlatformNetworking::SetPlatformHeaders(const NameValues& headers) {
  const auto joined = Joined(headers, ",");
  for (const auto& [name, values] : joined) SetHeader(_platformHeaders, name, values);
  if (!_binding) return;
  json::Value native = json::Object();
  std::vector<std::string> names;
  for (const auto& [name, values] : joined) {
    const std::string& first = std::ranges::find(headers, name, &NameValues::value_type::first)->second;
    native.Set(name, first);
    names.push_back(name);
    if (first != values)
      _logger->LogWarning(
          "Header {0} contains multiple values, only the first one will be passed into the native layer.",
          {name});
  }
  try {
    _binding->SetPlatformHeadersFromJSON(json::Write(native));
  } catch (const std::exception& error) {
    _logger->LogWarning("Platform headers ({0}) could not be set on native layers. Error: {1}",
                        {core::Join(names, ", "), error.what()});
  }
}

void PlatformNetworking::RemovePlatformHeader(std::string_view name) {
  std::erase_if(_platformHeaders,
                [&](const auto& header) { return core::EqualsIgnoringCase(header.first, name); });
}

void PlatformNetworking::Send(NetworkRequest request, Target target, std::function<void()> done) {
  auto begin = [this, life = GetLife(), start = Clock::now(), request = std::move(request),
                target = std::move(target), done = std::move(done)]() mutable {
    if (life.IsAlive()) Perform(std::move(request), std::move(target), std::move(done), start).Forget();
  };
  _threading->Dispatch(std::move(begin)).Forget();
}

core::Task<> PlatformNetworking::Perform(NetworkRequest request, Target target, std::function<void()> done,
                                         Clock::time_point start) {
  const PlatformNetworkingOptions options = request.Options.value_or(_options);
  std::optional<http::Url> url = http::Url::Parse(request.Url);
  if (const std::string reason = WhyRefused(request, url); !reason.empty()) {
    target.response->StatusCode = static_cast<int32_t>(NetworkError::InternalError);
    target.response->Error = NetworkResponseError{reason};
    done();
    co_return;
  }
  AddToQuery(*url, request.QueryParameters);
  const std::string host = url->Host();

  for (int32_t attempt = 1;; ++attempt) {
    core::Guarded("A listener to requests", [&] { OnRequest(request); });
    const http::Request sent = BuildRequest(request, options, *url);
    const http::Response response = co_await Attempt(sent);
    const double duration = HistogramTimer::ElapsedMs(start);
    Measure(sent, host, response, duration);

    const bool willRetry = IsTransient(response) && attempt < options.ExponentialBackoffMaxAttempts;
    const int64_t pause = SecondsUntilRetry(options, attempt);
    _logger->LogDebug(
        willRetry ? "Request failed after {0}ms. Will retry after {1} seconds" : HowItEnded(response),
        {duration, pause},
        {{"method", sent.method},
         {"url", WithoutSecrets(sent.url)},
         {"status_code", std::to_string(response.status)},
         {"success", ToText(response.IsSuccess())},
         {"duration_ms", duration},
         {"current_attempt", attempt},
         {"max_attempts", options.ExponentialBackoffMaxAttempts}});
    if (!willRetry) {
      Read(response, host, target);
      done();  // this object may be gone now
      co_return;
    }
    co_await core::Delay(static_cast<double>(pause));
    start = Clock::now();
  }
}

// Turns exceptions of the transport into responses, so that callers always get an answer.
core::Task<http::Response> PlatformNetworking::Attempt(http::Request request) const {
  http::Response failure;
  try {
    co_return co_await _transport(std::move(request));
  } catch (const std::exception& error) {
    failure.error = error.what();
  }
  co_return failure;
}

http::Request PlatformNetworking::BuildRequest(const NetworkRequest& request,
                                               const PlatformNetworkingOptions& options,
                                               const http::Url& url) const {
  http::Request built;
  built.url = url.ToString(!options.NormalizeDefaultPort);
  built.method = core::utf8::ToUpper(core::Name(request.Method));
  built.body = request.Body.value_or("");
  built.timeout = options.RequestTimeoutInSeconds;
  built.headers = {{"Content-Type", "application/json; charset=UTF-8"}};

  const bool hasPlatformHeaders = options.EnablePlatformHeaders || _hosts.IsPlatformHost(url.Host());
  if (hasPlatformHeaders)
    for (const auto& [name, value] : _platformHeaders) SetHeader(built.headers, name, value);
  const bool mayOverride = hasPlatformHeaders && options.OverridePlatformHeaders;
  for (const auto& [name, value] : request.Headers) {
    if (mayOverride || !IsPlatformHeader(name))
      SetHeader(built.headers, name, value);
    else
      _logger->LogWarning("Platform default header '{0}' cannot be overwritten.", {name});
  }
  return built;
}

void PlatformNetworking::Measure(const http::Request& request, const std::string& host,
                                 const http::Response& response, double duration) const {
  // Requests that export metrics aren't measured, because each would cause the next one.
  if (!_requestDuration || _hosts.IsTelemetryHost(host)) return;
  try {
    _requestDuration->Observe(duration, {{"method", request.method},
                                         {"service_host", host},
                                         {"status_code", std::to_string(response.status)},
                                         {"success", ToText(response.IsSuccess())}});
  } catch (const std::exception& error) {
    _logger->LogWarning(error, "A request's duration could not be recorded.");
  }
}

void PlatformNetworking::Read(const http::Response& response, const std::string& host,
                              const Target& target) const {
  NetworkResponse& result = *target.response;
  result.RawData = response.body;
  result.StatusCode = response.isTimeout ? static_cast<int32_t>(NetworkError::Timeout) : response.status;
  if (!response.IsSuccess())
    result.Error = BuildNetworkResponseError(response, _hosts.IsPlatformHost(host), *_logger);
  try {
    target.read();
  } catch (const std::exception& error) {
    result.DeserializationException = MakeException(error);
    const std::string type = detail::TypeName(*target.type);
    _logger->LogWarning(error, "Failed to deserialize response as {0}; treating as a deserialization error.",
                        {type.substr(type.rfind('.', type.find('<')) + 1)});
  }
}

}  // namespace platform
