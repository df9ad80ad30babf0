#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ease.h"
#include "engine/core/tween.h"

namespace ui {
class RectTransform;
class Text;
}  // namespace ui

namespace presentation {

class SignatureMoveRudaraBallHudAnimations;

// How often a signature move has triggered: slides out from behind its ball, and rolls its number.
class SignatureMoveStacksHudAnimations : public core::Behaviour {
 public:
  static constexpr float Width = 84, Height = 44;
  // If `contentRight`, the number lies to the right of its ball.
  static SignatureMoveStacksHudAnimations& Create(core::Transform& parent,
                                                  SignatureMoveRudaraBallHudAnimations& ball,
                                                  bool contentRight);

  void StacksMotionIn(bool isPercentage);
  void StacksMotionOut();  // then the ball turns grey
  void IncreaseStacks(int32_t stackValue, float stackDelay) { Roll(stackValue, stackDelay, 50); }
  void DecreaseStacks(int32_t stackValue, float stackDelay) { Roll(stackValue, stackDelay, -50); }
  void KillAnimations();

 private:
  std::string Written(int32_t value) const;
  void Roll(int32_t stackValue, float stackDelay, float from);
  core::Tween& Slide(core::Transform& part, float x, float seconds, core::Ease ease) const;

  core::Ref<SignatureMoveRudaraBallHudAnimations> _ball;
  core::Ref<ui::RectTransform> _stacksBase, _stacksStroke, _internalContent;
  core::Ref<ui::Text> _currentStack, _nextStack;
  core::Ref<core::Tween> _stackAnimationSequence, _stackNumberAnimationSequence;
  float _side = 1;  // the ball's side, from which the plate slides in: 1 is right, −1 left
  bool _isPercentage = false;
};

}  // namespace presentation
