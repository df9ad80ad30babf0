#pragma once

#include "platform/api/platform_player.h"
#include "platform/modules/file_persistency.h"

namespace platform {

// The player's record on this device, without their token.
class PlayerStorage {
 public:
  explicit PlayerStorage(std::filesystem::path folder);

  // Returns the record of an earlier run, or a new one if that is missing, damaged or for another account.
  PlatformPlayer Load(const std::string& customAccountId = "") const;
  void Save(const PlatformPlayer& player) const;  // errors are only logged

 private:
  std::optional<PlatformPlayer> Read() const;

  const std::filesystem::path _folder;
  const FilePersistency _file;
};

}  // namespace platform
