/*
 * Keeps parsed fields in step with a file on disk by comparing its write time with the last one
 * seen.
 */
#include "app/studies/scene_fields.h"

#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace app {

SceneFields::SceneFields(const std::string& name)
    : _file(core::Folders::Content() / "scenes" / (name + ".json")),
      _saved(std::filesystem::last_write_time(_file)),
      _fields(json::ParseFile(_file)) {}

bool SceneFields::Reread() {
  std::error_code missing;
  const auto saved = std::filesystem::last_write_time(_file, missing);
  // The new time is stored before parsing, so a save with a mistake is tried and logged once, not
  // on each call.
  if (missing || std::exchange(_saved, saved) == saved) return false;
  try {
    _fields = json::ParseFile(_file);
    return true;
  } catch (const core::Error& error) {
    logging::Warning("{file}: {reason}", {_file.filename().string(), error.what()});
    return false;
  }
}

}  // namespace app
