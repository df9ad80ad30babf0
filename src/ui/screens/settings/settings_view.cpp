/*
 * Builds the lines of the settings screen and repaints them when their state changes. SettingsView
 * makes a scrolling column and fills it group by group: BeginGroup has to run before the first
 * ButtonAdd or AddProviderButton, because both put their line into the latest group. A new line
 * shows a name and an arrow, and SetupToggle or SetOption then gives it a value. Lines of both
 * kinds also go into one list, which TransitionEnter animates in the order they were added.
 */
#include "ui/screens/settings/settings_view.h"

#include "assets/factories/feature_assets.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

// ProviderButtonView::RefreshState repeats this radius and border with its own fill, so a change
// here is needed there too.
static const Surface kLine =
    Surface(theme::Night.WithAlpha(0.62f), 28).Border(4, theme::Rgb(0x8FC2FF, 0.35f));

SettingsButtonView& SettingsButtonView::Create(theme::Parent parent, std::string_view textKey, bool isSmall) {
  Image& line = theme::CreatePanel(parent, {1045, Height}, kLine);
  line.GetObject().name = textKey;
  line.GetRect().SetHints({.least = {-1, Height}, .preferred = {-1, Height}});
  line.GetObject().Add<Row>(StackStyle{.spacing = 20, .padding = {.left = 32, .right = 30}});
  auto& button = line.GetObject().Add<SettingsButtonView>();
  button._label = &CreateLocalizedText(line, textKey,
                                       theme::Strong(core::Color::White, isSmall ? 36 : 42).At(Align::Left));
  // A long name gives way before the value and the arrow do.
  button._label->GetRect().SetHints({.shrinksFirst = true});
  // Takes up the free width, which pushes the value and the arrow to the right end. It also holds
  // the info button.
  button._gap = &RectTransform::Create("Gap", &line.GetTransform());
  button._gap->SetHints({.preferred = {0, Height}, .flexible = {1, -1}});
  button._option = &theme::CreateText(line, "", theme::Strong(theme::Rgb(0xCFE4FF), 38).At(Align::Right));
  button._option->GetObject().name = "Option";
  // Stays hidden until SetupToggle or SetOption has something to show.
  button._option->GetObject().SetActive(false);
  button._path = &theme::CreateIcon(line, "next", 56);
  button._path->color = theme::Tone::Blue.light;
  return button;
}

// The keys are stored first because SetToggleStatus, called at the end, chooses between them. The
// arrow goes, since the line now switches a value instead of leading on.
void SettingsButtonView::SetupToggle(std::string_view offKey, std::string_view onKey, bool isOn,
                                     bool onlyTurnsOn) {
  _offKey = offKey, _onKey = onKey, _onlyTurnsOn = onlyTurnsOn;
  _path->GetObject().SetActive(false);
  _option->GetObject().SetActive(true);
  theme::Dress(*_option, theme::Strong(core::Color::White, 36).At(Align::Right));
  _toggle = &theme::CreateSwitch(*this);
  // The switch only displays the state. Touches are left to the line, which is the button.
  _toggle->GetObject().Get<Image>()->takesTouches = false;
  SetToggleStatus(isOn);
}

// Needs SetupToggle to have run, as there is no switch before that.
void SettingsButtonView::SetToggleStatus(bool isOn) {
  // The word is replaced only when the state changes, so this comparison must come before SetOn.
  // The test for empty text covers the first call: if the new switch is off and `isOn` is false,
  // nothing differs, and the word would otherwise stay blank.
  if (_option->GetText().empty() || isOn != _toggle->IsOn())
    Localizer::ApplyLocalization(_option.Get(), isOn ? _onKey : _offKey);
  _toggle->SetOn(isOn);
  // Hidden only if the state is on and the line can't be turned off again; the word then stands
  // alone.
  _toggle->GetObject().SetActive(!isOn || !_onlyTurnsOn);
  _option->look.fill = isOn ? theme::Rgb(0x0BE4FF) : core::Color::White.WithAlpha(0.6f);
}

void SettingsButtonView::SetOption(const LocalizedString& option) {
  _option->GetObject().SetActive(true);
  Localizer::ApplyLocalization(_option.Get(), option);
}

AnimatedButton& SettingsButtonView::AddInfoButton() {
  // Placed in the gap rather than in the row, so it follows the name and takes no width from the
  // value.
  Image& disc = theme::CreatePanel(*_gap, {}, Surface(Fill(theme::Tone::Blue.dark), 100).Border(5));
  disc.GetObject().name = "Info";
  // Widens the touch area equally on both sides of the 52 wide disc until it reaches LeastTouch.
  // If that were 100, the margin would be 24.
  disc.touchMargin = (theme::LeastTouch - 52) / 2;
  theme::CreateText(disc, "i", theme::Strong(core::Color::White, 36));
  return theme::Pin(disc, {0, 0.5f}, {26, 0}, {52, 52}).GetObject().Add<AnimatedButton>();
}

void SettingsButtonView::InteractableChanged() {
  _label->look.fill = core::Color::White.WithAlpha(IsInteractable() ? 1 : 0.4f);
}

ProviderButtonView& ProviderButtonView::Create(theme::Parent parent, const assets::ProviderAsset& look) {
  Image& body = theme::CreateLabel(parent, look.IconAddress, "", {});
  body.takesTouches = true;
  body.GetObject().name = look.Id;
  body.GetRect().SetHints(
      {.least = {-1, SettingsButtonView::Height}, .preferred = {-1, SettingsButtonView::Height}});
  auto& button = body.GetObject().Add<ProviderButtonView>();
  // The button keeps its own copy, because RefreshState reads colours and keys from it long after
  // Create has returned.
  button._look = std::make_shared<const assets::ProviderAsset>(look);
  button._icon = &theme::IconOf(body);
  button._label = &theme::CaptionOf(body);
  theme::Dress(*button._label, theme::Strong(core::Color::White, 42));
  return button;
}

void ProviderButtonView::RefreshState(bool isLoggedIn) {
  // The state starts out empty, which equals neither true nor false. The first call therefore
  // always paints the button, even for false, and later calls with the same state do nothing.
  if (_isLoggedIn == isLoggedIn) return;
  _isLoggedIn = isLoggedIn;
  GetObject().Get<Image>()->surface =
      Surface(isLoggedIn ? _look->SignOutBackgroundColor : _look->SignInBackgroundColor, 28)
          .Border(4, theme::Rgb(0x8FC2FF, 0.35f));
  const core::Color ink = isLoggedIn ? _look->SignOutTextColor : _look->SignInTextColor;
  _icon->color = ink;
  _label->look.fill = ink;
  // The provider's name is localized from its id first and then inserted into the sign-in or
  // sign-out text.
  Localizer::ApplyLocalization(_label.Get(), isLoggedIn ? _look->SignOutTextKey : _look->SignInTextKey,
                               {Localizer::Localize(_look->Id)});
}

SettingsView& SettingsView::Create() {
  RectTransform& whole = RectTransform::Create("SettingsView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<SettingsView>();
  view._buttonHolder = &theme::CreateScrollColumn(whole).content;
  view._buttonHolder->GetObject().Get<Column>()->SetStyle(
      {.spacing = 36, .padding = {theme::Margin, 48, theme::Margin, 12}, .stretch = true});
  return view;
}

// The number of columns is remembered because ButtonAdd picks the text size by it: 42 in a single
// column, 36 in several.
void SettingsView::BeginGroup(int columns) {
  _columns = columns;
  _group = &RectTransform::Create("Group", _buttonHolder.Get());
  if (columns == 1)
    _group->GetObject().Add<Column>(StackStyle{.spacing = 12, .stretch = true});
  else
    _group->GetObject().Add<Grid>(
        GridStyle{.columns = columns, .cell = {0, SettingsButtonView::Height}, .spacing = {16, 12}});
}

SettingsButtonView& SettingsView::ButtonAdd(std::string_view textKey) {
  SettingsButtonView& button = SettingsButtonView::Create(*_group, textKey, /*isSmall=*/_columns > 1);
  _buttonList.emplace_back(&button);
  return button;
}

ProviderButtonView& SettingsView::AddProviderButton(const assets::ProviderAsset& look) {
  ProviderButtonView& button = ProviderButtonView::Create(*_group, look);
  _buttonList.emplace_back(&button);
  return button;
}

void SettingsView::TransitionEnter() {
  for (size_t i = 0; i < _buttonList.size(); ++i) {
    core::Transform& button = _buttonList[i]->GetTransform();
    // Every line shrinks at once, including those whose animation is still delayed; otherwise they
    // would stand at full size and then jump.
    button.SetLocalScale(core::Vector3::One * 0.8f);
    // Each line starts 0.025 s after the one before. The tenth (i = 9) starts at 0.225 s and is
    // done at 0.575 s.
    core::TweenLocalScale(button, core::Vector3::One, 0.35f)
        .Eased(core::Ease::OutBack)
        .Delayed(0.025f * float(i));
  }
}

}  // namespace ui
