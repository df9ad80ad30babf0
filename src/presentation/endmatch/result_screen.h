#pragma once

#include "engine/core/event.h"
#include "ui/framework/view_controller.h"

namespace ui {
class Button;
class Image;
class Text;
}  // namespace ui

namespace presentation {

class ResultView : public ui::CanvasView {
 public:
  struct Player {
    std::string Name, Look;
    int32_t Score = 0;
  };
  static ResultView& Create(bool isWon, const Player& player, const Player& opponent);
  ui::Button& PlayAgainButton() const { return *_playAgain; }
  ui::Button& LeaveButton() const { return *_leave; }
  ui::Button& SwipeSettingsButton() const { return *_swipeSettings; }

 private:
  void Enter(ui::Text& title, ui::Image& plate);
  core::Ref<ui::Button> _playAgain, _leave, _swipeSettings;
};

// How a match ended, and another one.
class ResultScreen : public ui::ViewControllerImplementation<ResultView> {
 public:
  ResultScreen(bool isWon, const ResultView::Player& player, const ResultView::Player& opponent);
  core::Event<> PlayAgain, Left, SwipeSettings;

 private:
  void OnPlayAgain();
  void OnLeave();
  void OnSwipeSettings();
};

}  // namespace presentation
