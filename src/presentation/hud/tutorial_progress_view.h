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

// How far a player has come in what he is asked to do: a bar, in parts for two or four, with a marker that
// names the score. It fades once the goal is reached.
class GameplayTutorialProgressView : public ui::RegularView {
 public:
  static GameplayTutorialProgressView& Create(core::Transform& parent);

  // The goal before it, if it has just been reached, is seen first. Texts with holes: the single one gets score and
  // goal, the other, from a score of 2 on, the score alone.
  void GoalSetup(int32_t goal, std::string goalTextSingle, std::string goalTextMulti);
  void GoalUpdate(int32_t score);
  void GoalComplete() { GoalUpdate(_goal); }

 private:
  void ShowParts(int32_t count);

  core::Ref<ui::Group> _canvas;
  core::Ref<ui::RectTransform> _progressBar, _bgScore;
  core::Ref<ui::Image> _progressMaskFill, _scoreBg;
  core::Ref<ui::Text> _scoreLabel;
  std::vector<core::Ref<ui::Image>> _parts;  // of a bar for two or four
  int32_t _goal = 0;
  std::string _goalTextSingle, _goalTextMulti;
  core::Ref<core::Tween> _animAlpha;
  bool _hasFaded = false;       // or begun to
  std::function<void()> _next;  // goal, once that one has faded
};

}  // namespace presentation
