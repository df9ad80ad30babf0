#pragma once

#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace devtools {

// Opens the menu when it is tapped four times, each within three seconds of the last, or held for a second.
// It is only visible while it is held.
class DebugInvisibleButton : public ui::Button {
 public:
  static DebugInvisibleButton& Create(core::Transform& parent);

  core::Event<> Held;
  bool ShouldOpenMenu();  // true only once

  void OnClick(const ui::Pointer& pointer) override;
  void OnPress(const ui::Pointer& pointer) override;
  void OnLeave(const ui::Pointer& pointer) override;
  void OnRelease(const ui::Pointer& pointer) override;

 protected:
  void Update() override;

 private:
  void ResetPointer();

  core::Ref<ui::Image> _image;
  int _clickCount = 0;
  double _lastClick = 0;
  bool _isPointerDown = false;
  float _pointerDownTimer = 0;
};

}  // namespace devtools
