#include "platform/accounts/account_storage.h"

#include "engine/core/fields.h"
#include "engine/device/secret_store.h"

namespace platform {

AccountStorage::AccountStorage(std::shared_ptr<device::ISecretStore> secrets, std::string tenantId,
                               std::shared_ptr<IPlatformLogger> logger)
    : _secrets(std::move(secrets)), _tenantId(std::move(tenantId)), _logger(std::move(logger)) {}

std::string AccountStorage::NameOf(const std::string& accountId) const {
  return "account " + _tenantId + " " + accountId;
}

void AccountStorage::Save(const PlayerAccount& account) const {
  try {
    _secrets->Set(NameOf(account.Id), json::Write(json::From(account)));
  } catch (const std::exception& error) {
    _logger->LogError("Failed to save player account data due to IO error: {0}", {error.what()});
  }
}

std::optional<PlayerAccount> AccountStorage::Load(const std::string& accountId) const {
  try {
    if (const auto stored = _secrets->Get(NameOf(accountId)))
      return json::Read<PlayerAccount>(json::Parse(*stored));
  } catch (const std::exception& error) {
    _logger->LogWarning(
        error,
        "Failed to load player account from disk; file may be corrupted, forcing fresh account state.");
  }
  return std::nullopt;
}

}  // namespace platform
