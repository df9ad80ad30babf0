#pragma once

#include "engine/core/tween.h"
#include "engine/ui/button.h"
#include "ui/sound/button_sound_player.h"

namespace ui {

// Shrinks under the finger and clicks audibly: the button of all screens.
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
  core::Ref<core::Transform> TargetTransformOverride;  // shrinks in its place

  void OverrideOriginalScale(core::Vector3 scale) { _originalScale = scale; }
  void SimulateClick() { Click(); }  // silent and without a movement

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

  std::optional<core::Vector3> _originalScale;  // from its first press on
  core::Ref<core::Tween> _currentTween;
};

}  // namespace ui
