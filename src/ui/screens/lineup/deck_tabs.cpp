/*
 * Provides three lineup controls: a row of numbered deck tabs, a button showing deck power, and a
 * switch between two forms. Each is built once by Create and then given its state through Setup or
 * SetPower. The tabs and the switch do not change their own selection when tapped. They raise an
 * event, and the look changes when Setup is called with the new state.
 */
#include "ui/screens/lineup/deck_tabs.h"

#include "engine/core/format.h"
#include "engine/core/tween.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/fx/custom_tweeners.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Color;

DeckTabBar& DeckTabBar::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("DeckTabs", &parent.transform);
  rect.GetObject().Add<Row>(StackStyle{.spacing = 17, .align = 0, .stretch = true});
  return rect.GetObject().Add<DeckTabBar>();
}

// Unlocked decks come first, then locked ones. With 3 unlocked, 2 locked and 1 selected, tabs 0 to
// 2 show numbers, tabs 3 and 4 show locks, and tab 1 is white. If the total later falls to 4, the
// fifth tab is hidden but kept for reuse.
void DeckTabBar::Setup(int32_t unlocked, int32_t locked, int32_t selected) {
  // Stored because the click handlers outlive this call and compare against the latest values.
  _unlocked = unlocked;
  _selected = selected;
  while (std::ssize(_tabs) < unlocked + locked) {
    const int32_t index = int32_t(_tabs.size());
    Image& tab = theme::CreatePanel(*this, {129, 96});
    tab.GetObject().name = "Deck" + std::to_string(index + 1);
    tab.GetRect().SetHints({.least = {96, -1}, .preferred = {129, -1}, .shrinksFirst = true});
    // The number must be created before the lock: the loop below finds them as children 0 and 1.
    theme::CreateText(tab, std::to_string(index + 1), theme::Strong(theme::Ink, 50));
    theme::CreateIcon(tab, "lock", 62);
    auto& button = tab.GetObject().Add<AnimatedButton>();
    // The index can be captured for good, because tabs are only appended and never reordered.
    button.Own(button.Clicked.Add([this, index] { OnClick(index); }));
    _tabs.emplace_back(&tab);
  }
  for (int32_t i = 0; i < std::ssize(_tabs); ++i) {
    Image& tab = *_tabs[size_t(i)];
    const bool isSelected = i == selected, isLocked = i >= unlocked;
    tab.GetObject().SetActive(i < unlocked + locked);
    tab.surface = Surface(isSelected ? Color::White : theme::Night.WithAlpha(0.55f), 26);
    const core::Siblings& parts = tab.GetTransform().Children();
    parts[0].GetObject().SetActive(!isLocked);
    parts[0].GetObject().Get<Text>()->look.fill = isSelected ? theme::Ink : theme::Pale;
    parts[1].GetObject().SetActive(isLocked);
  }
}

// The lock is checked first, so a locked tab reports LockedClicked even if it is the selected one.
// Tapping the selected unlocked tab does nothing.
void DeckTabBar::OnClick(int32_t index) {
  if (index >= _unlocked) return LockedClicked();
  if (index != _selected) Clicked(index);
}

DeckPowerButton& DeckPowerButton::Create(theme::Parent parent) {
  Image& ground = theme::CreatePanel(parent, Size, Surface(theme::Tone::Gold.Fill(), 28).Gloss(0.2f));
  ground.GetObject().name = "Power";
  auto& button = ground.GetObject().Add<DeckPowerButton>();
  Text& word =
      CreateLocalizedText(ground, "deck_power_label", theme::Strong(theme::GoldInk, 30).At(Align::Left));
  word.GetRect().Fill(30, 52, 94, 6);
  button._power = &theme::CreateText(ground, "", theme::Strong(theme::GoldInk, 48).At(Align::Left));
  button._power->GetRect().Fill(30, 4, 94, 38);
  Image& chart = theme::Pin(theme::CreatePanel(ground, {}, Surface(Color::White.WithAlpha(0.5f), 20)),
                            {1, 0.5f}, {-50, 0}, {68, 68});
  // Lets taps on the chart reach the button beneath it.
  chart.takesTouches = false;
  theme::CreateIcon(chart, "chart", 52).color = theme::GoldInk;
  button._chart = &chart;
  return button;
}

// The capped power comes first and the full one in brackets: 900 capped to 750 reads "750 (900)".
// The optional is tested, not its number, so a capped power of 0 is still shown.
void DeckPowerButton::SetPower(int32_t power, std::optional<int32_t> cappedPower) {
  const std::string full = core::FormatNumber(power, "N0");
  _power->SetText(cappedPower ? core::FormatNumber(*cappedPower, "N0") + " (" + full + ")" : full);
  // Two numbers need the chart's room.
  _chart->GetObject().SetActive(!cappedPower);
  // Repeats the box from Create except for the right margin, which is 94 beside the chart and 20
  // without it.
  _power->GetRect().Fill(30, 4, cappedPower ? 20 : 94, 38);
}

FormToggleView& FormToggleView::Create(theme::Parent parent) {
  Image& track = theme::CreatePanel(parent, Size, Surface(theme::Night.WithAlpha(0.85f), 44).Border(4));
  track.GetObject().name = "FormToggle";
  // SetInteractable relies on this Group to dim and disable the whole switch.
  track.GetObject().Add<Group>();
  auto& view = track.GetObject().Add<FormToggleView>();
  // Created before the two sides, so it lies behind their labels. Centred in its half, it leaves 4
  // units free at the left and right, and 8 above and below.
  view._knob = &theme::CreatePanel(track, {Size.x / 2 - 8, Size.y - 16});
  view._knob->takesTouches = false;
  for (const bool secondary : {false, true}) {
    RectTransform& side = RectTransform::Create(secondary ? "Secondary" : "Primary", &track.GetTransform());
    side.SetAnchors({secondary ? 0.5f : 0.f, 0}, {secondary ? 1.f : 0.5f, 1});
    side.SetOffsets({}, {});
    side.GetObject().Add<TouchArea>();
    auto& button = side.GetObject().Add<AnimatedButton>();
    // Capturing view by reference is valid after Create returns, since it refers to the component
    // itself. The side is copied because the loop variable is gone by then.
    button.Own(button.Clicked.Add([&view, secondary] { view.OnSide(secondary); }));
    Text& label = theme::CreateText(side, "", theme::Strong(Color::White, 34));
    label.GetRect().Fill(14, 4, 14, 4);
    view._labels[secondary] = &label;
  }
  return view;
}

void FormToggleView::Setup(const LocalizedString& primary, const LocalizedString& secondary,
                           bool secondaryActive) {
  Localizer::ApplyLocalization(_labels[0].Get(), primary);
  Localizer::ApplyLocalization(_labels[1].Get(), secondary);
  // True on the first call only, which must draw the state even if it equals the default, and
  // without animation.
  const bool isFirst = !std::exchange(_initialized, true);
  // The exchange has to stand before isFirst: the other way round, || would skip it on the first
  // call and the new state would not be stored. Later calls with an unchanged state leave a
  // running animation alone.
  if (std::exchange(_secondaryActive, secondaryActive) != secondaryActive || isFirst) ShowState(!isFirst);
}

void FormToggleView::ShowState(bool animated) {
  const theme::Tone& tone = _secondaryActive ? theme::Tone::Violet : theme::Tone::Orange;
  // A quarter of the width from the middle is the centre of a half: a width of 400 would give -100
  // or 100.
  const float x = (_secondaryActive ? 1 : -1) * Size.x / 4;
  // A tween still running from an earlier toggle would otherwise keep overwriting the values set
  // here.
  core::Tween::KillAll(*_knob);
  const float seconds = animated ? 0.2f : 0;
  for (const bool secondary : {false, true}) {
    Text& label = *_labels[secondary];
    core::Tween::KillAll(label);
    const float alpha = secondary == _secondaryActive ? 1.f : 0.5f;
    if (animated)
      core::TweenTo(label, label.color.a, alpha, seconds);
    else
      label.color.a = alpha;
  }
  if (!animated) {
    _knob->surface = Surface(tone.Fill(), 36).Gloss(0.2f);
    return _knob->GetRect().SetOffset({x, 0});
  }
  SimpleGradient{tone.light, tone.dark}.TweenToSequence(*_knob, seconds);
  // Starts from the knob's present offset, so a toggle in the middle of a slide turns back without
  // a jump.
  core::Tween::Run(*_knob, seconds, [knob = _knob, from = _knob->GetRect().Offset().x, x](float progress) {
    knob->GetRect().SetOffset({core::LerpUnclamped(from, x, progress), 0});
  }).Eased(core::Ease::OutQuad);
}

// Only the inactive side raises Toggled. _secondaryActive stays as it is until Setup confirms the
// change.
void FormToggleView::OnSide(bool secondary) {
  if (secondary != _secondaryActive) Toggled();
}

// Independent of Setup, which does not touch the Group, so a disabled switch stays disabled when
// its state changes.
void FormToggleView::SetInteractable(bool interactable) {
  Group& group = *GetObject().Get<Group>();
  group.interactable = interactable;
  group.alpha = interactable ? 1 : 0.5f;
}

}  // namespace ui
