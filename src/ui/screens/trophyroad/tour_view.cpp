#include "ui/screens/trophyroad/tour_view.h"

#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/scroll_view.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/kit/tooltip_view.h"
#include "ui/screens/trophyroad/tour_items.h"

namespace ui {

using core::Color;
using core::Vector2;
using theme::Rgb;

// Drags

void TrophyRoadDragRelay::OnTouched(const Pointer& pointer) {
  if (Target) Target->OnTouched(pointer);
}
void TrophyRoadDragRelay::OnDragBegin(const Pointer& pointer) {
  if (Target) Target->OnDragBegin(pointer);
}
void TrophyRoadDragRelay::OnDrag(const Pointer& pointer) {
  if (Target) Target->OnDrag(pointer);
}
void TrophyRoadDragRelay::OnDragEnd(const Pointer& pointer) {
  if (Target) Target->OnDragEnd(pointer);
}
bool TrophyRoadDragRelay::OnWheel(Vector2 notches) { return Target && Target->OnWheel(notches); }

// The page

constexpr float kHead = 424, kExpandedHead = 560, kExpandButton = 870;  // distances from the upper edge

TrophyRoadTourView& TrophyRoadTourView::Create(core::Transform& cell, const Services& services,
                                               const TrophyRoadTour& tour, Info info, ScrollView& front) {
  RectTransform& rect = RectTransform::Create(tour.TourId, &cell);
  rect.Fill();
  auto& view = rect.GetObject().Add<TrophyRoadTourView>();
  view._tour = tour;
  view._isLocked = info.IsLocked;
  view._front = &front;
  view._relay = &rect.GetObject().Add<TrophyRoadDragRelay>();
  view._relay->Target = &front;

  view._road = &CreateTourGround(rect, Surface());
  view._road->GetRect().Fill(ContractTourViewWidth, 0, 0, 0);
  view._glow = &theme::CreatePanel(rect, {}, Surface());
  view._glow->takesTouches = false;
  view._glow->GetRect().Fill(ContractTourViewWidth, 0, 0, 0);
  const auto addBar = [&](core::Transform& parent) -> RectTransform& {
    RectTransform& bar = RectTransform::Create("Bar", &parent);
    bar.SetAnchors({0, 0}, {0, 1});
    bar.SetPivot({0, 0.5f});
    bar.SetOffsets({0, 0}, {ContractTourViewWidth, 0});
    return bar;
  };
  view._tourBar = &addBar(rect).GetObject().Add<Image>();
  Image& edge = theme::CreatePanel(*view._tourBar, {}, Surface(Color::White.WithAlpha(0.35f)));
  edge.GetRect().SetAnchors({1, 0}, {1, 1});
  edge.GetRect().SetOffsets({-8, 0}, {0, 0});

  view._window = &addBar(rect);
  view._window->GetObject().Add<RectMask>();
  view._contents = &RectTransform::Create("Contents", view._window.Get());
  view._contents->Fill();
  view._season = info.Season;
  view.BuildContents(services, tour, info);

  auto& expand = theme::CreatePanel(rect, {}, Surface(theme::Tone::Blue.Fill(), 46).Border(7))
                     .GetObject()
                     .Add<AnimatedButton>();
  expand.GetObject().name = "Expand";
  theme::Pin(expand, {0, 1}, {ContractTourViewWidth - 2, -kExpandButton}, {92, 92});
  theme::CreateIcon(expand, "next", 52);
  expand.Clicked.Add<&TrophyRoadTourView::OnExpand>(&view);
  view._expandButton = &expand;

  view.Paint();
  view.SetGlow(TrophyRoadGlow::None);
  view.HandleTourViewContraction(false);
  return view;
}

void TrophyRoadTourView::BuildContents(const Services& services, const TrophyRoadTour& tour,
                                       const Info& info) {
  const auto place = [](auto& widget, float y, Vector2 size) -> auto& {
    return theme::Pin(widget, {0.5f, 1}, {0, -y}, size);
  };
  _photo = &place(theme::CreateIcon(*_contents, ""), kHead / 2, TourPhotoSize);
  _photo->takesTouches = false;
  _photo->color.a = 0.35f;
  _logo = &place(CreateTourLogo(*_contents, 194), 150, {194, 194});
  Text& word = place(theme::CreateText(*_contents, "", theme::Strong(Rgb(0xCFE4FF), 36)), 278, {220, 50});
  Localizer::ApplyLocalization(
      &word, ToUpper(Localizer::Localize(tour.IsGrandTour ? "grand_label" : "social_friendly_match_tour")));
  theme::Lettering title = theme::Title(100);
  title.style.leastScale = 0.3f;
  Text& number = place(theme::CreateText(*_contents, "", title), 350, {210, 110});
  Localizer::ApplyLocalization(&number, info.Number);

  _tourProgressionHolder = &RectTransform::Create("Progression", _contents.Get());
  place(_tourProgressionHolder->GetObject().Add<Group>(), 470, {460, 90});
  FillProgress(tour, info.Progress);

  _itemsAndFeatureView =
      &TrophyRoadTourItemsAndFeatureView::Create(*_contents, services, tour, info.IsLocked);
  if (!_season) return;
  _timerButton = &theme::CreatePanel(*_contents, {}, theme::Chip).GetObject().Add<AnimatedButton>();
  theme::Pin(*_timerButton, {0.5f, 0}, {0, 250}, {220, 96}).GetObject().name = "SeasonTimer";
  _timerButton->Clicked.Add<&TrophyRoadTourView::TriggerTimeToolTip>(this);
  _timerText = &theme::CreateText(*_timerButton, "", theme::Strong(Color::White, 30).Wrapped());
  _timerText->GetRect().Fill(12, 4, 12, 4);
}

void TrophyRoadTourView::FillProgress(const TrophyRoadTour& tour,
                                      const metagame::TrophyRoadProgress& progress) {
  Bar& bar = theme::CreateProgressBar(*_tourProgressionHolder, theme::Tone::Gold);
  theme::Place(bar, {0, -20}, {440, 40});
  bar.value = tour.Share(progress.Trophies);
  if (progress.MaxTrophies > progress.Trophies) bar.previous = tour.Share(progress.MaxTrophies);
  const auto label = [&](int32_t trophies, Align align) {
    Text& text = theme::CreateText(*_tourProgressionHolder, std::to_string(trophies),
                                   theme::Strong(Color::White, 36).At(align));
    theme::Place(text, {0, 24}, {440, 44});
  };
  label(tour.TrophiesStart, Align::Left);
  label(tour.TrophiesEnd, Align::Right);
}

void TrophyRoadTourView::SetLook(const TourLook& look) {
  _tour.Assets = look;
  Paint();
}
void TrophyRoadTourView::SetLocked(bool isLocked) {
  _isLocked = isLocked;
  Paint();
}

void TrophyRoadTourView::Paint() {
  const theme::Tone tone = TourTone(_tour, _isLocked);
  SetTourEmblems(*_road, _tour);
  SetTourLogo(*_logo, _tour, _isLocked);
  _road->surface = Surface(tone.Fill());
  _tourBar->surface = Surface({tone.dark, theme::Night});
  _photo->sprite = CreateTourPhoto(tone);
}

void TrophyRoadTourView::SetGlow(TrophyRoadGlow glow) {
  static constexpr core::Color colors[] = {Color::Clear, Rgb(0x9BEF2F), Rgb(0xFF5D5D), Rgb(0xFFE27A)};
  static_assert(std::size(colors) == core::MemberCount<TrophyRoadGlow>());
  const core::Color color = colors[size_t(glow)];
  _glow->GetObject().SetActive(glow != TrophyRoadGlow::None);
  _glow->surface = Surface({color.WithAlpha(0.55f), color.WithAlpha(0), 90});
}

void TrophyRoadTourView::HandleTourViewContraction(bool expanded) {
  const float width = expanded ? ExpandedTourViewWidth : ContractTourViewWidth;
  for (RectTransform* bar : {&_tourBar->GetRect(), _window.Get()}) bar->SetOffsets({0, 0}, {width, 0});
  _expandButton->GetObject().SetActive(!expanded);
  _tourProgressionHolder->GetObject().SetActive(expanded);
  theme::RectOf(*_itemsAndFeatureView).Fill(0, 0, 0, expanded ? kExpandedHead : kHead - 20);
  _itemsAndFeatureView->SetExpanded(expanded);
  if (_timerButton) _timerButton->GetObject().SetActive(!expanded);
  _relay->Target = expanded ? nullptr : _front.Get();
}

// Keeps the bar's contents in sight while the bar scrolls past. While the screen opens or closes, they move
// with the whole road.
void TrophyRoadTourView::LateUpdate() {
  const core::Rect bar = _tourBar->GetRect().WorldRect();
  const float edge = Canvas::ScreenSize().y / 2 - Canvas::SafeArea().YMax();
  const float above = std::max(0.f, bar.YMax() - (theme::RectOf(*_front).WorldRect().YMax() - edge));
  if (_contents->Offset().y != -above) _contents->SetOffset({0, -above});
  PlaceExpandButton(above);
  if (_season) UpdateTimerText();
}

void TrophyRoadTourView::PlaceExpandButton(float above) {
  constexpr float room = 112, speed = 1400;
  const core::Rect bar = _tourBar->GetRect().WorldRect();
  const float button = bar.YMax() - above - kExpandButton;
  const RectTransform* const bubble = BubbleOverBar ? BubbleOverBar() : nullptr;
  const float away = bubble ? button - bubble->WorldRect().Center().y : room;
  const float aside = std::abs(away) < room ? std::copysign(room, away) - away : 0;
  _aside = core::MoveTowards(_aside, aside, speed * core::Time::Delta());
  theme::RectOf(*_expandButton).SetOffset({ContractTourViewWidth - 2, _aside - above - kExpandButton});
  _expandButton->GetObject().SetActive(_relay->Target &&
                                       button + _aside > std::max(bar.y, -Canvas::ScreenSize().y / 2) + 50);
}

void TrophyRoadTourView::UpdateTimerText() {
  const int64_t left = std::max<int64_t>(0, _season->RemainingSeasonTime());
  if (std::exchange(_shownTime, left) == left) return;
  LocalizedString text = Localizer::Localize("season_ended");
  if (left > 0) {
    text = Localizer::Localize("ends_in");
    text.Text += "\n" + MetagameUtil::PrettyStringFromSecondToDays(left);
  }
  Localizer::ApplyLocalization(_timerText.Get(), text);
}

void TrophyRoadTourView::TriggerTimeToolTip() {
  TooltipView& tooltip = TooltipView::Create(*_timerButton);
  tooltip.Setup(Localizer::Localize("trophy_road_reset_trophies_tooltip", {_season->MinTrophiesToReset}));
  tooltip.Show();
}

}  // namespace ui
