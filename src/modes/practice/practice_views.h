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

  core::Event<> ExitClicked;

  void SetupTime(float time);
  void SetupScore(int32_t score);  // counts up to it
  void SetupHighscore(int32_t highscore);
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

  core::Event<> HomeClicked;

  void Setup(int32_t score, int32_t formerBest);

 private:
  core::Ref<ui::Text> _textScore, _textHighscore;
};

// Shown after a run: its score, the former best score or that this is a record, and a button that leads home.
class PracticeEndViewController final : public ui::ViewControllerImplementation<PracticeEndView> {
 public:
  core::Event<> Closed;

  PracticeEndViewController(int32_t score, int32_t formerBest);

 protected:
  void Back() override { Closed.Raise(); }
};

// Shows how something is done, until the player goes on.
class PracticeAnimatedView : public core::Behaviour {
 public:
  static PracticeAnimatedView& Create(core::Transform& parent);

  core::Event<> ContinueClicked;

  void Show();
  void Dismiss();
  void SetAnimatedView(core::SceneObject& animatedImage);

 private:
  core::Ref<core::Transform> _referenceTransform;
};

}  // namespace modes
