#pragma once

namespace device {

// Credentials and tokens. Nothing of them can be read in the files of the installation. From any thread.
class ISecretStore {
 public:
  virtual ~ISecretStore() = default;
  virtual void Set(const std::string& name, std::string_view secret) = 0;
  virtual std::optional<std::string> Get(const std::string& name) = 0;  // none also when it was tampered with
  virtual bool Contains(const std::string& name) { return Get(name).has_value(); }  // also what is damaged
  virtual std::vector<std::string> Names(std::string_view prefix) = 0;  // those that begin with it
  virtual void Delete(const std::string& name) = 0;
  virtual void DeleteAll(std::string_view prefix) = 0;  // whose names begin with it
};

// Encrypted, with a key of this installation that lies in a file of its own.
std::shared_ptr<ISecretStore> MakeSecretStore(std::filesystem::path folder);

}  // namespace device
