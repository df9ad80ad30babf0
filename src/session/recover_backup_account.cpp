#include "session/recover_backup_account.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "metagame/player/player.h"
#include "session/startup_loading_time.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"

namespace session {

using metagame::Player;
using ui::Localizer;
using Make = ui::GenericPopupFactory;

namespace {

constexpr const char* kClassName = "RecoverBackupAccount";

struct Question {
  const char *Title, *Text, *Decline, *Accept;
  ui::theme::ButtonStyle DeclineStyle, AcceptStyle;
};
constexpr Question kRecover{"welcome_back",
                            "do_you_want_to_load_progress",
                            "button_cancel_label",
                            "popup_button_yes",
                            ui::theme::ButtonStyle::Red,
                            ui::theme::ButtonStyle::Blue};
constexpr Question kDelete{"confirm_account_deletion",
                           "your_account_will_be_deleted",
                           "button_cancel_label",
                           "button_delete_label",
                           ui::theme::ButtonStyle::Blue,
                           ui::theme::ButtonStyle::Red};

// Whether he pressed the right button.
core::Task<bool> Ask(const Question& question, const Player::RecoverBackupData& backup,
                     const ui::Services& services, const core::CancelToken& token) {
  const core::CompletionSource<bool> answer;
  answer.CancelWith(token);
  const auto button = [&](const char* text, bool accepts, ui::theme::ButtonStyle style) {
    return Make::CreateConfirmButton(
        Localizer::Localize(text), [answer, accepts] { answer.Complete(accepts); }, style);
  };
  const auto popup = core::Make<ui::GenericPopupViewController>();
  popup->SetupTwoButtons({Localizer::Localize(question.Title),
                          Localizer::Localize(question.Text, {backup.Name, backup.Trophies})},
                         button(question.Decline, false, question.DeclineStyle),
                         button(question.Accept, true, question.AcceptStyle), Make::CreateNullButton());
  services->Wireframe->ShowOnWindow(*popup);
  popup->PresentImplementation();
  const core::Task<bool> answered = answer.GetTask();
  answered.Then([popup] {});  // shown until then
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
    backup = co_await player->HasBackupToRecoverAsync();
  } catch (const core::Cancelled&) {
    throw;
  } catch (const core::Error& error) {
    logging::Error(error, "The backup can't be read");
    backup.Error = error.what();
  }
  if (!backup.HasBackup) {
    if (backup.HasError()) analytics->RecoverBackupError(backup.Error);
    co_return false;
  }
  timing->StopMeasureTime();  // while he decides
  for (;;) {
    analytics->PriorityPopUpShown(shown, "ColdStart", true);
    const bool wantsIt = co_await Ask(kRecover, backup, services, token);
    if (wantsIt) {
      analytics->PopUpInteraction(shown, "Recover Account");
      timing->ResumeMeasureTime();
      player->RestoreBackup(backup.AccessToken, backup.PublicId);
      co_return true;
    }
    analytics->PopUpInteraction(shown, "Cancel");
    analytics->PriorityPopUpShown(shown, "ColdStart", true);
    const bool deletesIt = co_await Ask(kDelete, backup, services, token);
    if (deletesIt) {
      analytics->PopUpInteraction(confirmation, "Account Deleted");
      timing->ResumeMeasureTime();
      player->ClearAccountAndBackup();
      co_return false;
    }
    analytics->PopUpInteraction(confirmation, "Cancellation Reversed");
  }
}

}  // namespace session
