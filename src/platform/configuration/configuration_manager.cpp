#include "platform/configuration/configuration_manager.h"

#include "engine/core/delay.h"
#include "engine/core/files.h"
#include "engine/device/secret_store.h"
#include "platform/analytics/platform_singular.h"
#include "platform/configuration/configuration_api_exception.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/links/deep_link_service.h"
#include "platform/service_url.h"

namespace platform {

static constexpr const char* AnyScope = "UnspecifiedScope";

ConfigurationManager::ConfigurationManager(ConfigurationOptions options, Services services,
                                           IPlatformTelemetry& telemetry,
                                           std::shared_ptr<IPlatformLogger> logger)
    : _options(std::move(options)), _services(std::move(services)), _logger(std::move(logger)) {
  _logger->WithPrefix("[Configuration]");
  IPlatformMetrics* const metrics = telemetry.Metrics();
  if (!metrics) return;
  const auto counter = [&](const std::string& name, const std::string& description) {
    return metrics->CreateCounter("orvane.platform.sdk.configuration.manager." + name,
                                  "Configuration Manager SDK Counter: " + description);
  };
  _successes = counter("success", "fetch scopes successfully");
  _errors = counter("error", "fetch scopes unsuccessfully");
  _fallbacks = counter("fallback", "fetch scopes successfully using a fallback configuration provider");
  _failures = counter("failure", "internal errors by type");
}

void ConfigurationManager::Initialize() {
  const auto tell = [initialized = _options.Initialized](const Result<>& result) {
    if (initialized) initialized(result);
  };
  if (_options.DisableFetchOnInit) return tell(Result<>::Success());
  FetchManyFromRemote({}).Then(this, [tell](const core::Task<Result<>>& fetch) {
    if (!fetch.IsCancelled()) tell(fetch.Get());
  });
}

std::string ConfigurationManager::NameOrDefault(const std::string& name) const {
  if (!name.empty()) return name;
  return _options.DefaultScope.empty() ? "client-config" : _options.DefaultScope;
}

core::Task<Result<Scopes>> ConfigurationManager::FetchScopes(Names names, GetScopesArguments arguments) {
  std::vector sources{ConfigSource::Remote, ConfigSource::DiskCache};
  if (!_options.ShippedScopes.empty()) sources.push_back(ConfigSource::UnityJsonFiles);
  return Fetch(std::move(sources), std::move(names), std::move(arguments));
}

core::Task<Result<>> ConfigurationManager::FetchManyFromRemote(Names names, NameValues appFilters) {
  if (names.empty()) names.push_back(NameOrDefault({}));
  GetScopesArguments arguments;
  arguments.AppFilters = std::move(appFilters);
  arguments.SaveInDiskDisabled = true;
  const Result<Scopes> scopes =
      co_await FetchScopes(std::move(names), ConfigSource::Remote, std::move(arguments));
  if (!scopes.IsSuccessful()) {
    _logger->LogWarning(*scopes.Exception(), "The configuration can't be fetched");
    co_return Result<>::Error(scopes.Exception());
  }
  for (const std::string& name : scopes.Value().ScopesFound())
    _fetched[name] = scopes.Value().GetConfigScope(name)->RawScope;
  co_return Result<>::Success();
}

core::Task<Result<Scopes>> ConfigurationManager::Fetch(std::vector<ConfigSource> sources, Names names,
                                                       GetScopesArguments arguments) {
  if (sources.front() == ConfigSource::UnityJsonFiles && _options.ShippedScopes.empty()) {
    _logger->LogError("Provider not found", {}, {{"config_source", core::Name(sources.front())}});
    co_return Result<Scopes>::Error(core::Error("[ProviderNotFound:'Provider UnityJsonFiles not found']"));
  }
  if (names.empty()) {
    _logger->LogError("Scopes Cannot be null or empty");
    co_return Result<Scopes>::Error(core::Error("[InvalidScopeArgument:'Scopes Cannot be null or empty']"));
  }
  Found found;
  for (const ConfigSource source : sources) {
    Names missing;
    for (const std::string& name : names)
      if (!core::IsBlank(name) && !found.scopes.contains(name)) missing.push_back(name);
    if (missing.empty()) break;
    switch (source) {
      case ConfigSource::Remote:
        if (_services.network() == device::Network::None) {
          AddError(found, "InternetNotReachable", "Internet not reachable", AnyScope, source);
        } else {
          const Response response = co_await AskService(missing, arguments);
          ReadAnswer(response, missing, found);
        }
        break;
      case ConfigSource::DiskCache: ReadCache(missing, found); break;
      case ConfigSource::UnityJsonFiles: ReadShipped(missing, found); break;
    }
  }
  if (sources.front() == ConfigSource::Remote) CountSources(found, names.size());
  if (!arguments.SaveInDiskDisabled) WriteCache(found);
  if (!found.scopes.empty()) co_return Result<Scopes>(Scopes(std::move(found.scopes)));
  co_return Result<Scopes>::Error(core::Error(found.errors.empty() ? "no scopes" : found.errors));
}

void ConfigurationManager::AddError(Found& found, const std::string& type, const std::string& message,
                                    const std::string& scope, ConfigSource source) const {
  found.errors += (found.errors.empty() ? "[" : "\n[") + type + ":'" + message + "']";
  if (_failures)
    _failures->Add(1,
                   {{"error_type", type}, {"scope", scope}, {"provider", std::string(core::Name(source))}});
}

void ConfigurationManager::CountSources(const Found& found, size_t requested) const {
  if (!_successes) return;
  std::set<ConfigSource> others;
  size_t fromService = 0;
  for (const auto& [name, scope] : found.scopes)
    scope.ConfigSource == ConfigSource::Remote ? void(++fromService)
                                               : void(others.insert(scope.ConfigSource));
  if (fromService == requested) return _successes->Add(1);
  _errors->Add(1);
  for (const ConfigSource source : others)
    _fallbacks->Add(1, {{"provider", std::string(core::Name(source))}});
}

NameValues ConfigurationManager::Filters(const Names& names, const GetScopesArguments& arguments) const {
  const Identification& game = *_services.identification;
  const DeviceRecord& device = *_services.device;
  NameValues filters = {{"project", game.ProjectId},
                        {"environment", std::string(ToLowercaseString(game.Environment))},
                        {"tenantId", game.TenantId()},
                        {"playerId", game.Player.AccountId},
                        {"deviceModel", device.Model},
                        {"region", device.Region.CountryCode},
                        {"deviceLanguage", device.Region.LanguageCode},
                        {"gameVersion", game.GameVersion},
                        {"osVersion", device.System.Version},
                        {"buildNumber", game.GameBuildNumber},
                        {"sessionCount", std::to_string(game.SessionCount)},
                        {"activateDateTimestamp", std::to_string(game.FirstInstall.GameInstallTimestamp)},
                        {"fiu", game.DeviceId()},
                        {"platformType", "PLATFORM_TYPE_DEVICE"},
                        {"systemMemorySize", std::to_string(device.System.TotalMemorySize)},
                        {"gpuName", device.System.GPUName},
                        {"platform", "android"}};
  const auto& singular = _services.singular;
  const auto install = _services.deepLink ? _services.deepLink->InstallAttribution() : std::nullopt;
  if (singular || install) {  // the deep link service's values take precedence
    const auto add = [&](const char* name, const std::string& known, auto value) {
      filters.emplace_back(name, known.empty() && singular ? std::invoke(value, *singular) : known);
    };
    const DeepLinkInstallAttribution known = install.value_or(DeepLinkInstallAttribution());
    add("attributionSource", known.Network, &PlatformSingular::AttributionSource);
    add("attributionCampaign", known.TrackerCampaignName, &PlatformSingular::AttributionCampaignName);
    add("attributionCampaignId", known.TrackerCampaignId, &PlatformSingular::AttributionCampaignId);
    add("attributionCreative", "", &PlatformSingular::AttributionCreative);
  }
  core::OrderedMap<std::string, std::string> own;  // values of the same name are joined
  for (const auto& [name, value] : arguments.AppFilters) {
    const bool isFirst = !own.contains(name);
    own[name] += (isFirst ? "" : ",") + value;
  }
  for (const auto& [name, value] : own) {
    const auto same = std::ranges::find(filters, name, &NameValues::value_type::first);
    same == filters.end() ? void(filters.emplace_back(name, value)) : void(same->second = value);
  }
  for (const std::string& name : names) filters.emplace_back("configurationScopes", name);
  return filters;
}

core::Task<ConfigurationManager::Response> ConfigurationManager::AskService(
    const Names& names, const GetScopesArguments& arguments) const {
  const core::CompletionSource<Response> answer;
  answer.CancelWith(arguments.CancellationToken);
  NetworkRequest request{.Method = HTTPMethod::Get,
                         .Url = ServiceUrl(PlatformServiceHosts().ConfigurationHost) + "/v1/configurations"};
  request.QueryParameters = Filters(names, arguments);
  try {
    _services.networking->SendRequest<json::Value>(
        std::move(request), [answer](const Response& response) { answer.Complete(response); });
  } catch (const std::exception& error) {
    Response none;
    none.Error = NetworkResponseError{error.what()};
    answer.Complete(none);
  }

  // After the timeout, the request itself goes on with its repetitions, but nobody waits for it any more.
  const double seconds = arguments.TimeoutInSeconds.value_or(0) > 0 ? *arguments.TimeoutInSeconds
                                                                    : _options.DefaultTimeoutInSeconds;
  core::Delay(seconds).Then([answer] {
    Response late;
    late.StatusCode = static_cast<int32_t>(NetworkError::Timeout);
    late.Error = NetworkResponseError{"The service didn't answer in time"};
    answer.Complete(late);
  });
  return answer.GetTask();
}

void ConfigurationManager::ReadAnswer(const Response& response, const Names& names, Found& found) const {
  constexpr auto remote = ConfigSource::Remote;
  const auto fail = [&](const std::string& type, const std::string& message) {
    AddError(found, type, message, names.size() == 1 ? names.front() : AnyScope, remote);
  };
  if (response.StatusCode == static_cast<int32_t>(NetworkError::Timeout))
    return fail("TimeoutException", response.Error->Message);
  if (response.Error && response.RawData.empty())
    return fail("InternetNotReachable",
                "Request failed. Exception: No RawData available, probably internet isn't reachable: " +
                    response.Error->Message);
  if (response.Error)
    return fail("RemoteRequestFailed",
                "Request failed. Exception: " +
                    ConfigurationApiException::FromPlatformNetworkResponse(response).ToString());
  if (response.DeserializationException)
    return fail("DeserializationFailedOnRemote",
                std::string("Deserialization failed: ") + response.DeserializationException->what());
  const json::Value configurations =
      response.Data.IsObject() ? response.Data["configurations"] : json::Value();
  if (!configurations.IsObject())
    return fail("RemoteBadResponse", "No configurations were found on getConfigurations response.");
  for (const std::string& name : names) {
    if (const json::Value* const scope = configurations.Find(name); scope && scope->IsObject())
      found.scopes[name] = {name, *scope, remote, core::DateTime::Now().UnixSeconds()};
    else
      AddError(found, "ScopeNotFoundOnRemote",
               "Scope not found on getConfigurations response: '" + name + "'", name, remote);
  }
}

std::string ConfigurationManager::CacheName(const std::string& scope) const {
  const Identification& game = *_services.identification;
  return "configuration " + std::string(ToLowercaseString(game.Environment)) + " " + game.Player.AccountId +
         " " + scope;
}

void ConfigurationManager::ReadCache(const Names& names, Found& found) const {
  constexpr auto cache = ConfigSource::DiskCache;
  for (const std::string& name : names) try {
      const auto stored = _services.cache->Get(CacheName(name));
      if (!stored) {
        if (_services.cache->Contains(CacheName(name))) throw core::Format("it is damaged");
        AddError(found, "FileNotFound", "File not found. FileName:" + name, name, cache);
        continue;
      }
      const json::Value content = json::Parse(*stored);
      if (content["version"].Text() == _services.identification->GameVersion) {
        found.scopes[name] = {name, content["rawScope"], cache, core::DateTime::Now().UnixSeconds()};
        continue;
      }
      AddError(found, "GameVersionDoesNotMatch",
               "Scope '" + name + "' found but the game version does not match. To be deleted.", name, cache);
      _services.cache->Delete(CacheName(name));
    } catch (const std::exception& error) {
      AddError(found, "DeserializationFailedOnDiskCache",
               "Scope '" + name + "' deserialization Failed. Exception: " + error.what(), name, cache);
    }
}

void ConfigurationManager::ReadShipped(const Names& names, Found& found) const {
  constexpr auto shipped = ConfigSource::UnityJsonFiles;
  for (const std::string& name : names) try {
      const std::string file = name + ".json";
      if (const auto text = core::ReadFile(_options.ShippedScopes / file))
        found.scopes[name] = {name, json::Parse(*text, file), shipped, core::DateTime::Now().UnixSeconds()};
      else
        AddError(found, "FileNotFound", "File not found. FileName:" + file, name, shipped);
    } catch (const std::exception& error) {
      AddError(found, "DeserializationFailedOnUnityJsonFile",
               "Scope '" + name + "' deserialization Failed. Exception: " + error.what(), name, shipped);
    }
}

core::Task<> ConfigurationManager::CleanDiskCache() {
  return _services.threading->Dispatch(
      [cache = _services.cache, names = CacheName({}), logger = _logger] {
        cache->DeleteAll(names);
        logger->LogInfo("Disk Cache Cleaned");
      },
      {ThreadType::Background});
}

void ConfigurationManager::WriteCache(const Found& found) const {
  for (const auto& [name, scope] : found.scopes) {
    if (scope.ConfigSource != ConfigSource::Remote) continue;
    const json::Value content =
        json::Object({{"rawScope", scope.RawScope}, {"version", _services.identification->GameVersion}});
    const DispatchOptions onWorker{ThreadType::Background};
    _services.threading
        ->Dispatch([cache = _services.cache, key = CacheName(name),
                    text = json::Write(content)] { cache->Set(key, text); },
                   onWorker)
        .Forget();
  }
}

}  // namespace platform
