#pragma once

#include "configuration/client_config.h"
#include "engine/core/cancel.h"
#include "engine/core/object.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "platform/api/config_scope.h"

namespace platform {
class IOrvanePlatform;
}

namespace session {

// The client's configuration, fetched through the current platform. The service's answer always applies, the
// copy on this device only if nothing else is known yet. Failures are reported and change nothing.
class ConfigurationManager final : public core::Object, public configuration::IClientConfigProvider {
 public:
  static constexpr const char* ClientScope = "client-config";
  static constexpr std::chrono::seconds Timeout{10};

  const configuration::ClientConfig& Config() const override { return _config; }
  bool IsLoaded() const override { return LastAppliedSource().has_value(); }
  bool IsInitialized() const { return _platform != nullptr; }
  std::optional<platform::ConfigSource> LastAppliedSource() const { return _lastAppliedSource; }

  void Initialize(std::shared_ptr<platform::IOrvanePlatform> platform);
  void DetachPlatform();  // cancels its requests; the configuration stays

  // Both return whether they changed the configuration.
  core::Task<bool> TryLoadFromDiskCache(core::CancelToken token = {});
  core::Task<bool> UpdateClientConfig(core::CancelToken token = {},
                                      std::optional<std::chrono::duration<double>> timeout = {});

 private:
  bool ApplyScope(const platform::ConfigScope& scope);
  void Report(const std::string& message,
              const core::OrderedMap<std::string, std::string>& properties = {}) const;

  std::shared_ptr<platform::IOrvanePlatform> _platform;
  configuration::ClientConfig _config;
  std::optional<platform::ConfigSource> _lastAppliedSource;
  core::CancelSource _cts;  // for requests to the platform
};

}  // namespace session
