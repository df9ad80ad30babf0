/*
 * Builds a button that opens the login screen, provided that operators and the device's login
 * providers allow it.
 */
#include "ui/screens/tutorial/recover_account.h"

#include "configuration/runtime_configuration.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/account/login_screen.h"

namespace ui {

AnimatedButton* OfferEarlierAccount(const Services& services, core::Transform& parent, ViewController& over) {
  if (!services->Configuration->RemoteConfiguration().TutorialConfiguration.EnableRecoverAccount ||
      LoginScreenViewController::ProvidersOf(services).empty())
    return nullptr;
  AnimatedButton& button = CreateTextButton(parent, "RecoverAccount", "recover_account_button");
  theme::Pin(button, {0.5f, 0}, {0, 130}, {760, 120});
  theme::CaptionOf(button).SetSize(46);
  // The button owns the connection, so both go together. The Ref makes a click do nothing once the
  // screen is gone.
  button.Own(button.Clicked.Add([services, below = core::Ref<ViewController>(&over)] {
    if (below) below->PresentOnTop(CreateLoginScreenViewController(services));
  }));
  return &button;
}

}  // namespace ui
