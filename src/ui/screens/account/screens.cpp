/*
 * Lists the account screens under fixed names, each with a function that creates it with sample
 * data or the given services. The table pairs a name with a function, so a screen is built only
 * when its function is called. Most functions return the controller directly, while the code popup
 * is opened from a main hub, because it needs the hub's wallet.
 */
#include "metagame/player/metagame_sync_client.h"
#include "ui/screens/account/account_delete_popup.h"
#include "ui/screens/account/account_popup.h"
#include "ui/screens/account/email_login_popup.h"
#include "ui/screens/account/login_screen.h"
#include "ui/screens/account/redeem_code.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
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
  // The provider is a temporary that ends with this statement, so the popup must take what it
  // needs from it during the call.
  return CreateSyncAccountErrorPopup(
      metagame::MetagameSyncGooglePlayProvider(metagame::IMetagameSyncProvider::Services()));
}

ViewController::Pointer MakeSync(const Services&) {
  return CreateSyncAccountConfirmationPopup(
      metagame::MetagameSyncGooglePlayProvider(metagame::IMetagameSyncProvider::Services()),
      {"", "", "Carmen", 1240});
}

ViewController::Pointer MakeEmailLogin(const Services&) {
  return core::Make<EmailLoginPopupViewController>();
}

ViewController::Pointer MakeLogin(const Services& services) {
  return CreateLoginScreenViewController(services);
}

ViewController::Pointer MakeDeletion(const Services& services) {
  return CreateAccountDeletePopupViewController(services);
}
ViewController::Pointer MakeDeletionChecklist(const Services& services) {
  // The checklist is a later state of the same popup, so it is created as usual and then moved on
  // by hand.
  const auto popup = CreateAccountDeletePopupViewController(services);
  popup->TView().PresentConfirmation();
  return popup;
}

ViewController::Pointer MakeRedeemCode(const Services& services) {
  // The hub has to exist first, as its context supplies both the services and the wallet.
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    const HubRef context = hub.Context();
    hub.ToggleVisibility(false);  // the popup would cover the hub
    hub.PresentViewController(CreateRedeemCodeViewController(context->Services, context->Wallet));
  });
}
ViewController::Pointer MakeRedeemedCode(const Services&) {
  // Given both amounts, the popup shows the 10 gems and leaves out the 500 coins.
  return core::Make<RedeemCodeRewardViewController>(500, 10);
}

// A new screen needs a function above and a row here.
constexpr ListedScreen kScreens[] = {
    {"RestoreBackupPopupView", MakeRestoreBackup},
    {"AccountDeletionWarning", MakeDeletionWarning},
    {"AccountSyncPopupView", MakeSync},
    {"AccountSyncError", MakeSyncError},
    {"EmailLoginPopupView", MakeEmailLogin},
    {"LoginScreenView", MakeLogin},
    {"AccountDeletePopupView", MakeDeletion},
    {"AccountDeleteChecklist", MakeDeletionChecklist},
    {"RedeemCodeView", MakeRedeemCode},
    {"RedeemCodeRewardView", MakeRedeemedCode},
};

}  // namespace

// Initialized at compile time, so other static initializers can use the folder whatever order they
// run in.
constinit const ScreenFolder AccountScreens{"account", kScreens};

}  // namespace ui
