#pragma once

#include "engine/core/json.h"

namespace backend {

// The game's configuration documents, content/metagame/<name>.json: the same for clients and match servers.
class Documents {
 public:
  explicit Documents(std::filesystem::path folder) : _folder(std::move(folder)) {}

  // {"code", "msg", "content", "hash"}; without content when the asker's copy is the current one.
  json::Value Get(const std::string& name, std::string_view knownHash) const;
  json::Value Content(const std::string& name) const;  // an empty object when there is none

 private:
  struct Document {
    std::filesystem::file_time_type written;
    json::Value content;
    std::string hash;
  };
  const Document* Find(const std::string& name) const;

  std::filesystem::path _folder;
  mutable std::map<std::string, Document> _documents;
};

}  // namespace backend
