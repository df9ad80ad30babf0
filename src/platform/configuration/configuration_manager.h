#pragma once

#include "engine/device/network.h"
#include "platform/api/config_scope.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"
#include "platform/api/platform_threading.h"
#include "platform/api/service_options.h"

namespace device {
class ISecretStore;
}

namespace platform {

class DeepLinkService;
class PlatformSingular;

// Loads named parts ("scopes") of the game's remote configuration. The service's answers are kept on this
// device, encrypted, for when the service can't be reached. Scopes that neither has may come with the game. A
// fetch fails only if it finds no scope at all.
class ConfigurationManager final : public core::Object {
 public:
  using Names = std::vector<std::string>;

  struct Services {
    std::shared_ptr<IPlatformNetworking> networking;
    std::shared_ptr<const Identification> identification;
    std::shared_ptr<const DeviceRecord> device;
    std::shared_ptr<const PlatformSingular> singular;  // may be null
    std::shared_ptr<const DeepLinkService> deepLink;   // may be null
    std::shared_ptr<PlatformThreading> threading;
    std::shared_ptr<device::ISecretStore> cache;
    std::function<device::Network()> network = [] { return device::NetworkTo("platform"); };
  };
  ConfigurationManager(ConfigurationOptions options, Services services, IPlatformTelemetry& telemetry,
                       std::shared_ptr<IPlatformLogger> logger);

  void Initialize();  // fetches the default scope, unless the options say otherwise

  // Asks the service. What it doesn't have comes from this device, or from the files that came with the game.
  core::Task<Result<Scopes>> FetchScopes(Names names, GetScopesArguments arguments = {});
  core::Task<Result<Scopes>> FetchScopes(Names names, ConfigSource source,
                                         GetScopesArguments arguments = {}) {
    return Fetch({source}, std::move(names), std::move(arguments));
  }

  // These ask only the service. Get returns what they have fetched. An empty name means the default scope.
  core::Task<Result<>> FetchManyFromRemote(Names names, NameValues appFilters = {});
  template <class T>
  core::Task<Result<T>> FetchFromRemote(std::string name = {}, NameValues appFilters = {}) {
    const Names names{NameOrDefault(name)};
    const Result<> result = co_await FetchManyFromRemote(names, appFilters);
    if (!result.IsSuccessful()) co_return Result<T>::Error(result.Exception());
    co_return ConfigScope{names[0], _fetched.at(names[0])}.template Parse<T>();
  }

  // Returns the scope that one of the two methods above has fetched, or `otherwise` if it is missing or
  // unreadable.
  template <class T>
  T Get(T otherwise, const std::string& name = {}) const {
    const auto scope = _fetched.find(NameOrDefault(name));
    if (scope != _fetched.end()) try {
        return json::Read<T>(scope->second, json::Lenient, scope->first);
      } catch (const std::exception& error) {
        _logger->LogError(error, "Failed to deserialize cached configuration of scope '" + scope->first +
                                     "'. Returning default config.");
      }
    return otherwise;
  }

  core::Task<> CleanDiskCache();  // for this player

 private:
  using Response = PlatformNetworkResponse<json::Value>;
  struct Found {
    std::map<std::string, ConfigScope> scopes;
    std::string errors;  // one per line
  };

  core::Task<Result<Scopes>> Fetch(std::vector<ConfigSource> sources, Names names,
                                   GetScopesArguments arguments);
  core::Task<Response> AskService(const Names& names, const GetScopesArguments& arguments) const;
  void ReadAnswer(const Response& response, const Names& names, Found& found) const;
  void ReadCache(const Names& names, Found& found) const;
  void ReadShipped(const Names& names, Found& found) const;
  void WriteCache(const Found& found) const;
  void CountSources(const Found& found, size_t requested) const;
  void AddError(Found& found, const std::string& type, const std::string& message, const std::string& scope,
                ConfigSource source) const;
  std::string CacheName(const std::string& scope) const;
  std::string NameOrDefault(const std::string& name) const;
  NameValues Filters(const Names& names, const GetScopesArguments& arguments) const;

  const ConfigurationOptions _options;
  const Services _services;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::shared_ptr<ICounter> _successes, _errors, _fallbacks, _failures;
  std::map<std::string, json::Value> _fetched;  // scopes for Get
};

}  // namespace platform
