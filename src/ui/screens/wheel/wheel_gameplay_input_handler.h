#pragma once

#include "engine/core/event.h"
#include "engine/core/vector.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/screens/wheel/ace_wheel_animations.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace presentation {
class SwipeLineTrail;
}

namespace ui {

// Turns a swipe upwards into the serve, once the wheel turns fast enough.
class WheelGameplayInputHandler : public core::Behaviour {
 public:
  static WheelGameplayInputHandler& Create(
      AceWheelAnimations& animations,
      std::shared_ptr<const configuration::IRuntimeConfiguration> configuration);

  core::Event<> ServeInput;                                // raised once
  std::function<bool()> IsCovered = [] { return false; };  // true while a popup needs the gamepad's cursor

  // The least cosine of a swipe's angle to the vertical, and its least length in pixels.
  void SetSwipeConfigurations(float wheelMinSwipeAngle, float wheelMinSwipeUnits);
  bool IsServe(core::Vector2 start, core::Vector2 end) const;
  void OnServeInput();  // no-op before the wheel turns fast enough

 protected:
  void Update() override;

 private:
  void EnableInputs();
  void ConsumeInputs(const std::vector<match::RawInput>& inputs);
  void ShowTrail(const match::RawInput& input);

  core::Ref<AceWheelAnimations> _aceWheelAnimations;
  core::Ref<presentation::GestureRecognizer> _gestureRecognizer;
  core::Ref<presentation::SwipeLineTrail> _swipeLineTrail;
  bool _inputsEnabled = false;
  float _wheelMinSwipeAngle = 0, _wheelMinSwipeUnits = 0;
};

}  // namespace ui
