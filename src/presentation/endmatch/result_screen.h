#pragma once

#include "engine/core/event.h"
#include "ui/framework/view_controller.h"

namespace ui {
class Button;
class Text;
}  // namespace ui

namespace presentation {

class ResultView : public ui::CanvasView {
 public:
  static ResultView& Create();
  void Setup(bool isWon, const std::string& score);
  ui::Button& PlayAgainButton() const { return *_playAgain; }
  ui::Button& LeaveButton() const { return *_leave; }

 private:
  core::Ref<ui::Text> _title, _score;
  core::Ref<ui::Button> _playAgain, _leave;
};

// How a match ended, and another one.
class ResultScreen : public ui::ViewControllerImplementation<ResultView> {
 public:
  ResultScreen(bool isWon, const std::string& score);
  core::Event<> PlayAgain, Left;

 private:
  void OnPlayAgain();
  void OnLeave();
};

}  // namespace presentation
