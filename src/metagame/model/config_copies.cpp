/*
 * Wraps a read so that a core::Error invalidates the stored copies on its way to the caller; other
 * exceptions leave them untouched.
 */
#include "metagame/model/config_copies.h"

#include "engine/core/error.h"

namespace metagame {

void ReadDownload(MetagameConfigLoader& copies, const std::vector<std::string>& names,
                  const std::function<void()>& read) try {
  read();
} catch (const core::Error&) {
  for (const std::string& name : names) {
    json::Value copy = copies.GetConfig(name);
    copy.Set("hash", "");
    copies.LoadConfig(name, copy);
  }
  throw;
}

}  // namespace metagame
