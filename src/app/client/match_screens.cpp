#include "app/client/match_screens.h"

#include "app/client/celebration.h"
#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "match/assembly/client/client_match.h"
#include "match/assembly/client/gameplay_handler.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "configuration/runtime_configuration.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/hud/tutorial_gameplay_introduction.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/support/connection_ui_handler.h"

namespace app {

MatchScreens::MatchScreens(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
    : _wireframe(core::Make<ui::SceneWireframe>(std::make_shared<ui::BasicViewControllerFactory>(),
                                                std::make_shared<foundation::TaskBarrierFactory>())),
      _services(core::Make<ui::ClientServices>()),
      _keysStep(core::Frame::Add(core::Phase::Dispatch, "match keys", [this] { _keys.Update(); })) {
  _services->Wireframe = _wireframe;
  _services->ConnectionUiHandler = core::Make<support::ConnectionUIHandler>(_wireframe);
  _services->Configuration = std::move(configuration);
  _keys.EscapeKeyUp = [this] { OnBackKey(); };
  core::Application::PauseChanged.Add<&ui::SceneWireframe::OnApplicationPause>(_wireframe.get());
  core::Application::FocusChanged.Add<&ui::SceneWireframe::OnApplicationFocus>(_wireframe.get());
}

void MatchScreens::Close() {
  _keysStep = {};
  _services->ConnectionUiHandler = nullptr;
  _wireframe->Destroy();
}

void MatchScreens::Show(const presentation::MatchPresentation& presentation, const match::ClientMatch& match,
                        std::shared_ptr<match::IMatchHandler> handler) {
  _playerId = match.LocalPlayer().PlayerId;
  _player.Look = presentation::LookNameOf(match.LocalPlayer(), true);
  _opponent.Look = presentation::LookNameOf(match.Opponent(), false);
  _screen = presentation.Screen();
  _endCamera = presentation.EndCamera();
  _screen->SetMatchHandler(std::move(handler));
  _wireframe->PresentViewController(_screen);
}

void MatchScreens::Introduce(const match::ClientMatch& match, std::function<void()> shown) {
  using Player = presentation::GameplayScoresView::Player;
  constexpr float seconds = 2;
  const auto introduction = core::Make<presentation::TutorialGameplayIntroductionViewController>(
      Player{match.LocalPlayer().Name, _player.Look}, Player{match.Opponent().Name, _opponent.Look}, seconds);
  introduction->Ready([introduction = introduction.get(), shown = std::move(shown)] {
    introduction->SelfDismiss();
    shown();
  });
  _screen->PresentViewController(introduction);
}

// Closes what is open over the match. When nothing is, the player may want to leave.
void MatchScreens::OnBackKey() {
  if (!_screen || _wireframe->GoBackOnWindow()) return;
  const bool isOpen = _screen->Presenting() || _screen->IsChatOpen();
  _screen->OnApplicationBackKeyPressed();
  if (!isOpen) _screen->ForfeitButtonClick();
}

void MatchScreens::PresentLoading(std::string_view requester) {
  _wireframe->PresentLoadingView(std::string(requester));
  const char* text = requester == Search  ? "match_searching"
                     : requester == Build ? "match_preparing"
                                          : "match_connecting";
  _wireframe->ShowProgressMessage(ui::Localizer::Localize(text).Text);
}

void MatchScreens::DismissLoading(std::string_view requester) {
  _wireframe->DismissLoading(std::string(requester));
}

void MatchScreens::PresentNoMatch() {
  const core::Ref<MatchScreens> self(this);
  _wireframe->ShowUIMessage(ui::Localizer::Localize("match_not_found").Text, [self] {
    if (self) self->Leave();
  });
}

void MatchScreens::PresentConnectionError(std::string_view requester, std::function<void()> retry) {
  _services->ConnectionUiHandler->PresentConnectionError(std::string(requester), std::move(retry));
}
void MatchScreens::PresentDisconnectedError(std::string_view requester, std::function<void()> leave) {
  _services->ConnectionUiHandler->PresentDisconnectedError(std::string(requester), std::move(leave));
}

void MatchScreens::RequestPresentMatchWarning(std::string_view textKey) {
  _wireframe->ShowMessage(ui::Localizer::Localize(textKey).Text);
}

void MatchScreens::OnMatchEnded() {
  _hasEnded = true;
  _screen->OnMatchEnded();
}

void MatchScreens::SetupActions(std::function<void()>, std::function<void()>) {}

void MatchScreens::SetupResults(
    const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) {
  const auto own = byPublicId.find(_playerId);
  if (own == byPublicId.end()) return;
  for (const auto& [id, other] : byPublicId) {
    if (id == _playerId) continue;
    _isWon = own->second.WonAgainst(other);
    _player = {own->second.PlayerName, _player.Look, own->second.Score};
    _opponent = {other.PlayerName, _opponent.Look, other.Score};
  }
}

void MatchScreens::PresentEndMatch() {
  if (!_endCamera) return ShowResult();
  const core::Ref<MatchScreens> self(this);
  Celebrate(*_endCamera, Sounds, _isWon, _isWon ? _player.Look : _opponent.Look, [self] {
    if (self) self->ShowResult();
  });
}

// The bubbles stand where they stood during the celebration.
void MatchScreens::ShowEmoji(int32_t gameId, const std::string& emojiId) {
  _screen->TView().Expressions.ShowEmoji(gameId, emojiId);
}
void MatchScreens::ShowSpeech(int32_t gameId, const std::string& speechId) {
  _screen->TView().Expressions.ShowSpeech(gameId, speechId);
}

void MatchScreens::ShowResult() {
  _screen->DismissAttachedControllers();
  _result = core::Make<presentation::ResultViewController>(_isWon, _player, _opponent);
  _result->PlayAgain.Add<&MatchScreens::PlayAgain>(this);
  _result->Left.Add<&MatchScreens::Left>(this);
  _result->SwipeSettings.Add<&MatchScreens::OnSwipeSettings>(this);
  if (!_services->Configuration->RemoteConfiguration().SwipeCalibration.Enabled)
    _result->TView().HideSwipeSettings();
  _screen->PresentViewController(_result);
}

// The next match is played with what he chooses.
void MatchScreens::OnSwipeSettings() {
  _result->PresentViewController(presentation::CreateSwipeCalibrationViewController(_services));
}

}  // namespace app
