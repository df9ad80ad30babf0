/*
 * Connects the player's account with a login provider and turns each result into an outcome for
 * the caller. ConnectAccount logs in, tries again where that may help, and then applies the link,
 * switches accounts, asks the player or shows an error. ChooseAccount puts the accounts to the
 * player one by one. The services and the screen may go away during a wait, so both are checked
 * again before they are used.
 */
#include "ui/screens/account/connect_account.h"

#include "engine/core/delay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/session_clients.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/account/account_popup.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using enum metagame::SyncOutcome;
using metagame::MetagameSyncProviderType;
using metagame::SyncResult;

namespace {

// Turns an error into a result with the outcome Failed.
core::Task<SyncResult> Settle(core::Task<SyncResult> connecting) {
  // Waits for the end only, so that an error is read from the task's state below.
  co_await connecting.Ended();
  if (!connecting.HasSucceeded()) co_return SyncResult();
  co_return connecting.Get();
}

// A code that contains "400" gets a message of its own and no second try.
bool HasNoSavedAccount(const SyncResult& result) { return result.Code.find("400") != std::string::npos; }

// Accounts in the result come first, whatever the code says. If neither case fits, the text stays
// empty and the error popup uses its general message.
LocalizedString Explain(const metagame::IMetagameSyncProvider& provider, const SyncResult& result) {
  if (!result.Accounts.empty())
    return Localizer::Localize("popup_sync_account_duplicate_error_message",
                               {Localizer::Localize(provider.Is.Name)});
  return HasNoSavedAccount(result) ? Localizer::Localize("sync_account_no_account_saved_error_message")
                                   : LocalizedString();
}

// Switches to the account even if the screen that asked is gone. The restart is delayed, so that the screen
// learns of the outcome first.
AccountOutcome SwitchTo(const metagame::PlayerRecoveryInfo& account, const Services& services) {
  services->Clients->Sync->RecoverAccount(account);
  // RestartGame may be unset; the account is recovered all the same.
  if (services->RestartGame) core::RealDelay(0).Then(services->RestartGame);
  return AccountOutcome::Switched;
}

}  // namespace

core::Task<AccountOutcome> ConnectAccount(Services services, core::Ref<ViewController> screen,
                                          MetagameSyncProviderType type, ConnectOptions wishes) {
  const auto sync = services->Clients->Sync;
  // Held until this coroutine ends, so the lock also covers the questions in ChooseAccount. A
  // second call in the meantime gets no turn and leaves at once.
  const auto turn = sync->TryLockAccountChoice();
  if (!turn) co_return AccountOutcome::Refused;
  const metagame::IMetagameSyncProvider& provider = sync->GetProviderByType(type);

  const core::Task<SyncResult> connecting = Settle(sync->Connect(type, wishes.WantsPrize, wishes.LinksNew));
  SyncResult result = co_await connecting;
  // A second try may help, but only where it doesn't ask the player to log in again.
  if (result.Outcome == Failed && result.Accounts.empty() && !HasNoSavedAccount(result) &&
      provider.IsLogged() && type != MetagameSyncProviderType::MetagameSyncProviderGoogleSignIn) {
    // Takes the same wishes as the first try, and its result replaces the first one. Results with
    // accounts or a "400" code don't get here, as Explain already has a definite message for them.
    const core::Task<SyncResult> again = Settle(sync->Synchronize(type, wishes.WantsPrize, wishes.LinksNew));
    result = co_await again;
  }
  // Everything below uses the services, which may have gone during the login.
  if (!services) co_return AccountOutcome::Refused;

  switch (result.Outcome) {
    case Found: co_return AccountOutcome::Kept;
    case Linked:
      // The name and the pending chests come with the reply, so they are taken over here without
      // another request.
      CreatePlayerClient(services).SetupPlayerName(result.UserName);
      services->Caches->BagCache->UpdatePendingChests(result.Reply["pendingChests"]);
      co_return AccountOutcome::Linked;
    case Cancelled: co_return AccountOutcome::Refused;
    case Conflict:
      // Without the wish to be asked, a conflict switches straight to the first account, so the
      // result must hold at least one. Otherwise it falls through and is handled like several
      // accounts, where the player is always asked.
      if (!wishes.AsksBeforeSwitching) co_return SwitchTo(result.Accounts.at(0), services);
      [[fallthrough]];
    case MultipleAccounts: {
      const core::Task<AccountOutcome> choosing = ChooseAccount(services, screen, type, result.Accounts);
      co_return co_await choosing;
    }
    case UnableToLogin:
      // A toast needs only the services, so it appears even if the screen has closed. The popup
      // for Failed needs the screen to stand on.
      ShowToast(services, "overlay_login_message", {Localizer::Localize(provider.Is.Name)});
      co_return AccountOutcome::Failed;
    case Failed:
      if (screen) screen->PresentOnTop(CreateSyncAccountErrorPopup(provider, Explain(provider, result)));
      co_return AccountOutcome::Failed;
  }
  // Each case above returns, so only an outcome without a case gets here.
  co_return AccountOutcome::Failed;
}

// Takes the accounts by value, because the list must last through all the waits. If the player
// refuses the first of two and agrees to the second, the game switches to the second. An empty
// list asks nothing and goes straight to the logout.
core::Task<AccountOutcome> ChooseAccount(Services services, core::Ref<ViewController> screen,
                                         MetagameSyncProviderType type,
                                         std::vector<metagame::PlayerRecoveryInfo> accounts) {
  const auto sync = services->Clients->Sync;
  for (const metagame::PlayerRecoveryInfo& account : accounts) {
    const auto question = CreateSyncAccountConfirmationPopup(sync->GetProviderByType(type), account);
    const core::Task<> answered = PresentUntilClosed(screen, question);
    co_await answered;
    // Checked before the answer. It returns without the logout below, which is kept for a player
    // who has refused every account.
    if (!screen) co_return AccountOutcome::Declined;  // the screen closed without an answer
    if (question->HasAgreed()) co_return SwitchTo(account, services);
  }
  // Logs out of this provider only. The cache is updated only if the services have outlasted the
  // questions.
  sync->Logout(type);
  if (services) services->Caches->PlayerCache->SetSyncProviderId(type, "");
  co_return AccountOutcome::Declined;
}

}  // namespace ui
