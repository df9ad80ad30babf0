#include "platform/mailbox/pending_claims_store.h"

#include "engine/core/text.h"

namespace platform {

PendingClaimsStore::PendingClaimsStore(FilePersistency file, std::shared_ptr<IPlatformLogger> logger)
    : _file(std::move(file)), _logger(std::move(logger)) {
  try {
    _claims = _file.Read<std::map<std::string, ClaimMethod>>().value_or(_claims);
  } catch (const std::exception& error) {
    _logger->LogError(error, "Failed to load pending claims store");
  }
}

bool PendingClaimsStore::TryAdd(const std::string& claimId, ClaimMethod method) {
  if (core::IsBlank(claimId)) return false;
  auto claims = _claims;
  return !claims.emplace(claimId, method).second || TryPersist(std::move(claims));
}

bool PendingClaimsStore::TryRemove(const std::string& claimId) {
  if (core::IsBlank(claimId)) return false;
  auto claims = _claims;
  return claims.erase(claimId) == 0 || TryPersist(std::move(claims));
}

bool PendingClaimsStore::TryPersist(std::map<std::string, ClaimMethod> claims) {
  try {
    _file.Write(claims);
  } catch (const std::exception& error) {
    _logger->LogError(error, "Failed to persist pending claims store");
    return false;
  }
  _claims = std::move(claims);
  return true;
}

}  // namespace platform
