#pragma once

namespace device {

// A few texts that survive when the app is reinstalled or moves to another device.
class IBackupManager {
 public:
  virtual ~IBackupManager() = default;
  virtual void Set(const std::string& key, const std::string& value) = 0;
  virtual void SetAll(const std::vector<std::string>& keys,
                      const std::vector<std::string>& values) = 0;  // keys[i] gets values[i]
  virtual void Delete(const std::vector<std::string>& keys) = 0;

  // Called later or at once, from any thread, with one value per key: empty if the key is unknown.
  using OnValues = std::function<void(const std::vector<std::string>& values)>;
  virtual void GetAll(const std::vector<std::string>& keys, OnValues onValues) = 0;
};

// Keeps the texts in a file. They survive a reinstallation only if the file does.
std::shared_ptr<IBackupManager> MakeFileBackupManager(std::filesystem::path file);

}  // namespace device
