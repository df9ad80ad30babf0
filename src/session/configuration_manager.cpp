#include "session/configuration_manager.h"

#include "engine/core/log.h"
#include "platform/configuration/configuration_manager.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"

namespace session {

using platform::ConfigSource;

static const std::vector<std::string> kScopes{ConfigurationManager::ClientScope};

// Only recorded, never thrown.
struct ClientConfigException final : core::Error {
  using core::Error::Error;
};

void ConfigurationManager::Report(const std::string& message,
                                  const core::OrderedMap<std::string, std::string>& properties) const {
  const ClientConfigException error("[Configuration] " + message);
  logging::Error(error.what());
  platform::ObservabilityToolsWrapper::RecordException(error, properties);
}

void ConfigurationManager::Initialize(std::shared_ptr<platform::IOrvanePlatform> platform) {
  if (!platform)
    return Report("'Initialize' called with a null Platform, client configs will stay on defaults");
  DetachPlatform();
  _platform = std::move(platform);
}

void ConfigurationManager::DetachPlatform() {
  _cts.Cancel();
  _cts = core::CancelSource();
  _platform = nullptr;
}

bool ConfigurationManager::ApplyScope(const platform::ConfigScope& scope) {
  if (IsLoaded() && scope.ConfigSource != ConfigSource::Remote) return false;
  const std::string source(core::Name(scope.ConfigSource));
  logging::Information("[Configuration] Received '{0}' from {1} with {2} keys",
                       {ClientScope, source, scope.RawScope.Size()});
  auto [config, failedFields] = configuration::ParseClientConfig(scope.RawScope, _config);
  if (!failedFields.empty())
    Report("ClientConfig fields failed to deserialize and kept their previous value",
           {{"origin", source},
            {"failedFields", core::Join(failedFields, ",")},
            {"failedCount", std::to_string(failedFields.size())}});
  _config = std::move(config);
  _lastAppliedSource = scope.ConfigSource;
  Changed();
  return true;
}

core::Task<bool> ConfigurationManager::TryLoadFromDiskCache(core::CancelToken token) {
  if (!IsInitialized() || IsLoaded()) co_return false;
  const core::CancelSource linked{_cts.Token(), token};
  platform::GetScopesArguments arguments{.CancellationToken = linked.Token()};
  try {
    const auto fetched =
        _platform->Configuration->FetchScopes(kScopes, ConfigSource::DiskCache, std::move(arguments));
    const auto result = co_await fetched;
    const auto* scope = result.IsSuccessful() ? result.Value().GetConfigScope(ClientScope) : nullptr;
    co_return scope && !linked.Token().IsCancelled() && !IsLoaded() && ApplyScope(*scope);
  } catch (const core::Cancelled&) {
  } catch (const core::Error& error) {
    logging::Warning("[Configuration] Failed to load 'client-config' from disk cache. Exception: {reason}",
                     {error.what()});
  }
  co_return false;
}

core::Task<bool> ConfigurationManager::UpdateClientConfig(
    core::CancelToken token, std::optional<std::chrono::duration<double>> timeout) {
  if (!IsInitialized()) {
    Report("Before invoking 'UpdateClientConfig', ensure you initialized 'ConfigurationManager' properly.");
    co_return false;
  }
  const core::CancelSource linked{_cts.Token(), token};
  platform::GetScopesArguments arguments{.CancellationToken = linked.Token()};
  if (timeout) arguments.TimeoutInSeconds = int32_t(std::ceil(timeout->count()));
  try {
    const auto fetched = _platform->Configuration->FetchScopes(kScopes, std::move(arguments));
    const auto result = co_await fetched;
    if (linked.Token().IsCancelled()) co_return false;
    if (!result.IsSuccessful())
      Report("Failed to fetch configs for scope: 'client-config'. Exception: " +
             std::string(result.Exception() ? result.Exception()->what() : ""));
    else if (const auto* scope = result.Value().GetConfigScope(ClientScope))
      co_return ApplyScope(*scope);
    else
      Report("Missing 'client-config' scope on Configuration Manager");
  } catch (const core::Cancelled&) {
  } catch (const core::Error& error) {
    Report("Failed to fetch configs for scope 'client-config'. Exception: " + std::string(error.what()));
  }
  co_return false;
}

}  // namespace session
