#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"

namespace configuration {
struct SwipeCalibrationConfiguration;
}
namespace ui {
class Slider;
class Text;
}  // namespace ui

namespace presentation {

// A slider for how sensitive swipes are. Values are offsets to the usual sensitivity.
class SwipeCalibrationView : public ui::PopupView {
 public:
  static SwipeCalibrationView& Create();

  core::Event<> ResetClicked, ApplyClicked;

  void Setup(float initialSensitivity, float defaultSensitivity, float minRange, float maxRange);
  float SensitivityModifier() const;

 private:
  void UpdateSwipeSensitivity(float newValue);

  core::Ref<ui::Slider> _slider;
  core::Ref<ui::Text> _labelSensitivityValue, _labelAssistiveText;
  core::Ref<ui::AnimatedButton> _buttonResetDefault, _buttonApply;
  float _savedSensitivity = 0, _defaultSensitivity = 0;
};

// Lets players choose their swipes' sensitivity. Nothing changes before they apply it.
class SwipeCalibrationViewController final : public ui::PopupViewController<SwipeCalibrationView> {
 public:
  explicit SwipeCalibrationViewController(const ui::Services& services);

  core::Event<float> SensitivityUpdated;

  static std::optional<float> ChosenSensitivity();  // nullopt if the player never applied one

 protected:
  void Present() override;

 private:
  const configuration::SwipeCalibrationConfiguration& Usual() const;
  void ResetDefaults();
  void ApplySettings();
  void Setup(float value);
  void Changed(float value);

  const ui::Services _services;
};

std::shared_ptr<SwipeCalibrationViewController> CreateSwipeCalibrationViewController(
    const ui::Services& services);

// The buttons over the endless practice: one to leave, one to open the sensitivity slider.
class PracticeCalibrationView : public ui::RegularView {
 public:
  static PracticeCalibrationView& Create(core::Transform& screen);

  core::Event<> BackClicked, AdjustSensitivityClicked;

  void SetDebugMessage(const std::string& message);

 protected:
  void Update() override;

 private:
  core::Ref<ui::Text> _labelDebugMessage;
};

}  // namespace presentation
