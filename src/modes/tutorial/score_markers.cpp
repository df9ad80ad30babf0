#include "modes/tutorial/score_markers.h"

#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/localization/localizer.h"
#include "ui/theme/widgets.h"

namespace modes {

namespace theme = ui::theme;

static constexpr float kMarker = 84, kMarkerGap = 22;

ScoreMarkersView& ScoreMarkersView::Create(core::Transform& parent) {
  ui::Image& panel = theme::CreatePanel(parent, {}, theme::HudChip);
  panel.GetObject().name = "ScoreMarkers";
  panel.takesTouches = false;
  theme::Pin(panel, {0.5f, 1}, {0, -260}, {860, 230});
  auto& view = panel.GetObject().Add<ScoreMarkersView>();
  view._panel = &panel;
  view._all = &panel.GetObject().Add<ui::Group>();
  view._all->takesTouches = false;
  view._all->alpha = 0;
  view._objective = &theme::CreateText(panel, "", theme::Strong(core::Color::White, 50));
  theme::Place(*view._objective, {0, 56}, {800, 80});
  view._row = &ui::RectTransform::Create("Markers", &panel.GetTransform());
  view._row->SetOffset({0, -44});
  return view;
}

void ScoreMarkersView::Setup(const ui::LocalizedString& objective, int32_t maxScore) {
  core::Tween::KillAll(*this);  // may still be leaving
  ui::Localizer::ApplyLocalization(_objective.Get(), objective);
  for (core::Transform& look : _row->Children()) look.GetObject().Destroy();
  _markers.clear();
  _score = 0;
  constexpr float step = kMarker + kMarkerGap;
  for (int32_t i = 0; i < maxScore; ++i) {
    const core::Vector2 place{(float(i) - float(maxScore - 1) / 2) * step, 0};
    ui::Image& off =
        theme::CreatePanel(*_row, {}, ui::Surface(core::Color::White.WithAlpha(0.22f)).Round(kMarker / 2));
    ui::Image &glow = theme::CreateIcon(*_row, "glow", kMarker),
              &on = theme::CreateIcon(*_row, "ball", kMarker);
    for (ui::Image* const look : {&off, &glow, &on}) theme::Place(*look, place, {kMarker, kMarker});
    for (ui::Image* const look : {&glow, &on}) look->GetObject().SetActive(false);
    _markers.push_back({&off, &glow, &on});
  }
  Gild(0);
  core::TweenTo(*_all, _all->alpha, 1, 0.5f).Eased(core::Ease::InOutSine);
}

void ScoreMarkersView::SetScore(int32_t score) {
  _score = std::min(score, int32_t(_markers.size()));
  for (int32_t i = 0; i < _score; ++i) {
    const Marker& marker = _markers[size_t(i)];
    marker.Off->GetObject().SetActive(false);
    marker.On->GetObject().SetActive(true);
  }
}

void ScoreMarkersView::IncreaseScore() {
  if (_score == int32_t(_markers.size())) return;
  const Marker& marker = _markers[size_t(_score++)];
  LightUp(marker, _score == int32_t(_markers.size()));
}

// The ball fades in while it shrinks, then it springs up in front of a glow that spreads.
void ScoreMarkersView::LightUp(const Marker& marker, bool isLast) {
  constexpr float half = 0.5f, large = 1.25f, small = 0.8f, spread = 3;
  ui::Image &ball = *marker.On, &glow = *marker.Glow, &off = *marker.Off;
  core::Transform& size = ball.GetTransform();
  ball.GetObject().SetActive(true);
  ball.color.a = 0;
  size.SetLocalScale(core::Vector3::One * large);
  core::Sequence::Create(ball)
      .Append(core::TweenTo(ball, ball.color.a, 1, half).Eased(core::Ease::InOutSine))
      .Join(core::TweenLocalScale(size, core::Vector3::One * small, half).Eased(core::Ease::InOutSine))
      .Call([&glow, &off] {
        off.GetObject().SetActive(false);
        glow.GetObject().SetActive(true);
      })
      .Append(core::TweenLocalScale(size, core::Vector3::One, half).Eased(core::Ease::InQuart))
      .Join(core::TweenLocalScale(glow.GetTransform(), core::Vector3::One * spread, half))
      .Join(core::TweenTo(glow, glow.color.a, 0, half))
      .Call([this, isLast] {
        if (isLast) Leave();
      });
}

void ScoreMarkersView::Gild(float share) {
  _panel->SetFill(Lerp(theme::HudChip.fill.At(0), theme::Tone::Gold.foot, share));
  _objective->color = Lerp(core::Color::White, theme::PaleGold, share);
  for (const Marker& marker : _markers) marker.On->color = _objective->color;
}

// Turns everything golden, makes the balls pulse one after another, then fades out.
void ScoreMarkersView::Leave() {
  constexpr float change = 0.5f, untilJumps = 0.7f, between = 0.08f, jump = 0.15f;
  core::Sequence& leaving = core::Sequence::Create(*this);
  leaving.Append(core::Tween::Run(*this, change, [this](float share) { Gild(share); }));
  float start = untilJumps;
  for (const Marker& marker : _markers) {
    core::Transform& ball = marker.On->GetTransform();
    leaving.Insert(start, core::TweenLocalScale(ball, core::Vector3::One * 1.3f, jump))
        .Insert(start + jump, core::TweenLocalScale(ball, core::Vector3::One, jump));
    start += between;
  }
  leaving.Append(core::TweenTo(*_all, _all->alpha, 0, 0.25f));
}

}  // namespace modes
