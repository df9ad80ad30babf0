#pragma once

#include "engine/core/enumeration.h"
#include "metagame/player/metagame_sync_provider.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// What became of a wish to link an account or to get one back.
ENUM(SyncOutcome, int32_t, Failed, Cancelled, UnableToLogin, Found, Linked, Conflict, MultipleAccounts)

struct SyncResult {
  SyncOutcome Outcome = SyncOutcome::Failed;
  std::vector<PlayerRecoveryInfo> Accounts;  // Found and Conflict: one; MultipleAccounts: two to choose from
  std::string UserName;                      // at the provider
  json::Value Reply;                         // Linked: "pendingChests" has the present for it
  std::string Code;                          // Failed
};

// Links the game account to login providers, and finds it again through them:
//
//   const SyncResult result = co_await sync->Connect(type, true, true);
//   if (result.Outcome == SyncOutcome::Conflict) …  // that player has another account: does he want it here?
//   sync->RecoverAccount(result.Accounts[0]);       // then restart the game
//
// Look-ups of players whom no account is linked to fail with a code that contains "400".
class MetagameSyncClient final : public core::Object {
 public:
  MetagameSyncClient(IMetagameSyncProvider::Services services, std::shared_ptr<Player> player,
                     std::shared_ptr<analytics::RudaraAnalytics> analytics);

  const std::vector<std::shared_ptr<IMetagameSyncProvider>>& Providers() const { return _providers; }
  IMetagameSyncProvider& GetProviderByType(MetagameSyncProviderType type) const;  // or core::OutOfRange

  bool IsLogged(MetagameSyncProviderType type) const { return GetProviderByType(type).IsLogged(); }
  bool IsSynced(MetagameSyncProviderType type) const;  // the current account is linked to who is logged in

  core::Task<SyncLogin> Login(MetagameSyncProviderType type);
  void Logout(MetagameSyncProviderType type);
  void Logout();  // from all
  core::Task<std::string> GetTokenByProvider(
      MetagameSyncProviderType type);  // empty: he isn't logged in there

  // Logs in unless he is, then finds out whose game his login belongs to: Found is the current one.
  core::Task<SyncResult> Connect(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  core::Task<SyncResult> Synchronize(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  // Whoever asks the player which game he wants keeps this meanwhile. Null: somebody else does.
  std::shared_ptr<const void> TakeTurn();

  // Whose account it is. Unless forced, a linked one is known without asking the back end.
  core::Task<SyncResult> GetAccount(MetagameSyncProviderType type, bool forced = false);
  // Links the current account, if none is linked and a new link is wanted.
  core::Task<SyncResult> SyncAccount(MetagameSyncProviderType type, bool requestPrize, bool shouldLinkNew);
  // Logs in, and takes over the account when there is only one.
  core::Task<SyncResult> ForceRecoverAccount(MetagameSyncProviderType type);
  void RecoverAccount(const PlayerRecoveryInfo& account);  // is this installation's from now on
  void ForgetAccount();                                    // nor is there a backup any more

 private:
  core::Task<SyncResult> LookUp(IMetagameSyncProvider& provider, const char* purpose);
  core::Task<SyncResult> Link(IMetagameSyncProvider& provider, bool requestPrize);

  const IMetagameSyncProvider::Services _services;
  const std::shared_ptr<Player> _player;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  std::vector<std::shared_ptr<IMetagameSyncProvider>> _providers;
  std::weak_ptr<const void> _turn;
};

}  // namespace metagame
