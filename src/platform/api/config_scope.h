#pragma once

#include "engine/core/cancel.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"

namespace platform {

ENUM(ConfigSource, int32_t, Remote, DiskCache, UnityJsonFiles)

// A named part of the remote configuration.
struct ConfigScope {
  std::string ScopeName;
  json::Value RawScope;  // an object
  platform::ConfigSource ConfigSource = platform::ConfigSource::Remote;
  int64_t CreatedAt = 0;  // when it was obtained, Unix seconds

  bool IsValid() const { return !core::IsBlank(ScopeName) && !RawScope.IsNull(); }

  // Returns a default T if the content doesn't fit.
  template <class T>
  T Parse() const {
    if (!RawScope.IsNull()) try {
        return json::Read<T>(RawScope, json::Lenient, ScopeName);
      } catch (const std::exception&) {
      }
    return {};
  }
};

// What a fetch found, by name.
class Scopes {
 public:
  Scopes() = default;
  explicit Scopes(std::map<std::string, ConfigScope> scopes)
      : _scopes(std::make_shared<const std::map<std::string, ConfigScope>>(std::move(scopes))) {}

  std::vector<std::string> ScopesFound() const {
    std::vector<std::string> names;
    for (const auto& [name, scope] : *_scopes) names.push_back(name);
    return names;
  }
  const ConfigScope* GetConfigScope(const std::string& name) const {  // null when there is none
    const auto found = _scopes->find(name);
    return found == _scopes->end() || core::IsBlank(name) ? nullptr : &found->second;
  }

 private:
  std::shared_ptr<const std::map<std::string, ConfigScope>> _scopes =
      std::make_shared<const std::map<std::string, ConfigScope>>();
};

struct GetScopesArguments {
  core::CancelToken CancellationToken;
  std::optional<int32_t> TimeoutInSeconds;  // default: ConfigurationOptions::DefaultTimeoutInSeconds
  std::vector<std::pair<std::string, std::string>> AppFilters;  // sent along to the server
  bool SaveInDiskDisabled = false;
};

}  // namespace platform
