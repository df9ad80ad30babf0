/*
 * Joins the account id and a fresh unique id into a key, so a repeated request must carry the same
 * header, not a new one.
 */
#include "platform/modules/only_once.h"

#include "foundation/security/unique_id.h"
#include "platform/api/player_headers.h"

namespace platform {

NameValues OnlyOnce(const std::string& accountId) {
  return {{IdempotencyKeyHeader, accountId + "/" + foundation::UniqueId::Generate().ToString()}};
}

}  // namespace platform
