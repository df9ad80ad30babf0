#pragma once

#include "engine/core/json.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace backend {

// The files content/metagame/<name>.json. Operators may change them at any time. Those that clients and match
// servers play by hold only together: a set with a mistake isn't taken over.
class Documents {
 public:
  explicit Documents(std::filesystem::path folder);  // core::Error: the first mistake, with its place

  // {"code", "msg", "content", "hash"}; without content when the asker's copy is the current one.
  json::Value Get(const std::string& name, std::string_view knownHash) const;
  json::Value Content(const std::string& name) const;  // an empty object when there is none

  // What the documents say that clients and match servers play by.
  const metagame::MetagameConfigCollection& Configs() const { return *_configs; }
  // With the switches that clients have, too.
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration() const { return _configuration; }
  void Refresh();  // takes over what has changed; while a request is served, nothing does

 private:
  struct Document {
    std::filesystem::file_time_type written;
    json::Value content;
    std::string hash;
  };
  std::filesystem::path FileOf(const std::string& name) const { return _folder / (name + ".json"); }
  static Document Read(const std::filesystem::path& path);
  const Document* Find(const std::string& name) const;
  std::vector<std::filesystem::file_time_type> ConfigsWritten() const;
  void Load();

  const std::filesystem::path _folder;
  const std::vector<std::string> _configNames;
  std::vector<std::filesystem::file_time_type> _configsWritten;
  std::map<std::string, Document> _configDocuments;
  std::shared_ptr<const metagame::MetagameConfigCollection> _configs;
  std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  mutable std::map<std::string, Document> _others;
};

}  // namespace backend
