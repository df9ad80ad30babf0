/*
 * Shows a match in a wireframe of its own, with services that point to that wireframe, so that
 * popups and end screens appear over the match. The constructor is enough for loading views and
 * messages. Show then adds the match's screen, which Introduce, OnMatchEnded and PresentEndMatch
 * rely on, and Close lets go of everything. In between, a step in each frame handles the back key
 * and the gamepad's cursor.
 */
#include "ui/screens/match/match_frame.h"

#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "foundation/client/gamepad_input.h"
#include "match/assembly/client/client_match.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/tutorial_gameplay_introduction.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/screens/common/notification_banners.h"
#include "ui/screens/match/end_match_screen.h"
#include "ui/screens/match/shown_match.h"
#include "ui/support/connection_ui_handler.h"

namespace ui {

// The session's services are only read here. The frame's own get just the wireframe, the
// connection handler and the configuration.
MatchFrame::MatchFrame(const Services& services)
    : _wireframe(core::Make<SceneWireframe>(std::make_shared<BasicViewControllerFactory>(),
                                            std::make_shared<foundation::TaskBarrierFactory>())),
      _services(core::Make<ClientServices>()),
      _banners(services->NotificationBanners.get()),
      _keysStep(core::Frame::Add(core::Phase::Dispatch, "match keys", [this] {
        _keys.Update();
        LendCursor();
      })) {
  _services->Wireframe = _wireframe;
  _services->ConnectionUiHandler = core::Make<support::ConnectionUIHandler>(
      _wireframe, services->ClientConfig ? services->ClientConfig : configuration::DefaultClientConfig());
  _services->Configuration = services->Configuration;
  _keys.EscapeKeyUp = [this] { OnBackKey(); };
  core::Application::PauseChanged.Add<&SceneWireframe::OnApplicationPause>(_wireframe.get());
  core::Application::FocusChanged.Add<&SceneWireframe::OnApplicationFocus>(_wireframe.get());
}

void MatchFrame::Close() {
  // The step goes first, as it uses the screen and the connection handler that are given up below.
  _keysStep = {};
  _services->ConnectionUiHandler = nullptr;
  _wireframe->Destroy();
  _screen = nullptr;
  _holdsBanners = {};
  _endMatch = nullptr;
}

void MatchFrame::Show(const ShownMatch& match, std::shared_ptr<match::IMatchHandler> handler,
                      std::shared_ptr<IEndMatchScreen> endMatch) {
  // Held until Close, so banners stay away from the end screen too.
  if (_banners) _holdsBanners = _banners->HoldBack();
  _endMatch = std::move(endMatch);
  _screen = match.Presentation->Screen();
  // Set before the screen is presented, so that it doesn't appear without a handler.
  _screen->SetMatchHandler(std::move(handler));
  _wireframe->PresentViewController(_screen);
}

void MatchFrame::Present(ViewController::Pointer screen) {
  _wireframe->PresentViewController(std::move(screen));
}

// Call it after Show, as the introduction is presented over the match's screen. `shown` is called
// once the introduction has been told to dismiss itself.
void MatchFrame::Introduce(const ShownMatch& match, std::function<void()> shown) {
  constexpr float seconds = 2;
  const auto introduced = [&](const match::PlayerGameplayProfile& player, bool isLocal) {
    return presentation::GameplayScoresView::Player{
        player.Name, presentation::ChampionOf(player, isLocal, match.Presentation->Items())};
  };
  const auto introduction = core::Make<presentation::TutorialGameplayIntroductionViewController>(
      introduced(match.Match->LocalPlayer(), true), introduced(match.Match->Opponent(), false), seconds);
  introduction->TView().SetGameplayCamera(match.Presentation->Camera().Camera());
  // The introduction stores this callback, so it captures a plain pointer: a shared one would keep
  // the introduction alive through itself.
  introduction->Ready([introduction = introduction.get(), shown = std::move(shown)] {
    introduction->SelfDismiss();
    shown();
  });
  _screen->PresentViewController(introduction);
}

// Closes what is open over the match. If nothing is, the player may want to leave the match.
void MatchFrame::OnBackKey() {
  if (_wireframe->PassBackKeyToWindow()) return;
  // Without a match's screen, the key goes to the screen that is current apart from loading views,
  // if there is one.
  if (!_screen) {
    if (ViewController* before = _wireframe->CurrentNonLoadingViewController())
      before->OnApplicationBackKeyPressed();
    return;
  }
  // Read before the key is passed on, as that may close what they describe.
  const bool isCovered = _screen->Presenting(), isChatOpen = _screen->IsChatOpen();
  _screen->OnApplicationBackKeyPressed();
  // A gamepad's right button opens the chat. Only if it closes the chat does it ask whether to leave.
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  const bool isChatButton = _screen->Chat() && gamepad && gamepad->WasReleased(input::GamepadButton::East);
  // Asks if nothing covers the match and both flags agree. With an ordinary back key, a closed
  // chat gives false and false, so it asks; an open chat gives true and false, so the key only
  // closes the chat. With the gamepad's button it is the other way round: a closed chat gives
  // false and true, and an open one true and true.
  if (!isCovered && isChatOpen == isChatButton) _screen->ForfeitButtonClick();
}

// Gamepads need their cursor to reach a popup over the running match. It is hidden again once the popup has
// closed.
void MatchFrame::LendCursor() {
  // Before the match is shown and after it has ended, the cursor is left as it is.
  if (!_screen || _hasEnded) return;
  const ViewController::Pointer& over = _screen->PresentedViewController();
  const bool isAsking =
      _services->ConnectionUiHandler->IsAsking() || (over && dynamic_cast<const PopupView*>(over->View()));
  // Acts only when the state changes, not in each frame: from false to true the cursor is
  // released, and from true to false it is suppressed again.
  if (isAsking != std::exchange(_isAsking, isAsking))
    presentation::GestureRecognizer::SetCursorSuppressed(!isAsking);
}

void MatchFrame::PresentLoading(std::string_view requester) {
  _wireframe->PresentLoadingView(std::string(requester));
  // Requesters other than `Search` and `Build` get the text about connecting.
  const char* text = requester == Search  ? "match_searching"
                     : requester == Build ? "match_preparing"
                                          : "match_connecting";
  _wireframe->ShowProgressMessage(Localizer::Localize(text).Text);
}

void MatchFrame::DismissLoading(std::string_view requester) {
  _wireframe->DismissLoading(std::string(requester));
}

void MatchFrame::ShowMessage(std::string_view textKey, std::function<void()> closed) {
  _wireframe->ShowUIMessage(Localizer::Localize(textKey).Text, std::move(closed));
}

void MatchFrame::PresentConnectionError(std::string_view requester, std::function<void()> retry) {
  _services->ConnectionUiHandler->PresentConnectionError(std::string(requester), std::move(retry));
}
void MatchFrame::PresentDisconnectedError(std::string_view requester, std::function<void()> leave) {
  _services->ConnectionUiHandler->PresentDisconnectedError(std::string(requester), std::move(leave));
}

void MatchFrame::OnMatchEnded() {
  // From now on, LendCursor no longer touches the cursor.
  _hasEnded = true;
  _screen->OnMatchEnded();
}

// Passes the frame's services rather than the session's, so that whatever the end screen opens
// through them appears in this frame.
void MatchFrame::PresentEndMatch() { _endMatch->Show(_services, _screen); }

}  // namespace ui
