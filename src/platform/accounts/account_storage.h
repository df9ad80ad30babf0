#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/player_account.h"
#include "platform/login/login_provider.h"

namespace device {
class ISecretStore;
}

namespace platform {

// The accounts that were used on this device, with their tokens and what login providers keep for each. All
// of it is stored encrypted. What can't be read counts as missing.
class AccountStorage {
 public:
  AccountStorage(std::shared_ptr<device::ISecretStore> secrets, std::string tenantId,
                 std::shared_ptr<IPlatformLogger> logger);

  // Imports the account that earlier versions kept in plain files of this folder, and deletes these files.
  void ImportLegacyFiles(const std::filesystem::path& folder, IPlatformTelemetry& telemetry) const;

  // Call this if the game has logged the player in itself. `token` then takes precedence over a stored one.
  void UseToken(std::string accountId, std::string token) {
    _tokenFromGame = {std::move(accountId), std::move(token)};
  }

  // Returns the token for creating an account. It is stored and stays the same, so that a creation whose
  // answer was lost can be repeated. Returns nullopt if it can't be stored, as the account would soon be
  // lost.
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
  std::pair<std::string, std::string> _tokenFromGame;  // account id and token from UseToken
};

}  // namespace platform
