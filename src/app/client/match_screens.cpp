#include "app/client/match_screens.h"

#include "match/assembly/client/match_handler.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/endmatch/result_screen.h"
#include "presentation/hud/gameplay_view_controller.h"
#include "ui/sound/metagame_audio_collection.h"

namespace app {

void MatchScreens::Close() {
  if (_result) _result->Destroy();
  if (_screen) _screen->Destroy();
}

void MatchScreens::Show(const presentation::MatchPresentation& presentation,
                        std::shared_ptr<match::MatchHandler> handler) {
  _screen = presentation.Screen();
  _screen->SetMatchHandler(std::move(handler));
  _screen->PresentImplementation();
}

void MatchScreens::OnMatchEnded() { _screen->OnMatchEnded(); }

void MatchScreens::SetupActions(std::function<void()>, std::function<void()>) {}

void MatchScreens::SetupResults(
    const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) {
  const auto own = byPublicId.find(_playerId);
  if (own == byPublicId.end()) return;
  for (const auto& [id, other] : byPublicId) {
    if (id == _playerId) continue;
    _isWon = own->second.WonAgainst(other);
    _score = std::to_string(own->second.Score) + " : " + std::to_string(other.Score);
  }
}

void MatchScreens::PresentEndMatch() {
  _result = core::Make<presentation::ResultScreen>(_isWon, _score);
  _result->PlayAgain.Add<&MatchScreens::OnPlayAgain>(this);
  _result->Left.Add<&MatchScreens::OnLeave>(this);
  _screen->PresentViewController(_result);
  if (Sounds) _isWon ? Sounds->PlayVictory() : Sounds->PlayDefeat();
}

}  // namespace app
