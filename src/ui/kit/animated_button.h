#pragma once

#include "engine/core/tween.h"
#include "engine/ui/button.h"
#include "ui/sound/button_sound_player.h"

namespace ui {

// The standard button of all screens: it shrinks while pressed and plays a sound when clicked.
//
//   auto& buy = theme::CreateButton<AnimatedButton>(panel, "BUY", ButtonStyle::Green);
//   buy.SoundType = ButtonSoundType::ShopConfirm;
class AnimatedButton : public Button {
 public:
  CLONEABLE(AnimatedButton)
  AnimatedButton() = default;
  AnimatedButton(const AnimatedButton& other);

  ButtonSoundType SoundType = ButtonSoundType::Default;
  float ScaleFactor = 0.95f;  // while it is pressed
  bool ScaleAxisX = true, ScaleAxisY = true;
  core::Ref<core::Transform> TargetTransformOverride;  // shrinks in place of the button itself

  void OverrideOriginalScale(core::Vector3 scale) { _originalScale = scale; }
  void SimulateClick() { Click(); }  // without sound or animation

  void OnPress(const Pointer&) override;
  void OnLeave(const Pointer& pointer) override { OnRelease(pointer); }
  void OnReturn(const Pointer& pointer) override { OnPress(pointer); }
  void OnRelease(const Pointer&) override;
  void OnClick(const Pointer&) override;

 protected:
  void OnCloned(const core::Copies& copies) override { copies.Follow(TargetTransformOverride); }

 private:
  core::Transform& TargetTransform() const;
  void ScaleTo(core::Vector3 scale);

  std::optional<core::Vector3> _originalScale;  // set by the first press, unless overridden
  core::Ref<core::Tween> _currentTween;
};

}  // namespace ui
