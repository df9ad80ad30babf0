#include "platform/http/only_once.h"

#include "foundation/security/unique_id.h"
#include "platform/api/player_headers.h"

namespace platform {

NameValues OnlyOnce(const Identification& identification) {
  return {{IdempotencyKeyHeader,
           identification.Player.AccountId + "/" + foundation::UniqueId::Generate().ToString()}};
}

}  // namespace platform
