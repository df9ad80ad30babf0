#include "ui/screens/match/result_screen.h"

#include "configuration/runtime_configuration.h"
#include "match/assembly/client/client_match.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/screens/match/celebration.h"
#include "ui/screens/match/shown_match.h"

namespace ui {

ResultScreen::ResultScreen(const ShownMatch& match, std::shared_ptr<const MetagameAudioCollection> sounds)
    : _playerId(match.Match->LocalPlayer().PlayerId),
      _sounds(std::move(sounds)),
      _endCamera(match.Presentation->EndCamera()) {
  const assets::ItemAssetsFactory& items = match.Presentation->Items();
  _player.Champion = presentation::ChampionOf(match.Match->LocalPlayer(), true, items);
  _opponent.Champion = presentation::ChampionOf(match.Match->Opponent(), false, items);
}

void ResultScreen::SetupActions(std::function<void()>, std::function<void()> exit) {
  _exit = std::move(exit);
}

void ResultScreen::SetupResults(
    const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) {
  const auto own = byPublicId.find(_playerId);
  if (own == byPublicId.end()) return;
  for (const auto& [id, other] : byPublicId) {
    if (id == _playerId) continue;
    _isWon = own->second.WonAgainst(other);
    _player = {own->second.PlayerName, _player.Champion, own->second.Score};
    _opponent = {other.PlayerName, _opponent.Champion, other.Score};
  }
}

void ResultScreen::Show(const Services& frame, std::shared_ptr<presentation::GameplayViewController> match) {
  _services = frame;
  _screen = std::move(match);
  if (!_endCamera) return ShowResult();
  const core::Ref<ResultScreen> self(this);
  Celebrate(*_endCamera, _sounds, _isWon, (_isWon ? _player : _opponent).Champion.Look, [self] {
    if (self) self->ShowResult();
  });
}

// The match's own view still shows the bubbles, as during the celebration.
void ResultScreen::ShowEmoji(int32_t gameId, const std::string& emojiId) {
  _screen->TView().Expressions.ShowEmoji(gameId, emojiId);
}
void ResultScreen::ShowSpeech(int32_t gameId, const std::string& speechId) {
  _screen->TView().Expressions.ShowSpeech(gameId, speechId);
}

void ResultScreen::ShowResult() {
  _result = core::Make<presentation::ResultViewController>(_isWon, _player, _opponent);
  _result->PlayAgain.Add<&ResultScreen::PlayAgain>(this);
  _result->Left.Add<&ResultScreen::Leave>(this);
  _result->SwipeSettings.Add<&ResultScreen::OnSwipeSettings>(this);
  if (!_services->Configuration->RemoteConfiguration().SwipeCalibration.Enabled)
    _result->TView().HideSwipeSettings();
  presentation::GameplayEmojiPanelView* const chat = _screen->Chat();
  if (chat) _result->TView().MakeRoomForChat();
  _screen->PresentViewController(_result);
  if (chat)
    chat->AttachTo(_result->TView(), presentation::ResultView::ChatPlace, presentation::ResultView::ChatSize);
}

// The player's choice applies from the next match on.
void ResultScreen::OnSwipeSettings() {
  _result->PresentViewController(presentation::CreateSwipeCalibrationViewController(_services));
}

}  // namespace ui
