#pragma once

namespace device {

// Keeps credentials and tokens so that the installation's files don't reveal them. Callable from any thread.
class ISecretStore {
 public:
  virtual ~ISecretStore() = default;
  virtual void Set(const std::string& name, std::string_view secret) = 0;
  virtual std::optional<std::string> Get(const std::string& name) = 0;  // nullopt if missing or tampered with
  // May return true for a secret that was tampered with, which Get doesn't return.
  virtual bool Contains(const std::string& name) { return Get(name).has_value(); }
  virtual std::vector<std::string> Names(std::string_view prefix) = 0;  // names that begin with `prefix`
  virtual void Delete(const std::string& name) = 0;
  virtual void DeleteAll(std::string_view prefix) = 0;  // secrets whose names begin with `prefix`
};

// Keeps the secrets encrypted in `folder`. The installation's key lies there in a file of its own.
std::shared_ptr<ISecretStore> MakeSecretStore(std::filesystem::path folder);

}  // namespace device
