#pragma once

#include "platform/api/config_scope.h"
#include "platform/api/device_record.h"
#include "platform/api/identification.h"
#include "platform/api/platform_networking.h"
#include "platform/api/platform_telemetry.h"
#include "platform/api/platform_threading.h"
#include "platform/api/service_options.h"

namespace device {
class ISecretStore;
}

namespace platform {

class PlatformSingular;

// Named parts ("scopes") of the game's remote configuration. What the service answers is kept on this device,
// encrypted, for when it can't be reached. A fetch fails only when no scope at all was found.
class ConfigurationManager final : public core::Object {
 public:
  using Names = std::vector<std::string>;

  struct Services {
    std::shared_ptr<IPlatformNetworking> networking;
    std::shared_ptr<const Identification> identification;
    std::shared_ptr<const DeviceRecord> device;
    std::shared_ptr<const PlatformSingular> singular;  // may be null
    std::shared_ptr<PlatformThreading> threading;
    std::shared_ptr<device::ISecretStore> cache;
  };
  ConfigurationManager(ConfigurationOptions options, Services services, IPlatformTelemetry& telemetry,
                       std::shared_ptr<IPlatformLogger> logger);

  void Initialize();  // may fetch at once, as the options want it

  // From the service, and what it doesn't have from this device.
  core::Task<Result<Scopes>> FetchScopes(Names names, GetScopesArguments arguments = {}) {
    return Fetch({ConfigSource::Remote, ConfigSource::DiskCache}, std::move(names), std::move(arguments));
  }
  core::Task<Result<Scopes>> FetchScopes(Names names, ConfigSource source,
                                         GetScopesArguments arguments = {}) {
    return Fetch({source}, std::move(names), std::move(arguments));
  }

 private:
  using Response = PlatformNetworkResponse<json::Value>;
  struct Found {
    std::map<std::string, ConfigScope> scopes;
    std::string errors;  // a line each
  };

  core::Task<Result<Scopes>> Fetch(std::vector<ConfigSource> sources, Names names,
                                   GetScopesArguments arguments);
  core::Task<Response> AskService(const Names& names, const GetScopesArguments& arguments) const;
  void ReadAnswer(const Response& response, const Names& names, Found& found) const;
  void ReadCache(const Names& names, Found& found) const;
  void WriteCache(const Found& found) const;
  void CountSources(const Found& found, size_t requested) const;
  void AddError(Found& found, const std::string& type, const std::string& message, const std::string& scope,
                ConfigSource source) const;
  std::string CacheName(const std::string& scope) const;
  NameValues Filters(const Names& names, const GetScopesArguments& arguments) const;

  const ConfigurationOptions _options;
  const Services _services;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::shared_ptr<ICounter> _successes, _errors, _fallbacks, _failures;
};

}  // namespace platform
