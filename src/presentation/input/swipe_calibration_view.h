#pragma once

#include "ui/framework/view_controller.h"

namespace ui {
class Button;
class Slider;
class Text;
}  // namespace ui

namespace match {
struct SwipeCalibrationConfiguration;
}

namespace presentation {

// A slider for how sensitive swipes are. Values are offsets to the usual sensitivity.
class SwipeCalibrationView : public ui::CanvasView {
 public:
  static SwipeCalibrationView& Create();

  void Setup(float initialSensitivity, float defaultSensitivity, float minRange, float maxRange);
  void SetupCallbacks(std::function<void()> resetCallback, std::function<void(float)> applyCallback,
                      std::function<void()> backCallback);
  float SensitivityModifier() const;

 private:
  void UpdateSwipeSensitivity(float newValue);

  core::Ref<ui::Slider> _slider;
  core::Ref<ui::Text> _labelSensitivityValue, _labelAssistiveText;
  core::Ref<ui::Button> _buttonResetDefault, _buttonApply, _buttonBack, _buttonBackground;
  float _savedSensitivity = 0, _defaultSensitivity = 0;
};

// Lets the player choose it. Nothing changes before he applies it.
class SwipeCalibrationViewController final : public ui::ViewControllerImplementation<SwipeCalibrationView> {
 public:
  explicit SwipeCalibrationViewController(const match::SwipeCalibrationConfiguration& configuration);

  void SetupCloseCallback(std::function<void()> callback) { _closeCallback = std::move(callback); }
  void SetupSensitivityUpdateCallback(std::function<void(float)> callback) {
    _sensitivityUpdateCallback = std::move(callback);
  }

  static std::optional<float> ChosenSensitivity();  // none: he never applied one

 protected:
  void Present() override;
  void Back() override { _closeCallback(); }

 private:
  void ResetDefaults();
  void ApplySettings(float modifiedValue);
  void Changed(float value);

  const match::SwipeCalibrationConfiguration& _configuration;
  std::function<void()> _closeCallback;
  std::function<void(float)> _sensitivityUpdateCallback;
};

// Lies over the endless practice, from which the slider is reached.
class PracticeCalibrationView : public ui::RegularView {
 public:
  static PracticeCalibrationView& Create(core::Transform& screen);

  void SetupCallbacks(std::function<void()> backCallback, std::function<void()> adjustSensitivityCallback);
  void SetDebugMessage(const std::string& message);

 private:
  core::Ref<ui::Button> _buttonBack, _buttonAdjustSensitivity;
  core::Ref<ui::Text> _labelDebugMessage;
};

}  // namespace presentation
