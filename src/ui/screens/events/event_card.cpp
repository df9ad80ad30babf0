/*
 * Builds an event's card and switches it between its states. Create assembles the layers, makes
 * the outer border the one button and passes its clicks on through the view's Clicked event. The
 * chip holds both a countdown and a fixed label, of which one is active at a time: SetCountdown
 * selects the first and SetMessage the second. SetCountdown also decides on shade, button and chip
 * position, so it has to come before SetMessage whenever the event's state has changed.
 */
#include "ui/screens/events/event_card.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

EventCardView& EventCardView::Create(theme::Parent parent, std::string_view nameKey,
                                     std::string_view descriptionKey, const theme::Tone& tone) {
  constexpr float edge = 8, corner = 52;
  Image& border = theme::CreatePanel(parent, Size, Surface({tone.light, tone.dark}, corner).Shadow(0, 12));
  border.GetObject().name = "Event";
  auto& view = border.GetObject().Add<EventCardView>();
  auto& whole = border.GetObject().Add<AnimatedButton>();
  whole.Clicked.Add<&EventCardView::Clicked>(&view);
  whole.OverrideOriginalScale(core::Vector3::One);  // returns to this scale even if touched while it appears

  const core::Color deep = Lerp(tone.line, theme::Night, 0.45f);
  // Inset by 8 on each side with a corner of 52 - 8 = 44, so the border keeps an even width around
  // the bends. Like the other panels on the card, it takes no touches, which leaves them to the
  // button on the border.
  Image& panel = theme::CreatePanel(border, {}, Surface({tone.dark, deep}, corner - edge));
  panel.GetRect().Fill(edge, edge, edge, edge);
  panel.takesTouches = false;
  view._ground = &panel;

  RectTransform& light = RectTransform::Create("Light", &panel.GetTransform());
  light.Fill();
  // The mask cuts off the sprites, which outgrow the card: rays 800 wide, centred 240 from the
  // right edge, reach 160 beyond it.
  light.GetObject().Add<RectMask>();
  for (const auto& [sprite, size, alpha] : {std::tuple("rays", 800.f, 0.28f), {"glow", 560.f, 0.7f}}) {
    Image& shine = theme::Pin(theme::CreateIcon(light, sprite), {1, 0.5f}, {-240, 0}, {size, size});
    shine.color = tone.light.WithAlpha(alpha);
  }
  view._picture = &RectTransform::Create("Picture", &panel.GetTransform());
  view._picture->SetAnchors({1, 0}, {1, 0});
  view._picture->SetSize({440, 364});
  view._picture->SetOffset({-222, 182});

  const auto text = [&](std::string_view key, theme::Lettering lettering, float above,
                        float height) -> Text& {
    lettering.style.leastScale = 0.6f;
    Text& words = theme::CreateText(panel, "", lettering.At(Align::Left));
    words.GetRect().SetAnchors({0, 1}, {0, 1});
    // Measures down from the top edge: the name, with 26 and 84, spans -26 to -110, and the
    // description starts just below at -114.
    words.GetRect().SetOffsets({40, -above - height}, {540, -above});
    Localizer::ApplyLocalization(&words, key);
    return words;
  };
  view._name = &text(nameKey, theme::Title(64), 26, 84);
  text(descriptionKey, theme::Plain(core::Color::White.WithAlpha(0.9f), 36).Wrapped(), 114, 100);

  Image& shade = theme::CreatePanel(panel, {}, Surface(theme::Shade.WithAlpha(0.38f), corner - edge));
  shade.GetRect().Fill();
  shade.takesTouches = false;
  view._shade = &shade.GetObject();

  Image& button = theme::CreatePanel(panel, {}, theme::ButtonSurface(theme::ButtonStyle::Green));
  button.takesTouches = false;
  theme::Pin(button, {0, 0}, {165, 80}, {250, 108});
  Text& go = theme::CreateText(button, "", theme::Caption(theme::ButtonStyle::Green, 56));
  go.GetRect().Fill(16, 4, 16, 4);
  Localizer::ApplyLocalization(&go, ToUpper(Localizer::Localize("event_open_button")));
  view._button = &button.GetObject();

  Image& chip = theme::CreatePanel(panel, {}, theme::Chip);
  chip.takesTouches = false;
  // With its pivot on the left, the chip grows to the right as its text gets longer, and its
  // offset places the left edge.
  theme::Pin(chip, {0, 0}, {308, 80}, {344, 72}).GetRect().SetPivot({0, 0.5f});
  chip.GetObject().Add<Row>(StackStyle{.padding = Padding::Sides(20, 0)});
  chip.GetRect().FitContent(true, false);
  view._chip = &chip.GetRect();
  view._countdown = &DateCountdown::Create(chip.GetTransform(), 32);
  view._staticLabel = &theme::CreateText(chip, "", theme::Strong(theme::PaleGold, 34));
  // Leaves just one of the two labels active from the start. It uses the references set above, so
  // it must stay last.
  view.SetCountdown(true, 0);
  return view;
}

void EventCardView::SetCountdown(bool hasBegun, int64_t seconds) {
  _shade->SetActive(!hasBegun);
  _button->SetActive(hasBegun);
  // The button spans 40 to 290, so the chip starts at 308 beside it, or at 40 in its place while
  // there is no button.
  _chip->SetOffset({hasBegun ? 308.f : 40.f, 80});
  _countdown->GetObject().SetActive(true);
  _staticLabel->GetObject().SetActive(false);
  _countdown->SetLabel(Localizer::Localize(hasBegun ? "ends_in" : "starts_in"));
  _countdown->SetRemainingTime(seconds);
}

void EventCardView::SetLook(const LocalizedString& name, const Fill& ground) {
  Localizer::ApplyLocalization(_name.Get(), name);
  _ground->surface.fill = ground;
}

// Shade, button and chip position stay as the last SetCountdown left them.
void EventCardView::SetMessage(const LocalizedString& text) {
  _countdown->GetObject().SetActive(false);
  _staticLabel->GetObject().SetActive(true);
  Localizer::ApplyLocalization(_staticLabel.Get(), text);
}

}  // namespace ui
