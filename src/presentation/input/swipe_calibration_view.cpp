#include "presentation/input/swipe_calibration_view.h"

#include "engine/core/format.h"
#include "engine/core/preferences.h"
#include "engine/ui/canvas.h"
#include "engine/ui/slider.h"
#include "match/simulation/config/runtime_configuration.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/theme/widgets.h"

namespace presentation {

using core::Preferences;
using ui::Localizer;
namespace theme = ui::theme;

namespace {

constexpr float kDepth = 7;  // over a match's result
constexpr const char* kPreference = "SwipeSensitivityModifier";

template <class F>
void Replace(ui::Button& button, F onClick) {
  button.Clicked.Clear();
  button.Own(button.Clicked.Add(std::move(onClick)));
}

ui::Button& AddButton(theme::Parent parent, const char* name, const char* key,
                      const ui::theme::ButtonStyle& style) {
  ui::Button& button = theme::CreateButton(parent, "", style);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), ui::ToFirstUpper(Localizer::Localize(key)));
  button.GetObject().name = name;
  return button;
}

// Nothing to do looks grey.
void SetWanted(ui::Button& button, bool isWanted, const ui::theme::ButtonStyle& style) {
  theme::Dress(button, isWanted ? style : ui::theme::ButtonStyle::Grey);
  button.SetInteractable(isWanted);
}

}  // namespace

SwipeCalibrationView& SwipeCalibrationView::Create() {
  auto& view = ui::Canvas::Create("SwipeCalibrationView", kDepth).GetObject().Add<SwipeCalibrationView>();
  ui::Image& ground = theme::CreatePanel(view, {}, theme::Backdrop);
  ground.GetRect().Fill();
  ground.GetObject().name = "_buttonBackground";
  view._buttonBackground = &ground.GetObject().Add<ui::Button>();

  const theme::PopupFrame popup = theme::CreatePopup(view, "", 1000);
  Localizer::ApplyLocalization(&popup.title, "settings_swipe_label");
  const auto text = [&](float height, const theme::Lettering& lettering) {
    return &theme::Place(theme::CreateText(popup.panel, "", lettering), {0, height}, {860, 110});
  };
  view._labelSensitivityValue = text(240, theme::Strong(theme::Ink, 76));
  view._slider = &theme::Place(theme::CreateSlider(popup.panel), {0, 110}, {760, 110});
  view._slider->GetObject().name = "_slider";
  view._labelAssistiveText = text(-20, theme::Plain(theme::SoftInk, 42).Wrapped());
  view._buttonResetDefault =
      &theme::Place(AddButton(popup.panel, "_buttonResetDefault", "button_reset", theme::ButtonStyle::Orange),
                    {-230, -170}, {420, theme::ButtonHeight});
  view._buttonApply =
      &theme::Place(AddButton(popup.panel, "_buttonApply", "button_apply", theme::ButtonStyle::Green),
                    {230, -170}, {420, theme::ButtonHeight});
  view._buttonBack =
      &theme::Place(AddButton(popup.panel, "_buttonBack", "button_back", theme::ButtonStyle::Blue), {0, -350},
                    {420, theme::ButtonHeight});
  view._slider->Changed.Add<&SwipeCalibrationView::UpdateSwipeSensitivity>(&view);
  return view;
}

void SwipeCalibrationView::Setup(float initialSensitivity, float defaultSensitivity, float minRange,
                                 float maxRange) {
  _slider->SetRange(minRange, maxRange);
  _slider->SetValue(initialSensitivity);
  _savedSensitivity = _slider->Value();
  _defaultSensitivity = core::Clamp(defaultSensitivity, minRange, maxRange);
  UpdateSwipeSensitivity(_slider->Value());
}

void SwipeCalibrationView::SetupCallbacks(std::function<void()> resetCallback,
                                          std::function<void(float)> applyCallback,
                                          std::function<void()> backCallback) {
  Replace(*_buttonResetDefault, std::move(resetCallback));
  Replace(*_buttonApply, [this, apply = std::move(applyCallback)] { apply(_slider->Value()); });
  Replace(*_buttonBackground, backCallback);
  Replace(*_buttonBack, std::move(backCallback));
}

float SwipeCalibrationView::SensitivityModifier() const { return _slider->Value(); }

void SwipeCalibrationView::UpdateSwipeSensitivity(float newValue) {
  const int32_t percent = core::RoundToInt32(newValue * 100);
  Localizer::ApplyLocalization(_labelAssistiveText.Get(), percent > 0   ? "swipe_short_tip"
                                                          : percent < 0 ? "swipe_long_tip"
                                                                        : "swipe_default_tip");
  if (core::Approximately(newValue, 0))
    Localizer::ApplyLocalization(_labelSensitivityValue.Get(), "label_default");
  else
    _labelSensitivityValue->SetText(core::FormatNumber(newValue, "+0%;-0%"));
  SetWanted(*_buttonApply, !core::Approximately(newValue, _savedSensitivity), theme::ButtonStyle::Green);
  SetWanted(*_buttonResetDefault, !core::Approximately(newValue, _defaultSensitivity),
            theme::ButtonStyle::Orange);
}

SwipeCalibrationViewController::SwipeCalibrationViewController(
    const match::SwipeCalibrationConfiguration& configuration)
    : ViewControllerImplementation(SwipeCalibrationView::Create()), _configuration(configuration) {}

std::optional<float> SwipeCalibrationViewController::ChosenSensitivity() {
  if (!Preferences::Has(kPreference)) return std::nullopt;
  return Preferences::GetFloat(kPreference);
}

void SwipeCalibrationViewController::Present() {
  TView().SetupCallbacks([this] { ResetDefaults(); }, [this](float value) { ApplySettings(value); },
                         [this] { Back(); });
  TView().Setup(ChosenSensitivity().value_or(_configuration.DefaultValue), _configuration.DefaultValue,
                _configuration.MinRange, _configuration.MaxRange);
}

void SwipeCalibrationViewController::ResetDefaults() {
  Preferences::Delete(kPreference);
  Changed(_configuration.DefaultValue);
}

void SwipeCalibrationViewController::ApplySettings(float modifiedValue) {
  Preferences::SetFloat(kPreference, modifiedValue);
  Changed(modifiedValue);
}

void SwipeCalibrationViewController::Changed(float value) {
  Preferences::Save();
  TView().Setup(value, _configuration.DefaultValue, _configuration.MinRange, _configuration.MaxRange);
  if (_sensitivityUpdateCallback) _sensitivityUpdateCallback(value);
  constexpr float height = 0.2f;
  ui::ShortLivedMessageView::Create("SettingsSaved", height)
      .Setup(Localizer::Localize("settings_saved").Text, nullptr);
}

PracticeCalibrationView& PracticeCalibrationView::Create(core::Transform& screen) {
  ui::RectTransform& rect = ui::RectTransform::Create("PracticeCalibrationView", &screen);
  rect.Fill();
  auto& view = rect.GetObject().Add<PracticeCalibrationView>();
  const auto corner = [&](ui::Button& button, float side) {
    ui::RectTransform& place = theme::RectOf(button);
    place.SetAnchors({side, 0}, {side, 0});
    place.SetSize({460, theme::ButtonHeight});
    place.SetOffset({side > 0 ? -270.f : 270.f, 150});
    return &button;
  };
  view._buttonBack = corner(AddButton(rect, "_buttonBack", "button_back", theme::ButtonStyle::Blue), 0);
  view._buttonAdjustSensitivity = corner(
      AddButton(rect, "_buttonAdjustSensitivity", "button_adjust_sensitivity", theme::ButtonStyle::Green), 1);
  view._labelDebugMessage = &theme::Place(theme::CreateText(rect, ""), {0, -800}, {1000, 60});
  view._labelDebugMessage->GetObject().SetActive(false);
  return view;
}

void PracticeCalibrationView::SetupCallbacks(std::function<void()> backCallback,
                                             std::function<void()> adjustSensitivityCallback) {
  Replace(*_buttonBack, std::move(backCallback));
  Replace(*_buttonAdjustSensitivity, std::move(adjustSensitivityCallback));
}

void PracticeCalibrationView::SetDebugMessage(const std::string& message) {
  _labelDebugMessage->GetObject().SetActive(true);
  _labelDebugMessage->SetText(message);
}

}  // namespace presentation
