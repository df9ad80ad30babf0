#pragma once

#include "engine/core/json.h"

namespace app {

// The fields of content/scenes/<name>.json, which may be edited while the program runs.
class SceneFields {
 public:
  explicit SceneFields(const std::string& name);

  const json::Value& Get() const { return _fields; }
  // Returns true if the file has new fields. A file with a mistake is logged and changes nothing.
  bool Reread();

 private:
  std::filesystem::path _file;
  std::filesystem::file_time_type _saved;
  json::Value _fields;
};

}  // namespace app
