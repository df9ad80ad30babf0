#pragma once

#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/core/ref.h"
#include "foundation/client/key_input_handler.h"
#include "match/assembly/client/end_match_controller.h"
#include "match/assembly/client/match_navigation.h"
#include "match/assembly/client/match_screen.h"
#include "presentation/endmatch/end_match_camera.h"
#include "presentation/endmatch/result_view.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace match {
class ClientMatch;
class IMatchHandler;
}  // namespace match
namespace presentation {
class GameplayViewController;
class MatchPresentation;
}  // namespace presentation
namespace ui {
struct ClientServices;
class MetagameAudioCollection;
class SceneWireframe;
}  // namespace ui

namespace app {

// What stands around a single match, without a metagame: the screen over it, its result, and the way to
// another one.
class MatchScreens final : public core::Object,
                           public match::IMatchScreen,
                           public match::IEndMatchController,
                           public match::IMatchNavigation {
 public:
  explicit MatchScreens(std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);
  void Close();  // the match and its screens hold each other until then

  // They ask for PresentLoading, too. A match that starts dismisses the second one.
  static constexpr std::string_view Search = "search", Build = "loading";

  core::Event<> PlayAgain, Left;
  std::shared_ptr<const ui::MetagameAudioCollection> Sounds;  // none: the end is silent

  void Show(const presentation::MatchPresentation& presentation, const match::ClientMatch& match,
            std::shared_ptr<match::IMatchHandler> handler);
  void Introduce(const match::ClientMatch& match, std::function<void()> shown);  // who plays whom
  bool HasEnded() const { return _hasEnded; }
  bool IsWon() const { return _isWon; }

  void PresentLoading(std::string_view requester) override;
  void DismissLoading(std::string_view requester) override;
  void PresentNoMatch();  // and leaves
  void PresentConnectionError(std::string_view requester, std::function<void()> retry) override;
  void PresentDisconnectedError(std::string_view requester, std::function<void()> leave) override;
  void OnMatchEnded() override;
  void PresentEndMatch() override;

  void SetupActions(std::function<void()> unloadGameplay, std::function<void()> exit) override;
  void SetupResults(const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) override;
  void ShowTapToContinue() override {}
  bool VictoryAnimationCompleted() const override { return _result != nullptr; }
  void ShowEmoji(int32_t gameId, const std::string& emojiId) override;
  void ShowSpeech(int32_t gameId, const std::string& speechId) override;

  void ExitMatch() override { Left.Raise(); }
  void Leave() override { Left.Raise(); }
  void Cancel() override { PlayAgain.Raise(); }
  void RequestPresentMatchWarning(std::string_view textKey) override;

 private:
  void OnBackKey();
  void ShowResult();
  void OnSwipeSettings();

  std::string _playerId;
  const std::shared_ptr<ui::SceneWireframe> _wireframe;
  const std::shared_ptr<ui::ClientServices> _services;
  std::shared_ptr<presentation::GameplayViewController> _screen;
  std::shared_ptr<presentation::ResultViewController> _result;
  core::Ref<presentation::EndMatchCamera> _endCamera;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
  bool _hasEnded = false, _isWon = false;
  presentation::ResultView::Player _player, _opponent;
};

}  // namespace app
