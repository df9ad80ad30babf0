#pragma once

#include "platform/api/platform_logger.h"
#include "platform/api/player_account.h"

namespace device {
class ISecretStore;
}

namespace platform {

// The accounts that were used on this device, with their tokens. Nothing of them can be read in its files.
class AccountStorage {
 public:
  AccountStorage(std::shared_ptr<device::ISecretStore> secrets, std::string tenantId,
                 std::shared_ptr<IPlatformLogger> logger);

  void Save(const PlayerAccount& account) const;  // a full disk only costs the next start a new account
  std::optional<PlayerAccount> Load(const std::string& accountId) const;

 private:
  std::string NameOf(const std::string& accountId) const;

  const std::shared_ptr<device::ISecretStore> _secrets;
  const std::string _tenantId;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
