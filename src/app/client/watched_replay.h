#pragma once

#include "engine/core/event.h"
#include "foundation/client/key_input_handler.h"
#include "match/assembly/client/replay_match_handler.h"
#include "match/rules/replay_divergence_stats.h"
#include "presentation/camera/change_camera_anchor_system.h"
#include "presentation/endmatch/result_view.h"
#include "ui/framework/client_services.h"
#include "ui/framework/loading_request.h"

namespace match {
class IReplayAnalytics;
class LocalMatch;
struct Replay;
}  // namespace match
namespace modes {
class ReplayControlsView;
}
namespace presentation {
class EndMatchCamera;
class GameplayViewController;
class IReplayArenaFlipper;
}  // namespace presentation
namespace ui {
class IEndMatchScreen;
class MetagameAudioCollection;
struct EndedMatch;
}  // namespace ui

namespace app {

// A recorded match with everything that shows it. It is played again on a match server in this process, with
// the viewer as a spectator.
class WatchedReplay final : public core::Object, public match::IReplayScreen {
 public:
  // Shows the match from the side of the player `ownerId`, or of the first player if `ownerId` didn't play.
  WatchedReplay(const match::Replay& replay, std::string_view ownerId, const ui::Services& viewer,
                std::shared_ptr<match::IReplayAnalytics> analytics);
  ~WatchedReplay() override;

  core::Event<> WatchAgain, Left;
  std::shared_ptr<const ui::MetagameAudioCollection> Sounds;  // null: no sounds at the end
  std::function<void()> Share;                                // null: the replay can't be shared
  std::function<std::shared_ptr<ui::IEndMatchScreen>(ui::EndedMatch)>
      CreateEndScreen;  // null: a simple result

  const match::ReplayDivergenceStats& Stats() const { return *_stats; }
  match::Contexts* Contexts() const;  // of the match on display; null until the server has prepared it
  bool HasEnded() const { return _handler && _handler->MatchEnded(); }

  void OnStarted() override;
  void OnEnded(const match::ReplayMatchEndedMessage& result) override;

 private:
  void Show(const match::MatchData& match, const std::string& shownPlayerId);
  void CreateControls();
  void SetPaused(bool paused);
  void FlipToPlayer();
  void ShowResult();
  void OnLeave() { Left.Raise(); }
  void OnBackKey();

  const ui::Services _viewer;
  const std::shared_ptr<match::IReplayAnalytics> _analytics;
  const std::shared_ptr<match::ReplayDivergenceStats> _stats;
  const std::shared_ptr<presentation::ICameraSideControl> _cameras;
  std::shared_ptr<match::LocalMatch> _local;
  std::shared_ptr<match::ReplayMatchHandler> _handler;
  std::shared_ptr<presentation::GameplayViewController> _screen;
  std::shared_ptr<presentation::ResultViewController> _result;
  std::shared_ptr<ui::IEndMatchScreen> _end;
  std::optional<ui::LoadingRequest> _loading;  // until the match starts
  core::Ref<modes::ReplayControlsView> _controls;
  core::Ref<presentation::EndMatchCamera> _endCamera;
  std::shared_ptr<presentation::IReplayArenaFlipper> _flipper;
  presentation::ResultView::Player _player, _opponent;
  bool _isWon = false;
  foundation::KeyInputHandler _keys;
  core::Connection _keysStep;
};

}  // namespace app
