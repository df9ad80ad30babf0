/*
 * Runs the recovery dialogue as a coroutine: it looks for a backup, then asks through Ask whether
 * to recover it and, if the player declines, whether to delete it. The questions repeat until the
 * player agrees to one of them. The loading time is paused while the player decides and resumed
 * before the chosen step runs.
 */
#include "session/recover_backup_account.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "metagame/player/player.h"
#include "session/startup_loading_time.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/account/account_popup.h"

namespace session {

using metagame::Player;
using Question = ui::RestoreBackupMessage;

namespace {

constexpr const char* kClassName = "RecoverBackupAccount";

// Returns whether the player agreed.
core::Task<bool> Ask(ui::RestoreBackupMessage question, const Player::RecoverBackupData& backup,
                     const ui::Services& services, const core::CancelToken& token) {
  // Both the popup's callback and the token can end this wait, so a cancelled start doesn't hang
  // on an unanswered question.
  const core::CompletionSource<bool> answer;
  answer.CancelWith(token);
  const auto popup = ui::CreateRestoreBackupPopupViewController(question, backup.Name, backup.Trophies);
  popup->Then([answer](bool agrees) { answer.Complete(agrees); });
  services->Wireframe->ShowOnWindow(*popup);
  popup->PresentImplementation();
  const core::Task<bool> answered = answer.GetTask();
  answered.Then([popup] {});  // keeps the popup alive until the player answers
  return answered;
}

}  // namespace

core::Task<bool> RecoverBackupAccount(std::shared_ptr<Player> player, ui::Services services,
                                      std::shared_ptr<analytics::RudaraAnalytics> analytics,
                                      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing,
                                      core::CancelToken token) {
  constexpr const char *shown = "AccountRecoveryInstall",
                       *confirmation = "AccountRecoveryInstallCancelConfirmation";
  Player::RecoverBackupData backup;
  try {
    const TimedStep step(timing, kClassName, "TryToRecoverBackup");
    // An error returned in the data and one thrown as core::Error both end up in backup.Error, so
    // the check below treats them alike.
    backup = co_await player->HasBackupToRecoverAsync();
  } catch (const core::Cancelled&) {
    // Caught ahead of core::Error, so that a cancelled start leaves the coroutine and isn't
    // reported as an unreadable backup.
    throw;
  } catch (const core::Error& error) {
    logging::Error(error, "The backup can't be read");
    backup.Error = error.what();
  }
  if (!backup.HasBackup) {
    if (backup.HasError()) analytics->RecoverBackupError(backup.Error);
    co_return false;
  }
  timing->StopMeasureTime();  // while the player decides
  // Refusing the deletion leads back to the first question: "Cancel" followed by a reversal asks
  // about recovery again. Nothing is restored or deleted on that path.
  for (;;) {
    analytics->PriorityPopUpShown(shown, "ColdStart", true);
    const bool wantsIt = co_await Ask(Question::AskingToRecover, backup, services, token);
    if (wantsIt) {
      analytics->PopUpInteraction(shown, "Recover Account");
      timing->ResumeMeasureTime();
      const TimedStep step(timing, kClassName, "ExecuteRecover");
      player->RestoreBackup(backup.AccessToken, backup.PublicId);
      co_return true;
    }
    analytics->PopUpInteraction(shown, "Cancel");
    analytics->PriorityPopUpShown(shown, "ColdStart", true);
    const bool deletesIt = co_await Ask(Question::WarningAboutAccountDeletion, backup, services, token);
    if (deletesIt) {
      analytics->PopUpInteraction(confirmation, "Account Deleted");
      timing->ResumeMeasureTime();
      const TimedStep step(timing, kClassName, "CancelRecover");
      player->ClearAccountAndBackup();
      co_return false;
    }
    analytics->PopUpInteraction(confirmation, "Cancellation Reversed");
  }
}

}  // namespace session
