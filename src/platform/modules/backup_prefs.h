#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

namespace device {
class IBackupManager;
}

namespace platform {

using Texts = core::OrderedMap<std::string, std::string>;

class IBackupPreferences {
 public:
  virtual ~IBackupPreferences() = default;
  virtual core::Task<> SetStringAsync(std::string key, std::string value) = 0;
  virtual core::Task<> SetStringsAsync(const Texts& keyValues) = 0;
  virtual core::Task<Texts> GetStringsAsync(std::vector<std::string> keys) = 0;
  virtual core::Task<> DeleteKeysAsync(std::vector<std::string> keys) = 0;
};

// Uses the device's backup store. Its exceptions are thrown by the call, not by the task.
class KeyValueBackupPreferences final : public IBackupPreferences {
 public:
  explicit KeyValueBackupPreferences(std::shared_ptr<device::IBackupManager> preferences)
      : _preferences(std::move(preferences)) {}

  core::Task<> SetStringAsync(std::string key, std::string value) override;
  core::Task<> SetStringsAsync(const Texts& keyValues) override;
  core::Task<Texts> GetStringsAsync(std::vector<std::string> keys) override;
  core::Task<> DeleteKeysAsync(std::vector<std::string> keys) override;

 private:
  std::shared_ptr<device::IBackupManager> _preferences;
};

// Texts that the system backs up with the device, so that an account can be restored on a new one.
struct BackupPrefs {
  // Replaces the device's own store, which otherwise opens with the first call. Null restores it.
  static void Use(std::shared_ptr<IBackupPreferences> store) { _impl = std::move(store); }

  static core::Task<> SetString(std::string key, std::string value) {
    return Store().SetStringAsync(std::move(key), std::move(value));
  }
  static core::Task<> SetStrings(const Texts& keyValues) { return Store().SetStringsAsync(keyValues); }
  static core::Task<Texts> GetStrings(std::vector<std::string> keys) {
    return Store().GetStringsAsync(std::move(keys));
  }
  static core::Task<> DeleteKeys(std::vector<std::string> keys) {
    return Store().DeleteKeysAsync(std::move(keys));
  }

 private:
  static IBackupPreferences& Store();  // throws when it can't be opened; the next call tries again
  static inline std::shared_ptr<IBackupPreferences> _impl;
};

}  // namespace platform
