#include "platform/accounts/account_storage.h"

#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/device/secret_store.h"
#include "foundation/security/crypto.h"

namespace platform {

AccountStorage::AccountStorage(std::shared_ptr<device::ISecretStore> secrets, std::string tenantId,
                               std::shared_ptr<IPlatformLogger> logger)
    : _secrets(std::move(secrets)), _tenantId(std::move(tenantId)), _logger(std::move(logger)) {}

std::string AccountStorage::NameOf(const std::string& accountId) const {
  return "account " + _tenantId + " " + accountId;
}

std::optional<std::string> AccountStorage::TokenForCreation(const std::string& accountId) const try {
  if (accountId == _tokenFromGame.first) return _tokenFromGame.second;
  const std::string name = NameOf(accountId) + " token";
  if (auto token = _secrets->Get(name)) return token;
  std::string token = foundation::RandomHex(32);
  _secrets->Set(name, token);
  return token;
} catch (const std::exception& error) {
  _logger->LogError("Failed to save the new account's token due to IO error: {0}", {error.what()});
  return std::nullopt;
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
    if (const auto stored = _secrets->Get(NameOf(accountId))) {
      auto account = json::Read<PlayerAccount>(json::Parse(*stored));
      if (accountId == _tokenFromGame.first) account.SecurityToken = _tokenFromGame.second;
      return account;
    }
  } catch (const std::exception& error) {
    _logger->LogWarning(
        error,
        "Failed to load player account from disk; file may be corrupted, forcing fresh account state.");
  }
  return std::nullopt;
}

std::vector<std::string> AccountStorage::ListStoredAccountsIdentifiers() const {
  const std::string prefix = NameOf("");
  std::vector<std::string> ids;
  for (const std::string& name : _secrets->Names(prefix))
    if (name.find(' ', prefix.size()) == name.npos)  // longer names hold an account's token or provider data
      ids.push_back(name.substr(prefix.size()));
  return ids;
}

ProviderStorage AccountStorage::GetProviderStorage(const std::string& accountId,
                                                   ProviderType provider) const {
  return {_secrets, NameOf(accountId) + " " + ProviderTypes::ToCanonicalString(provider)};
}

void AccountStorage::ImportLegacyFiles(const std::filesystem::path& folder,
                                       IPlatformTelemetry& telemetry) const {
  IPlatformMetrics* const metrics = telemetry.Metrics();
  const auto count = [&](const char* name, const char* description, const Tags& tags) {
    if (!metrics) return;
    metrics
        ->CreateCounter(std::string("orvane.platform.sdk.account_manager.") + name,
                        std::string("Counts the number of times the legacy ") + description)
        ->Add(1, tags);
  };
  const auto succeed = [&](const char* isSkipped) {
    count("legacy_storage_migrations", "storage migration procedure has succeeded", {{"skipped", isSkipped}});
  };
  const auto fail = [&](const char* step, const std::string& reason) {
    _logger->LogError("Legacy Storage Migration: {0}", {reason});
    count("legacy_storage_migration_failures", "storage migration procedure has failed", {{"step", step}});
  };

  const std::filesystem::path file = folder / "platform_account_manager.json";
  PlayerAccount account;
  const auto takeIn = [&](ProviderType provider, const char* name) {
    try {
      const auto text = core::ReadFile(folder / name);
      if (!text) return;
      const ProviderStorage storage = GetProviderStorage(account.Id, provider);
      if (!_secrets->Get(storage.Name)) _secrets->Set(storage.Name, *text);
      std::filesystem::remove(folder / name);
    } catch (const std::exception& error) {
      _logger->LogError("Legacy Storage Migration: failed to migrate {0} provider data, skipping ({1}).",
                        {ProviderTypes::ToDisplayString(provider), error.what()});
      count("legacy_provider_storage_migration_failures", "provider storage migration procedure has failed",
            {{"provider", ProviderTypes::ToCanonicalString(provider)}});
    }
  };
  try {
    const auto text = core::ReadFile(file);
    if (!text) return succeed("true");
    const json::Value stored = json::Parse(*text, file.string());
    if (stored.IsNull()) return fail("null_account_data", "Migration failed, account data is null.");
    account = json::Read<PlayerAccount>(stored, json::Lenient, file.string());
  } catch (const std::exception& error) {
    return fail("parse_legacy_account_file",
                std::string("failed to read legacy file (") + error.what() + ").");
  }
  if (core::IsBlank(account.Id))
    return fail("empty_account_id", "Migration failed, account ID is null or empty.");
  try {
    if (!_secrets->Get(NameOf(account.Id)))
      _secrets->Set(NameOf(account.Id), json::Write(json::From(account)));
    takeIn(ProviderType::Dummy, "platform_dummy_provider.json");
    takeIn(ProviderType::SignInWithApple, "platform_sign_in_with_apple.json");
    std::filesystem::remove(file);  // last: as long as this file exists, the migration is repeated
  } catch (const std::exception& error) {
    return fail("migrate_legacy_account_file",
                std::string("failed to migrate legacy file (") + error.what() + ").");
  }
  _logger->LogDebug("Legacy Storage Migration: finished.");
  succeed("false");
}

}  // namespace platform
