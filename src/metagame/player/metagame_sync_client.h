#pragma once

#include "engine/core/enumeration.h"
#include "metagame/player/metagame_sync_provider.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// The result of linking an account, or of recovering one.
ENUM(SyncOutcome, int32_t, Failed, Cancelled, UnableToLogin, Found, Linked, Conflict, MultipleAccounts)

struct SyncResult {
  SyncOutcome Outcome = SyncOutcome::Failed;
  std::vector<PlayerRecoveryInfo> Accounts;  // Found and Conflict: one; MultipleAccounts: two to choose from
  std::string UserName;                      // at the provider
  json::Value Reply;                         // Linked: "pendingChests" has the gift for linking
  std::string Code;                          // Failed: the error's code
};

// Links the game account to login providers, and finds it again through them:
//
//   const SyncResult result = co_await sync->Connect(type, true, true);
//   if (result.Outcome == SyncOutcome::Conflict) …  // the login has another account: ask whether to use it
//   sync->RecoverAccount(result.Accounts[0]);       // then restart the game
//
// If no account is linked to a login, look-ups fail with a code that contains "400".
class MetagameSyncClient final : public core::Object {
 public:
  MetagameSyncClient(IMetagameSyncProvider::Services services, std::shared_ptr<Player> player,
                     std::shared_ptr<analytics::RudaraAnalytics> analytics);

  const std::vector<std::shared_ptr<IMetagameSyncProvider>>& Providers() const { return _providers; }
  IMetagameSyncProvider& GetProviderByType(MetagameSyncProviderType type) const;  // throws if unknown

  bool IsLogged(MetagameSyncProviderType type) const { return GetProviderByType(type).IsLogged(); }
  bool IsSynced(MetagameSyncProviderType type) const;  // whether the current account is linked to the login

  core::Task<SyncLogin> Login(MetagameSyncProviderType type);
  void Logout(MetagameSyncProviderType type);
  void Logout();  // from all providers
  // Returns an empty token if the player isn't logged in there.
  core::Task<std::string> GetTokenByProvider(MetagameSyncProviderType type);

  // Logs in if necessary, then finds out which account belongs to the login. The outcome Found means that it
  // is the current account.
  core::Task<SyncResult> Connect(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  core::Task<SyncResult> Synchronize(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  // Keep the result while asking the player which account to use. Null if another caller is already asking.
  std::shared_ptr<const void> TryLockAccountChoice();

  // Finds the account that belongs to the login. If the current account is linked to the login, this returns
  // it without asking the back end, unless `forced` is set.
  core::Task<SyncResult> GetAccount(MetagameSyncProviderType type, bool forced = false);
  // Links the current account if the login has no account yet and `shouldLinkNew` is set.
  core::Task<SyncResult> SyncAccount(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  // Logs in, and switches to the account if there is only one.
  core::Task<SyncResult> ForceRecoverAccount(MetagameSyncProviderType type);
  void RecoverAccount(const PlayerRecoveryInfo& account);  // makes it the account of this installation
  void ForgetAccount();                                    // also deletes the backup

 private:
  core::Task<SyncResult> LookUp(IMetagameSyncProvider& provider, const char* purpose);
  core::Task<SyncResult> Link(IMetagameSyncProvider& provider, bool requestPrize);

  const IMetagameSyncProvider::Services _services;
  const std::shared_ptr<Player> _player;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  std::vector<std::shared_ptr<IMetagameSyncProvider>> _providers;
  std::weak_ptr<const void> _accountChoice;
};

}  // namespace metagame
