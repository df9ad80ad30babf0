#pragma once

#include "platform/api/platform_player.h"
#include "platform/modules/file_persistency.h"

namespace platform {

// The player's record on this device. His token stays out of it.
class PlayerStorage {
 public:
  explicit PlayerStorage(std::filesystem::path folder);

  // The record of an earlier run; a new one when there is none or it is damaged, or for another account.
  PlatformPlayer Load(const std::string& customAccountId = "") const;
  void Save(const PlatformPlayer& player) const;  // a full disk only costs the record

 private:
  std::optional<PlatformPlayer> Read() const;

  const std::filesystem::path _folder;
  const FilePersistency _file;
};

}  // namespace platform
