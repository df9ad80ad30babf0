/*
 * Queues callbacks by requester after failures and runs them together once the player presses the
 * popup's button or a silent retry has waited. The public Present methods differ only in texts,
 * help threshold and whether the button leaves; the private one opens a popup if none is open.
 * Retries wait in CallErrorCallbacks before CallAll, while leaving goes straight to CallAll. The
 * wait counters are static and shared by all handlers.
 */
#include "ui/support/connection_ui_handler.h"

#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/device/network.h"
#include "foundation/network/network_utils.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/support/customer_support.h"

namespace support {

using Config = configuration::ConnectionHandlerConfig;
using ui::Localizer;

struct ConnectionUIHandler::Error {
  std::string_view title, message, button;
  // Picks the setting that holds the number of popups from which help is offered.
  int32_t Config::*attemptsBeforeHelp;
  bool leaves = false;  // true: the button leaves at once, without the delay of a retry
};

ConnectionUIHandler::ConnectionUIHandler(std::shared_ptr<ui::ISceneWireframe> sceneWireframe,
                                         Configuration configuration)
    : _sceneWireframe(std::move(sceneWireframe)), _configuration(std::move(configuration)) {
  _sceneWireframe->RequesterDone.Add<&ConnectionUIHandler::CancelConnectionError>(this);
}

void ConnectionUIHandler::PresentServerError(const std::string& requesterId, Callback retry) {
  Present({"popup_iap_response_error_title", "build_popup_error_description", "build_popup_try_again_button",
           &Config::MinAttemptsToAllowSupportContact},
          requesterId, std::move(retry));
}
void ConnectionUIHandler::PresentAssetBundleError(const std::string& requesterId, Callback retry) {
  Present({"build_connection_error_title", "build_asset_bundles_error_message",
           "build_popup_try_again_button", &Config::MinAttemptsToAllowSupportContactOnAssetBundlesError},
          requesterId, std::move(retry));
}
void ConnectionUIHandler::PresentConnectionError(const std::string& requesterId, Callback retry) {
  Present({"build_connection_error_title", "build_connection_error_message", "build_popup_try_again_button",
           &Config::MinAttemptsToAllowSupportContact},
          requesterId, std::move(retry));
}
void ConnectionUIHandler::PresentDisconnectedError(const std::string& requesterId, Callback leave) {
  Present({"build_disconnected_error_title", "build_disconnected_error_message", "build_popup_return_button",
           &Config::MinAttemptsToAllowSupportContact, true},
          requesterId, std::move(leave));
}

void ConnectionUIHandler::RetrySilently(const std::string& requesterId, Callback retry) {
  _errorCallbacks[requesterId].push_back(std::move(retry));
  // An open popup will run this callback with the others, so a wait begins only without one.
  if (!_popupVc) CallErrorCallbacks().Forget();
}

void ConnectionUIHandler::Present(const Error& error, const std::string& requesterId, Callback callback) {
  _errorCallbacks[requesterId].push_back(std::move(callback));
  // The open popup keeps its texts and buttons, and the new callback waits for the same press.
  if (_popupVc) return;
  ++_supportAttempts;

  using Make = ui::GenericPopupFactory;
  const core::Ref<ConnectionUIHandler> self(this);
  // The error is a temporary of the caller, so the button keeps its own copy of leaves.
  const Callback goOn = [self, leaves = error.leaves] {
    if (!self) return;
    // Cleared before the callbacks run, since one that fails again at once must find no popup here
    // to open a new one.
    self->_popupVc = nullptr;
    leaves ? self->CallAll() : self->CallErrorCallbacks().Forget();
  };
  ui::GenericPopupView::Buttons buttons{Make::CreateConfirmButton(Localizer::Localize(error.button), goOn)};
  // With a setting of 3, the first two popups have one button and the third adds support, provided
  // that there is a network to reach it.
  if (_supportAttempts >= _configuration->Config().ConnectionHandler.*error.attemptsBeforeHelp &&
      device::ConnectedNetwork() != device::Network::None)
    buttons.push_back(Make::CreateConfirmButton(
        Localizer::Localize("build_popup_support_button"),
        [goOn] {
          goOn();
          DefaultCustomerSupport::ShowHelpCenter();
        },
        ui::theme::ButtonStyle::Orange));
  _popupVc = core::Make<ui::GenericPopupViewController>();
  _popupVc->SetupMultipleButtons({Localizer::Localize(error.title), Localizer::Localize(error.message)},
                                 Make::CreateNullButton(), buttons);
  _sceneWireframe->ShowOnWindow(*_popupVc);
  _popupVc->PresentImplementation();
}

void ConnectionUIHandler::CancelConnectionError(const std::string& requesterId) {
  // Success of one requester restarts the count for all, but removes only its own callbacks.
  _supportAttempts = 0;
  _errorCallbacks.erase(requesterId);
}

void ConnectionUIHandler::DismissConnectionErrorPopup() {
  if (const auto popup = std::exchange(_popupVc, nullptr)) popup->Destroy();
}

core::Task<> ConnectionUIHandler::CallErrorCallbacks() {
  constexpr int32_t base = 1000, longest = 60'000;  // milliseconds
  const int32_t delay = foundation::NetworkUtils::CalculateRetryBackoffInMs(_backoffCount++, base, longest);
  _retryDelays.push_back(delay);
  // Delay takes seconds, so 1500 ms become 1.5. A delay of 0 goes on without suspending.
  if (delay > 0) co_await core::Delay(delay / 1000.0);
  ++_errorRetryCount;
  CallAll();
}

void ConnectionUIHandler::CallAll() {
  // Emptied first, because a callback may fail again at once and queue itself while the loop runs.
  const auto callbacks = std::exchange(_errorCallbacks, {});
  for (const auto& [requester, waiting] : callbacks)
    for (const Callback& callback : waiting) core::Guarded("A retry after a connection error", callback);
}

std::vector<int32_t> ConnectionUIHandler::GetAndResetRetryBackoff() {
  // WasConnectionInterrupted returns false from here until the next retry, so it must be asked
  // before.
  _errorRetryCount = _backoffCount = 0;
  return std::exchange(_retryDelays, {});
}

}  // namespace support
