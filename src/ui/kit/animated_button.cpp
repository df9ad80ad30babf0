/*
 * Shrinks a target transform while the button is held and scales it back on release or when the
 * pointer leaves, with ScaleTo replacing the running tween each time.
 */
#include "ui/kit/animated_button.h"

#include "engine/core/scene_object.h"

namespace ui {

AnimatedButton::AnimatedButton(const AnimatedButton& other)
    : Button(other),
      SoundType(other.SoundType),
      ScaleFactor(other.ScaleFactor),
      ScaleAxisX(other.ScaleAxisX),
      ScaleAxisY(other.ScaleAxisY),
      TargetTransformOverride(other.TargetTransformOverride) {}

core::Transform& AnimatedButton::TargetTransform() const {
  return TargetTransformOverride ? *TargetTransformOverride : GetTransform();
}

void AnimatedButton::OnPress(const Pointer&) {
  if (!IsInteractable()) return;
  // Recorded only once: a press during the return tween would otherwise take a half-restored scale
  // as the original.
  if (!_originalScale) _originalScale = TargetTransform().LocalScale();
  core::Vector3 pressed = *_originalScale;
  if (ScaleAxisX) pressed.x *= ScaleFactor;
  if (ScaleAxisY) pressed.y *= ScaleFactor;
  ScaleTo(pressed);
}

void AnimatedButton::OnRelease(const Pointer&) {
  // Doesn't ask whether the button is interactable, so one disabled while held still grows back.
  if (_originalScale) ScaleTo(*_originalScale);
}

void AnimatedButton::ScaleTo(core::Vector3 scale) {
  constexpr float seconds = 0.1f;
  // Killed even if the scale already matches, or the old tween would move it away again.
  if (_currentTween) _currentTween->Kill();
  if (TargetTransform().LocalScale() != scale)
    _currentTween = &core::TweenLocalScale(TargetTransform(), scale, seconds).InRealTime();
}

void AnimatedButton::OnClick(const Pointer&) {
  if (!IsInteractable()) return;
  Click();  // may choose another sound, or destroy this
  ButtonSoundPlayer::PlaySound(SoundType);
}

}  // namespace ui
