#pragma once

#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"
#include "platform/api/platform_threading.h"
#include "platform/api/player_account.h"
#include "platform/http/platform_service_hosts.h"

namespace http {
class Url;
struct Request;
struct Response;
}  // namespace http

namespace platform {

// A library that knows nothing of the game, and sends requests of its own to the platform's services.
class IPlatformNetworkingBinding {
 public:
  virtual ~IPlatformNetworkingBinding() = default;
  // Called with the headers that were just set, as a JSON object. Main thread.
  virtual void SetPlatformHeadersFromJSON(const std::string& headers) = 0;
};

// Sends the platform's requests. Those to its own services say who plays which game on which system. A
// request that fails for a reason that may pass is repeated, after pauses that double each time. Requests
// that still run when this object is destroyed end without an answer.
class PlatformNetworking final : public IPlatformNetworking, public core::Object {
 public:
  explicit PlatformNetworking(std::shared_ptr<PlatformThreading> threading,
                              PlatformNetworkingOptions options = {}, PlatformServiceHosts hosts = {});

  using Transport = std::function<core::Task<http::Response>(http::Request)>;
  void UseTransport(Transport transport);  // for all attempts from now on; null: http::Send again

  void SetLogger(std::shared_ptr<IPlatformLogger> logger);
  void SetTelemetry(IPlatformTelemetry& telemetry);  // records how long requests take from then on
  void SetBinding(std::shared_ptr<IPlatformNetworkingBinding> binding) { _binding = std::move(binding); }

  void Initialize(const Identification& identification, const DeviceRecord& device);
  void UpdatePlayer(const PlayerAccount& account);  // call when the current account has changed

  // The headers of requests to the platform's services. Letter case of names doesn't matter.
  const NameValues& GetPlatformHeaders() const { return _platformHeaders; }
  void SetPlatformHeader(const std::string& name, const std::string& value) {
    SetPlatformHeaders({{name, value}});
  }
  void SetPlatformHeaders(const NameValues& headers);
  void RemovePlatformHeader(std::string_view name);

  core::Event<const NetworkRequest&> OnRequest;  // before each attempt

 private:
  using Clock = std::chrono::steady_clock;

  void Send(NetworkRequest request, Target target, std::function<void()> done) override;
  core::Task<> Perform(NetworkRequest request, Target target, std::function<void()> done,
                       Clock::time_point start);
  core::Task<http::Response> Attempt(http::Request request) const;
  http::Request BuildRequest(const NetworkRequest& request, const PlatformNetworkingOptions& options,
                             const http::Url& url) const;
  void Measure(const http::Request& request, const std::string& host, const http::Response& response,
               double duration) const;
  void Read(const http::Response& response, const std::string& host, const Target& target) const;

  const std::shared_ptr<PlatformThreading> _threading;
  const PlatformNetworkingOptions _options;
  const PlatformServiceHosts _hosts;
  std::shared_ptr<IPlatformLogger> _logger = MakeNullPlatformLogger();
  std::shared_ptr<IHistogram> _requestDuration;
  std::shared_ptr<IPlatformNetworkingBinding> _binding;  // may be null
  Transport _transport;
  NameValues _platformHeaders;
};

}  // namespace platform
