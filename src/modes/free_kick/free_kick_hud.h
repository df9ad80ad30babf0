#pragma once

#include "ui/framework/view_controller.h"

namespace ui {
class FxActionPlayer;
class Text;
}  // namespace ui

namespace modes {

// Shown over a free kick match: the goals, the balls left, and finally the result.
class FreeKickGameplayHUDView : public ui::RegularView {
 public:
  static FreeKickGameplayHUDView& Create(core::Transform& parent);

  core::Event<> ExitClicked;

  void UpdateScore(int32_t score, int32_t maxScore);
  void UpdateBallsRemaining(int32_t remaining);
  void ShowEndGamePopup(int32_t score, int32_t maxScore);

 private:
  void CreateEndGamePopup();

  core::Ref<ui::Text> _textScore, _textBallsRemaining, _endGameScore;
  core::Ref<core::SceneObject> _endGamePopup;
  core::Ref<ui::FxActionPlayer> _endGamePopupAnimation;
};

// Lives and dies with the match's screen.
class FreeKickGameplayHUDViewController final
    : public ui::ViewControllerImplementation<FreeKickGameplayHUDView> {
 public:
  explicit FreeKickGameplayHUDViewController(core::Transform& screen);

  void SetShown(bool isShown);
  void UpdateScore(int32_t score, int32_t maxScore);
  void UpdateBallsRemaining(int32_t launched, int32_t totalBalls);
  void ShowEndGamePopup(int32_t score, int32_t maxScore, std::function<void()> onExitClicked);

 private:
  void OnExit();

  std::function<void()> _onExitClicked;
};

}  // namespace modes
