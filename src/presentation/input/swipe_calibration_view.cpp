/*
 * Builds the popup for choosing a swipe sensitivity and the buttons laid over the practice screen.
 * The popup's view only displays values and raises events, while its controller reads the
 * configuration, stores the choice in the preferences and tells listeners. Each time it is
 * presented, and after each apply or reset, the controller passes the current value back through
 * the view's Setup, which makes it the reference for the buttons. Slider moves in between change
 * just the labels and the buttons' state.
 */
#include "presentation/input/swipe_calibration_view.h"

#include "configuration/app_preferences.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/slider.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/gamepad_input.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/short_lived_message_view.h"
#include "ui/theme/widgets.h"

namespace presentation {

using ui::Localizer;
namespace theme = ui::theme;

namespace {

// The button starts with an empty caption, which is then bound to the localized text with its
// first letter in upper case.
ui::AnimatedButton& CreateAction(theme::Parent parent, const char* name, const char* key,
                                 const theme::ButtonStyle& style) {
  ui::AnimatedButton& button = ui::CreateTextButton(parent, name, "", style);
  Localizer::ApplyLocalization(&theme::CaptionOf(button), ui::ToFirstUpper(Localizer::Localize(key)));
  return button;
}

// Greys a button out while it has nothing to do.
void SetWanted(ui::Button& button, bool isWanted, const ui::theme::ButtonStyle& style) {
  // The caller passes the usual style each time, so the button regains its own colour once it is
  // wanted again.
  theme::Dress(button, isWanted ? style : ui::theme::ButtonStyle::Grey);
  button.SetInteractable(isWanted);
}

}  // namespace

SwipeCalibrationView& SwipeCalibrationView::Create() {
  auto& view = PopupView::Create<SwipeCalibrationView>("SwipeCalibrationView", "settings_swipe_label", 1000);
  view.CloseOnBackgroundTouch();
  const auto text = [&](float height, const theme::Lettering& lettering) {
    return &theme::Place(theme::CreateText(view.Panel(), "", lettering), {0, height}, {860, 110});
  };
  view._labelSensitivityValue = text(240, theme::Strong(theme::Ink, 76));
  view._slider = &theme::Place(theme::CreateSlider(view.Panel()), {0, 110}, {760, 110});
  view._slider->GetObject().name = "_slider";
  view._labelAssistiveText = text(-20, theme::Plain(theme::SoftInk, 42).Wrapped());
  const auto button = [&](const char* name, const char* key, const theme::ButtonStyle& style,
                          core::Vector2 place) {
    return &theme::Place(CreateAction(view.Panel(), name, key, style), place, {420, theme::ButtonHeight});
  };
  view._buttonResetDefault =
      button("_buttonResetDefault", "button_reset", theme::ButtonStyle::Orange, {-230, -170});
  view._buttonApply = button("_buttonApply", "button_apply", theme::ButtonStyle::Green, {230, -170});
  // Clicks are passed on as the view's own events. The controller subscribes to them and decides
  // what is stored.
  view._buttonResetDefault->Clicked.Add<&SwipeCalibrationView::ResetClicked>(&view);
  view._buttonApply->Clicked.Add<&SwipeCalibrationView::ApplyClicked>(&view);
  button("_buttonBack", "button_back", theme::ButtonStyle::Blue, {0, -350})
      ->Clicked.Add<&SwipeCalibrationView::CloseClicked>(&view);
  view._slider->Changed.Add<&SwipeCalibrationView::UpdateSwipeSensitivity>(&view);
  return view;
}

// Must run before the view is used, as it sets the range and both values that the buttons are
// compared with.
void SwipeCalibrationView::Setup(float initialSensitivity, float defaultSensitivity, float minRange,
                                 float maxRange) {
  _slider->SetRange(minRange, maxRange);
  _slider->SetValue(initialSensitivity);
  // Read back from the slider instead of taken from the argument, so that the comparison for the
  // apply button uses the value the slider really holds.
  _savedSensitivity = _slider->Value();
  // Clamped so that the slider can reach it: a default of 0.5 in a range up to 0.3 becomes 0.3,
  // and the reset button can still turn grey there.
  _defaultSensitivity = core::Clamp(defaultSensitivity, minRange, maxRange);
  // Called last and directly, so that labels and buttons match the new reference values even if
  // the slider did not move.
  UpdateSwipeSensitivity(_slider->Value());
}

float SwipeCalibrationView::SensitivityModifier() const { return _slider->Value(); }

void SwipeCalibrationView::UpdateSwipeSensitivity(float newValue) {
  // Rounded to whole percent to choose the tip: 0.15 gives 15, the short tip and a label of +15%,
  // while -0.2 gives -20, the long tip and -20%.
  const int32_t percent = core::RoundToInt32(newValue * 100);
  Localizer::ApplyLocalization(_labelAssistiveText.Get(), percent > 0   ? "swipe_short_tip"
                                                          : percent < 0 ? "swipe_long_tip"
                                                                        : "swipe_default_tip");
  if (core::Approximately(newValue, 0))
    Localizer::ApplyLocalization(_labelSensitivityValue.Get(), "label_default");
  else
    _labelSensitivityValue->SetText(core::FormatNumber(newValue, "+0%;-0%"));
  // Each button is active only while it would change something: apply when the slider differs from
  // the saved value, reset when it differs from the default.
  SetWanted(*_buttonApply, !core::Approximately(newValue, _savedSensitivity), theme::ButtonStyle::Green);
  SetWanted(*_buttonResetDefault, !core::Approximately(newValue, _defaultSensitivity),
            theme::ButtonStyle::Orange);
}

SwipeCalibrationViewController::SwipeCalibrationViewController(const ui::Services& services)
    : PopupViewController(SwipeCalibrationView::Create()), _services(services) {
  TView().ResetClicked.Add<&SwipeCalibrationViewController::ResetDefaults>(this);
  TView().ApplyClicked.Add<&SwipeCalibrationViewController::ApplySettings>(this);
}

std::shared_ptr<SwipeCalibrationViewController> CreateSwipeCalibrationViewController(
    const ui::Services& services) {
  return core::Make<SwipeCalibrationViewController>(services);
}

// An applied value of 0 is a real choice and differs from nullopt, which makes Present fall back
// on the configured default.
std::optional<float> SwipeCalibrationViewController::ChosenSensitivity() {
  return configuration::RudaraAppPreferences().GetSwipeSensitivity();
}

const configuration::SwipeCalibrationConfiguration& SwipeCalibrationViewController::Usual() const {
  return _services->Configuration->RemoteConfiguration().SwipeCalibration;
}

// The values are loaded anew on each presentation and before the popup appears, so a slider
// position that was never applied is dropped.
void SwipeCalibrationViewController::Present() {
  Setup(ChosenSensitivity().value_or(Usual().DefaultValue));
  PopupViewController::Present();
}

void SwipeCalibrationViewController::Setup(float value) {
  TView().Setup(value, Usual().DefaultValue, Usual().MinRange, Usual().MaxRange);
}

// Takes effect at once, without a click on apply.
void SwipeCalibrationViewController::ResetDefaults() {
  configuration::RudaraAppPreferences().RevertToDefaults();
  Changed(Usual().DefaultValue);
}

void SwipeCalibrationViewController::ApplySettings() {
  const float value = TView().SensitivityModifier();
  // Stored before Changed raises its event, so a listener that asks for ChosenSensitivity already
  // gets the new value.
  configuration::RudaraAppPreferences().SetSwipeSensitivity(value);
  Changed(value);
}

void SwipeCalibrationViewController::Changed(float value) {
  // Makes the new value the saved one, which turns the apply button grey again.
  Setup(value);
  SensitivityUpdated.Raise(value);
  constexpr float height = 0.2f;
  ui::ShortLivedMessageView::Create("SettingsSaved", height)
      .Setup(Localizer::Localize("settings_saved").Text, nullptr);
}

PracticeCalibrationView& PracticeCalibrationView::Create(core::Transform& screen) {
  ui::RectTransform& rect = ui::RectTransform::Create("PracticeCalibrationView", &screen);
  rect.Fill();
  auto& view = rect.GetObject().Add<PracticeCalibrationView>();
  // `side` is 0 for the left edge and 1 for the right. The horizontal offset changes sign with it,
  // so both buttons sit 270 units inwards.
  const auto corner = [&](const char* name, const char* key, const theme::ButtonStyle& style,
                          float side) -> ui::AnimatedButton& {
    return theme::Pin(CreateAction(rect, name, key, style), {side, 0}, {side > 0 ? -270.f : 270.f, 150},
                      {460, theme::ButtonHeight});
  };
  corner("_buttonBack", "button_back", theme::ButtonStyle::Blue, 0)
      .Clicked.Add<&PracticeCalibrationView::BackClicked>(&view);
  corner("_buttonAdjustSensitivity", "button_adjust_sensitivity", theme::ButtonStyle::Green, 1)
      .Clicked.Add<&PracticeCalibrationView::AdjustSensitivityClicked>(&view);
  view._labelDebugMessage = &theme::Place(theme::CreateText(rect, ""), {0, -800}, {1000, 60});
  view._labelDebugMessage->GetObject().SetActive(false);
  return view;
}

// Players who strike with a gamepad have no cursor, so a gamepad button replaces the one on the screen.
void PracticeCalibrationView::Update() {
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  // While the cursor is in use, this button does nothing here. The same event is raised as by the
  // button on the screen, so listeners need not tell them apart.
  if (gamepad && foundation::GamepadCursor::Suppressed && gamepad->WasPressed(input::GamepadButton::West))
    AdjustSensitivityClicked();
}

// The label stays inactive until the first message arrives. An empty message clears the text but
// leaves the label active.
void PracticeCalibrationView::SetDebugMessage(const std::string& message) {
  _labelDebugMessage->GetObject().SetActive(true);
  _labelDebugMessage->SetText(message);
}

}  // namespace presentation
