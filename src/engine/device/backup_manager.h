#pragma once

namespace device {

// A few texts that survive when the app is installed anew or moves to another device.
class IBackupManager {
 public:
  virtual ~IBackupManager() = default;
  virtual void Set(const std::string& key, const std::string& value) = 0;
  virtual void SetAll(const std::vector<std::string>& keys,
                      const std::vector<std::string>& values) = 0;  // pairs
  virtual void Delete(const std::vector<std::string>& keys) = 0;

  // Answers later or at once, from any thread: one value a key, empty for an unknown one.
  using OnValues = std::function<void(const std::vector<std::string>& values)>;
  virtual void GetAll(const std::vector<std::string>& keys, OnValues onValues) = 0;
};

// Keeps them in a file outside of the installation's own data.
std::shared_ptr<IBackupManager> MakeFileBackupManager(std::filesystem::path file);

}  // namespace device
