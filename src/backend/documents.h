#pragma once

#include "engine/core/json.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// The files content/metagame/<name>.json. Operators may change them at any time. They hold only together: a set with a
// mistake isn't taken over.
class Documents {
 public:
  // core::Error: the first mistake, with its place. The pause is between two looks at the folder.
  explicit Documents(std::filesystem::path folder, std::chrono::milliseconds pause = {});

  // {"code", "msg", "content", "hash"}; without content when the asker's copy is the current one.
  json::Value Get(const std::string& name, std::string_view knownHash) const;
  json::Value Content(const std::string& name) const;  // an empty object when there is none

  // What the documents say that clients and match servers play by.
  const metagame::MetagameConfigCollection& Configs() const { return *_set->configs; }
  // With the switches that clients have, too.
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration() const {
    return _set->configuration;
  }
  // Another one once something has changed that players may see.
  std::string VersionForClients() const;
  // Takes over what has changed, unless the check throws; while a request is served, nothing does.
  void Refresh(const std::function<void()>& check);
  // Unless they have passed it: back ends of one process, as tests have them, share them.
  void CheckOnce(const std::function<void()>& check) const;

 private:
  struct Document {
    json::Value content;
    std::string hash;
  };
  using Written = std::map<std::string, std::filesystem::file_time_type>;
  struct Set {
    Written written;
    std::map<std::string, Document> documents;
    std::shared_ptr<const metagame::MetagameConfigCollection> configs;
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration;
    std::shared_ptr<std::atomic<bool>> isSound = std::make_shared<std::atomic<bool>>(false);
  };

  Written FindFiles() const;
  std::shared_ptr<const Set> Load() const;
  Set Read(const Set* former) const;  // only what has changed since that; null: everything
  static Document ReadDocument(const std::filesystem::path& file);
  std::string ListChanges() const;  // since all of them were in order

  const std::filesystem::path _folder;
  const std::chrono::milliseconds _pause;
  std::chrono::steady_clock::time_point _nextLook;
  Written _written, _taken;  // as last seen, and as in use
  std::shared_ptr<const Set> _set;
};

}  // namespace backend
