/*
 * Each call makes a new key from the account id and a fresh unique id, so repeats of one request
 * must reuse the header returned first.
 */
#include "platform/modules/idempotency_header.h"

#include "foundation/security/unique_id.h"
#include "platform/api/player_headers.h"

namespace platform {

NameValues IdempotencyHeader(const std::string& accountId) {
  return {{IdempotencyKeyHeader, accountId + "/" + foundation::UniqueId::Generate().ToString()}};
}

}  // namespace platform
