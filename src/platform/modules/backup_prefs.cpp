/*
 * Stores texts in the device's backup store behind a task interface. Writes and deletions go to
 * the store within the call and return completed tasks, while a read completes when the store
 * calls back. The static functions of BackupPrefs reach it through Store(), which creates it when
 * none is set.
 */
#include "platform/modules/backup_prefs.h"

#include "engine/device/backup_manager.h"
#include "engine/device/device.h"

namespace platform {

core::Task<> KeyValueBackupPreferences::SetStringAsync(std::string key, std::string value) {
  _preferences->Set(key, value);
  return core::Task<>::Completed();
}

core::Task<> KeyValueBackupPreferences::SetStringsAsync(const Texts& keyValues) {
  std::vector<std::string> keys, values;
  for (const auto& [key, value] : keyValues) {
    keys.push_back(key);
    values.push_back(value);
  }
  _preferences->SetAll(keys, values);
  return core::Task<>::Completed();
}

core::Task<> KeyValueBackupPreferences::DeleteKeysAsync(std::vector<std::string> keys) {
  _preferences->Delete(keys);
  return core::Task<>::Completed();
}

core::Task<Texts> KeyValueBackupPreferences::GetStringsAsync(std::vector<std::string> keys) {
  core::CompletionSource<Texts> answer;
  const auto task = answer.GetTask();
  // Values come back by position, so the keys are kept to pair them up. If 3 keys get 2 values,
  // the third is left out.
  _preferences->GetAll(keys, [keys, answer = std::move(answer)](const std::vector<std::string>& values) {
    Texts texts;
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i)
      texts.insert_or_assign(keys[i], values[i]);
    answer.Complete(std::move(texts));
  });
  return task;
}

IBackupPreferences& BackupPrefs::Store() {
  if (!_impl) _impl = std::make_shared<KeyValueBackupPreferences>(device::Device::Local().backup);
  return *_impl;
}

}  // namespace platform
