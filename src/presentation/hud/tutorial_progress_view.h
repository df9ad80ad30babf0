#pragma once

#include "engine/core/tween.h"
#include "ui/framework/view.h"

namespace ui {
class Group;
class Image;
class RectTransform;
class Text;
}  // namespace ui

namespace presentation {

// A bar that shows how far a player has come with a task, with a marker that names the score. For a goal of
// two or four, the bar is in parts. It fades once the goal is reached.
class GameplayTutorialProgressView : public ui::RegularView {
 public:
  static GameplayTutorialProgressView& Create(core::Transform& parent);

  // A goal that has just been reached fades before the new one shows. `goalTextSingle` has placeholders for
  // score and goal. `goalTextMulti` is used from a score of 2, and has a placeholder for the score alone.
  void GoalSetup(int32_t goal, std::string goalTextSingle, std::string goalTextMulti);
  void GoalUpdate(int32_t score);
  void GoalComplete() { GoalUpdate(_goal); }

 private:
  void ShowParts(int32_t count);

  core::Ref<ui::Group> _canvas;
  core::Ref<ui::RectTransform> _progressBar, _bgScore;
  core::Ref<ui::Image> _progressMaskFill, _scoreBg;
  core::Ref<ui::Text> _scoreLabel;
  std::vector<core::Ref<ui::Image>> _parts;  // only for a goal of two or four
  int32_t _goal = 0;
  std::string _goalTextSingle, _goalTextMulti;
  core::Ref<core::Tween> _animAlpha;
  bool _hasFaded = false;       // or begun to
  std::function<void()> _next;  // sets the next goal once this one has faded
};

}  // namespace presentation
