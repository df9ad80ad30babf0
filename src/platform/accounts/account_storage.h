#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/player_account.h"
#include "platform/login/login_provider.h"

namespace device {
class ISecretStore;
}

namespace platform {

// The accounts that were used on this device, with their tokens, and what login providers keep for each.
// Nothing of them can be read in its files. What can't be read is as if it weren't there.
class AccountStorage {
 public:
  AccountStorage(std::shared_ptr<device::ISecretStore> secrets, std::string tenantId,
                 std::shared_ptr<IPlatformLogger> logger);

  // Earlier versions kept one account, in plain files of this folder: takes it over, and deletes them.
  void TakeInLegacyFiles(const std::filesystem::path& folder, IPlatformTelemetry& telemetry) const;

  // The game knows this player already: whatever is kept of his account, it opens with this token.
  void UseToken(std::string accountId, std::string token) {
    _given = {std::move(accountId), std::move(token)};
  }

  // The token with which an account is created: always the same one, so that whoever was stopped before he had
  // the answer can ask again. None when it can't be kept, for then the account would soon be lost.
  std::optional<std::string> TokenForCreation(const std::string& accountId) const;

  void Save(const PlayerAccount& account) const;
  std::optional<PlayerAccount> Load(const std::string& accountId) const;

  std::vector<std::string> ListStoredAccountsIdentifiers() const;

  ProviderStorage GetProviderStorage(const std::string& accountId, ProviderType provider) const;

 private:
  std::string NameOf(const std::string& accountId) const;

  const std::shared_ptr<device::ISecretStore> _secrets;
  const std::string _tenantId;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::pair<std::string, std::string> _given;  // an account and its token
};

}  // namespace platform
