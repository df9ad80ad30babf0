#pragma once

#include "engine/core/json.h"

namespace app {

// What content/scenes/<name>.json says, also after somebody has saved it anew.
class SceneFields {
 public:
  explicit SceneFields(const std::string& name);

  const json::Value& Get() const { return _fields; }
  // Whether there is anything new. A file with a mistake is logged and changes nothing.
  bool Reread();

 private:
  std::filesystem::path _file;
  std::filesystem::file_time_type _saved;
  json::Value _fields;
};

}  // namespace app
