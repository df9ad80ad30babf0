#pragma once

#include "engine/ui/pointers.h"

namespace presentation {

// Reports when the player begins to hold the widget on its object, and when they let go. For a gamepad's
// button, call Press and Release.
class HoldToRevealHandler : public core::Behaviour, public ui::PressHandler {
 public:
  using Clock = std::function<float()>;  // in seconds

  HoldToRevealHandler();
  // Callbacks may be null. If `now` is null, the current clock stays. The initial clock runs in real time.
  void Setup(std::function<void()> onPress, std::function<void(float heldSeconds)> onRelease,
             Clock now = nullptr);
  void Press();
  void Release();

  void OnPress(const ui::Pointer&) override { Press(); }
  void OnLeave(const ui::Pointer&) override { Release(); }
  void OnRelease(const ui::Pointer&) override { Release(); }

 protected:
  void OnDisable() override { Release(); }

 private:
  std::function<void()> _onPress;
  std::function<void(float)> _onRelease;
  Clock _now;
  bool _pressed = false;
  float _pressTime = 0;
};

}  // namespace presentation
