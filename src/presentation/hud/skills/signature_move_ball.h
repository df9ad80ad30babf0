#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"

namespace ui {
class Image;
}

namespace presentation {

class SignatureMoveStacksHudAnimations;

// The ball that stands for a signature move: grey, bursting into colour, turning while the move works.
class SignatureMoveRudaraBallHudAnimations : public core::Behaviour {
 public:
  static constexpr float Size = 54;
  static SignatureMoveRudaraBallHudAnimations& Create(core::Transform& parent);
  void SetStacks(SignatureMoveStacksHudAnimations& stacks) { _stacks = &stacks; }

  void SMActivation(bool stackable, bool isPercentage);
  void SMDeactivation();
  void KillAnimations();

  bool IsColored() const { return _isColored; }

 private:
  void SetColored(bool colored);
  void Burst();
  void SMIdleMotion();

  core::Ref<ui::Image> _rudaraBall, _rudaraBallLines, _glow, _shine01, _shine02, _shineActivation, _explosion;
  core::Ref<SignatureMoveStacksHudAnimations> _stacks;
  core::Ref<core::Tween> _animationSequence;
  bool _isColored = true;
};

}  // namespace presentation
