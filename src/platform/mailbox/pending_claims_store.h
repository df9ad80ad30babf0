#pragma once

#include "engine/core/enumeration.h"
#include "platform/api/i_platform_logger.h"
#include "platform/modules/file_persistency.h"

namespace platform {

ENUM(ClaimMethod, int32_t, MarkAsClaimed, ProcessClaim)

// Claims that the service hasn't answered yet, so that none is lost when the program ends. Changes are
// written to the disk first.
class PendingClaimsStore {
 public:
  PendingClaimsStore(FilePersistency file, std::shared_ptr<IPlatformLogger> logger);

  // Return false if the change can't be written. A claim that is known already keeps its method.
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
