/*
 * Builds a section's heading strip and keeps its countdown current. Create makes all the widgets
 * once, and Setup then dresses them for a heading, hiding those it has no use for, so one header
 * can be set up again and again. Update asks the heading for the time left and touches the widgets
 * only when the number has changed. The last number shown is what links Setup, Update and
 * ShowTime.
 */
#include "ui/screens/shop/section_header.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"

namespace ui {

ShopSectionHeader& ShopSectionHeader::Create(theme::Parent parent) {
  Image& strip = theme::CreateHeading(parent, "");
  strip.GetObject().name = "Header";
  strip.takesTouches = false;
  MirrorForLanguage(strip);
  auto& header = strip.GetObject().Add<ShopSectionHeader>();
  header._title = &theme::CaptionOf(strip);
  // Relies on CreateHeading placing the caption directly inside the plate.
  header._plate = header._title->GetTransform().Parent()->GetObject().Get<Image>();
  header._picture = &theme::CreateIcon(*header._plate, "", 84);
  header._picture->GetTransform().SetAsFirst();
  header._picture->GetRect().SetHints({.least = {104, 84}});
  header._background = &theme::CreateIcon(strip, "");
  // First among its siblings, so it lies behind the rest. The row must ignore it, or it would take
  // up a place instead of filling the strip.
  header._background->GetTransform().SetAsFirst();
  header._background->preserveAspect = false;
  header._background->GetRect().SetHints({.ignored = true});
  header._background->GetRect().Fill();
  strip.GetObject().Add<Row>(StackStyle{.spacing = 16, .padding = {.right = 32}, .stretch = true});

  RectTransform& rest = RectTransform::Create("Rest", &strip.GetTransform());
  rest.SetHints({.flexible = {1, -1}});  // a long text shrinks a little, and so does the title
  rest.GetObject().Add<Row>(StackStyle{.spacing = 14, .align = 1});
  header._description = &theme::CreateText(rest, "", theme::Plain(core::Color::White, 34));
  header._clock = &AnimatedClock::Create(rest, 50);
  header._time = &theme::CreateText(rest, "", theme::Strong(core::Color::White, 46));
  return header;
}

void ShopSectionHeader::Setup(ShopHeading heading) {
  _heading = std::move(heading);
  _plate->surface.fill = _heading.Tone.Fill();
  _picture->GetObject().SetActive(!_heading.Picture.empty());
  if (!_heading.Picture.empty()) _picture->sprite = Sprites::Find(_heading.Picture);
  _background->GetObject().SetActive(!_heading.Background.empty());
  if (!_heading.Background.empty()) _background->sprite = Sprites::Find(_heading.Background);
  const core::Color ink = _heading.Ink;
  // Compares the average of the three channels with one half: white sums to 3 and counts as light,
  // while 0.4, 0.5, 0.4 sums to 1.3 and counts as dark.
  const bool isDark = ink.r + ink.g + ink.b < 1.5f;  // an outline would only make dark text thicker
  theme::Dress(*_title, isDark ? theme::Strong(core::Color::White, 54) : theme::Title(54));
  // Set after the style, whose own colour it replaces.
  _title->color = ink;
  _description->color = _heading.SubtitleInk;
  // The default subtitle colour gives a golden time. Any other subtitle colour is used for the
  // time as well.
  const core::Color timeInk = _heading.SubtitleInk == theme::Pale ? theme::PaleGold : _heading.SubtitleInk;
  _clock->SetColor(timeInk);
  _time->color = timeInk;
  Localizer::ApplyLocalization(_title.Get(), _heading.Title);
  Localizer::ApplyLocalization(_description.Get(), _heading.Subtitle);
  const bool hasClock = _heading.TimeLeft != nullptr;
  _clock->GetObject().SetActive(hasClock);
  _time->GetObject().SetActive(hasClock);
  // An earlier heading whose time ran out may have hidden it. With a clock, ShowTime decides again
  // below.
  _description->GetObject().SetActive(true);
  _shownTime = -1;
  if (hasClock) ShowTime(_heading.TimeLeft());
}

void ShopSectionHeader::Update() {
  if (!_heading.TimeLeft) return;
  const int64_t seconds = _heading.TimeLeft();
  // If Setup already showed 0, an unchanged 0 stops here and Ended is not raised. A change from 1
  // to 0 gets past this and raises it.
  if (seconds == _shownTime) return;
  ShowTime(seconds);
  // Comes last, so a listener can call Setup for a new heading without the old time being written
  // over it.
  if (seconds <= 0) Ended();
}

void ShopSectionHeader::ShowTime(int64_t seconds) {
  _shownTime = seconds;
  const bool runs = seconds > 0;
  _clock->GetObject().SetActive(runs);
  _time->GetObject().SetActive(runs);
  _description->GetObject().SetActive(runs);
  if (runs) _time->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
}

}  // namespace ui
