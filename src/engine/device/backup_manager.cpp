/*
 * Keeps texts by key in one JSON object, held in memory and mirrored in a file. The constructor
 * loads the file, changes rewrite it whole while the mutex is held, and reads are answered from
 * memory.
 */
#include "engine/device/backup_manager.h"

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/log.h"

namespace device {

namespace {

class FileBackupManager final : public IBackupManager {
 public:
  explicit FileBackupManager(std::filesystem::path file) : _file(std::move(file)) {
    try {
      if (const auto content = core::ReadFile(_file)) _texts = json::Parse(*content);
    } catch (const core::Error& error) {
      logging::Error(error, "The backup store {file} can't be read and starts anew", {_file.string()});
    }
    // Valid JSON can still be a list or a number, which has no keys to set.
    if (!_texts.IsObject()) _texts = json::Object();
  }

  void Set(const std::string& key, const std::string& value) override { SetAll({key}, {value}); }

  void SetAll(const std::vector<std::string>& keys, const std::vector<std::string>& values) override {
    std::lock_guard lock(_mutex);
    // Surplus keys or values are ignored. The file is written once, after the whole batch.
    for (size_t i = 0; i < std::min(keys.size(), values.size()); ++i) _texts.Set(keys[i], values[i]);
    Save();
  }

  void Delete(const std::vector<std::string>& keys) override {
    std::lock_guard lock(_mutex);
    for (const std::string& key : keys) _texts.Remove(key);
    Save();
  }

  void GetAll(const std::vector<std::string>& keys, OnValues onValues) override {
    std::unique_lock lock(_mutex);
    const json::Value texts = _texts;
    // Released before the callback, which may therefore call Set or Delete: the mutex isn't
    // recursive.
    lock.unlock();
    std::vector<std::string> values;
    for (const std::string& key : keys) values.push_back(json::ToText(texts[key]));
    onValues(values);
  }

 private:
  void Save() { core::ReplaceFile(_file, json::Write(_texts, 2)); }

  const std::filesystem::path _file;
  std::mutex _mutex;
  json::Value _texts = json::Object();
};

}  // namespace

std::shared_ptr<IBackupManager> MakeFileBackupManager(std::filesystem::path file) {
  return std::make_shared<FileBackupManager>(std::move(file));
}

}  // namespace device
