#pragma once

#include "ui/framework/view_controller.h"

namespace ui {
class Button;
class Text;
}  // namespace ui

namespace modes {

// Over practice against the clock: the time that is left, the score, the best one so far, and the way out.
class PracticeTimeTrialView : public ui::RegularView {
 public:
  static constexpr float InitialTime = 60;  // seconds
  static PracticeTimeTrialView& Create(core::Transform& parent);

  std::function<void()> OnExitCallback;

  void SetupTime(float time);
  void SetupScore(int32_t score);  // counts up to it
  void SetupHighscore(int32_t highscore);
  void SetExitButtonEnabled(bool enabled);
  void OnExit() {
    if (OnExitCallback) OnExitCallback();
  }
  void Dismiss();

 private:
  core::Routine CountUp(int32_t from, int32_t to);

  core::Ref<ui::Text> _textTime, _textScore, _textHighscore;
  core::Ref<ui::Button> _exitButton;
  int32_t _currentScore = 0, _shownSeconds = -1;
};

class PracticeEndView : public ui::CanvasView {
 public:
  static PracticeEndView& Create();
  void Setup(std::function<void()> homeCallback, int32_t highscore);
  void SetupScore(int32_t score);
  void PressedHome() { _homeCallback(); }

 private:
  core::Ref<ui::Text> _textScore, _textHighscore;
  std::function<void()> _homeCallback;
};

// After a run: its score, the best one, and the way home.
class PracticeEndViewController final : public ui::ViewControllerImplementation<PracticeEndView> {
 public:
  using ViewControllerImplementation::ViewControllerImplementation;
  void Setup(std::function<void()> homeCallback, int32_t highscore);
  void SetupScore(int32_t score) { TView().SetupScore(score); }
  void Close() { _homeCallback(); }

 protected:
  void Back() override { Close(); }

 private:
  std::function<void()> _homeCallback;
};

// Shows how something is done, until the player goes on.
class PracticeAnimatedView : public core::Behaviour {
 public:
  static PracticeAnimatedView& Create(core::Transform& parent);
  void Show();
  void Dismiss();
  void SetAnimatedView(core::SceneObject& animatedImage);
  void SetupContinueAction(std::function<void()> action) { _continueAction = std::move(action); }
  void OnContinue() {
    if (_continueAction) _continueAction();
  }

 private:
  core::Ref<core::Transform> _referenceTransform;
  std::function<void()> _continueAction;
};

}  // namespace modes
