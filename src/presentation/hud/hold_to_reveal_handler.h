#pragma once

#include "engine/ui/pointers.h"

namespace presentation {

// Tells when a widget begins to be held and when it is let go. A gamepad's button may hold it as well.
class HoldToRevealHandler : public core::Behaviour, public ui::PressHandler {
 public:
  using Clock = std::function<float()>;  // in seconds

  HoldToRevealHandler();
  // Callbacks may be absent. Without a clock the present one stays: real time, until another was given.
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
