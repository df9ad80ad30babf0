#include "metagame/player/metagame_sync_client.h"
#include "ui/screens/account/account_popup.h"
#include "ui/screens/account/email_login_popup.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

ViewController::Pointer MakeRestoreBackup(const Services&) {
  return CreateRestoreBackupPopupViewController(RestoreBackupMessage::AskingToRecover, "Carmen", 1240);
}

ViewController::Pointer MakeDeletionWarning(const Services&) {
  return CreateRestoreBackupPopupViewController(RestoreBackupMessage::WarningAboutAccountDeletion, "Carmen",
                                                1240);
}

ViewController::Pointer MakeSyncError(const Services&) {
  return CreateSyncAccountErrorPopup(
      metagame::MetagameSyncGooglePlayProvider(metagame::IMetagameSyncProvider::Services()));
}

ViewController::Pointer MakeSync(const Services&) {
  return CreateSyncAccountConfirmationPopup(
      metagame::MetagameSyncGooglePlayProvider(metagame::IMetagameSyncProvider::Services()),
      {"", "", "Carmen", 1240}, nullptr, nullptr);
}

ViewController::Pointer MakeEmailLogin(const Services&) { return core::Make<EmailLoginPopupViewController>(); }

constexpr ListedScreen kScreens[] = {
    {"RestoreBackupPopupView", MakeRestoreBackup},
    {"AccountDeletionWarning", MakeDeletionWarning},
    {"AccountSyncPopupView", MakeSync},
    {"AccountSyncError", MakeSyncError},
    {"EmailLoginPopupView", MakeEmailLogin},
};

}  // namespace

constinit const ScreenFolder AccountScreens{"account", kScreens};

}  // namespace ui
