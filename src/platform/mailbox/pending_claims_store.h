#pragma once

#include "engine/core/enumeration.h"
#include "platform/api/i_platform_logger.h"
#include "platform/modules/file_persistency.h"

namespace platform {

ENUM(ClaimMethod, int32_t, MarkAsClaimed, ProcessClaim)

// Claims whose requests nobody has answered yet, so that none is lost when the program ends. Each change is on the
// disk before it counts.
class PendingClaimsStore {
 public:
  PendingClaimsStore(FilePersistency file, std::shared_ptr<IPlatformLogger> logger);

  // False when it can't be written; known claims keep their method.
  bool TryAdd(const std::string& claimId, ClaimMethod method);
  bool TryRemove(const std::string& claimId);
  const std::map<std::string, ClaimMethod>& Claims() const { return _claims; }

 private:
  bool TryPersist(std::map<std::string, ClaimMethod> claims);

  const FilePersistency _file;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::map<std::string, ClaimMethod> _claims;
};

}  // namespace platform
