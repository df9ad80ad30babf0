#pragma once

#include "ui/screens/season/battle_pass_state.h"
#include "ui/theme/widgets.h"

namespace core {
class Tween;
}

namespace ui {

// Shows how far it is to the next level of a season, and the badge of its tier. Points that the player hasn't
// seen yet arrive with an animation:
//
//   bar.SetupProgressBar(state);
//   bar.ProgressBarAnimationStarted();
//   bar.ProgressBarAnimation(5);                 // for each group of points that lands
//   bar.ProgressBarAnimationCompleted(newState);
class BattlePassProgressBarView : public core::Behaviour {
 public:
  enum class Layout : uint8_t { HomeButton, Pass };  // the badge above the bar, or at its end
  static BattlePassProgressBarView& Create(theme::Parent parent, Layout layout);  // fills its parent

  core::Event<> Progressed, BadgeChanged, BadgeClapped;  // for sounds
  core::Event<> AnimationFinished;

  void SetupProgressBar(const BattlePassState& state);
  void ProgressBarAnimationStarted();
  void ProgressBarAnimation(float step);
  void ProgressBarAnimationCompleted(const BattlePassState& state);  // call once for each start
  void SetLine(core::Color color);                                   // the outline of its texts
  core::Transform& ClaimAnimationTarget() const;                     // where points fly to

 private:
  void Draw(float score, int32_t targetScore);
  void SetLevel(int32_t level);
  void PlayTierUp();
  core::Tween& Count(float from, float to, int32_t targetScore, float seconds);
  void FinishProgressAnimation(const BattlePassState& state);

  core::Ref<Bar> _progressBar;
  core::Ref<Text> _progressText, _trackLevelText, _allDoneProgress;  // no _progressText on the home screen
  core::Ref<Image> _badge, _light, _points;
  std::shared_ptr<Sprite> _currentTier;
  float _score = 0;
  int32_t _targetScore = 0, _level = 0;
  int32_t _animationCount = 0;  // animations started, but not completed
  bool _unlockedMilestone = false;
};

}  // namespace ui
