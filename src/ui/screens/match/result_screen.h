#pragma once

#include "engine/core/event.h"
#include "engine/core/ref.h"
#include "presentation/endmatch/result_view.h"
#include "ui/screens/match/end_match_screen.h"

namespace presentation {
class EndMatchCamera;
}

namespace ui {

struct ShownMatch;

// Shows who has won: the winner celebrates, then stands beside the score.
class ResultScreen final : public core::Object, public IEndMatchScreen {
 public:
  // `sounds` may be null.
  ResultScreen(const ShownMatch& match, std::shared_ptr<const MetagameAudioCollection> sounds);

  core::Event<> PlayAgain;  // the player wants another match; this one isn't shown any longer

  bool IsWon() const { return _isWon; }

  void Show(const Services& frame, std::shared_ptr<presentation::GameplayViewController> match) override;
  void SetupActions(std::function<void()> unloadGameplay, std::function<void()> exit) override;
  void SetupResults(const core::OrderedMap<std::string, match::EndMatchPlayerResult>& byPublicId) override;
  void ShowTapToContinue() override {}
  bool VictoryAnimationCompleted() const override { return _result != nullptr; }
  void ShowEmoji(int32_t gameId, const std::string& emojiId) override;
  void ShowSpeech(int32_t gameId, const std::string& speechId) override;

 private:
  void ShowResult();
  void Leave() { _exit(); }
  void OnSwipeSettings();

  const std::string _playerId;
  const std::shared_ptr<const MetagameAudioCollection> _sounds;
  const core::Ref<presentation::EndMatchCamera> _endCamera;
  Services _services;
  std::shared_ptr<presentation::GameplayViewController> _screen;
  std::shared_ptr<presentation::ResultViewController> _result;
  std::function<void()> _exit;
  bool _isWon = false;
  presentation::ResultView::Player _player, _opponent;
};

}  // namespace ui
