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
  ui::Localizer::ApplyLocalization(_objective.Get(), objective);
  _objective->color = core::Color::White;
  for (const Marker& marker : std::exchange(_markers, {}))
    for (const auto& look : {marker.On, marker.Off}) look->GetObject().Destroy();
  _score = 0;
  constexpr float step = kMarker + kMarkerGap;
  for (int32_t i = 0; i < maxScore; ++i) {
    const core::Vector2 place{(float(i) - float(maxScore - 1) / 2) * step, 0};
    ui::Image& off =
        theme::CreatePanel(*_row, {}, ui::Surface(core::Color::White.WithAlpha(0.22f)).Round(kMarker / 2));
    ui::Image& on = theme::CreateIcon(*_row, "ball", kMarker);
    theme::Place(off, place, {kMarker, kMarker});
    theme::Place(on, place, {kMarker, kMarker}).GetObject().SetActive(false);
    _markers.push_back({&on.GetRect(), &off.GetRect()});
  }
  core::TweenTo(*_all, _all->alpha, 1, 0.5f).Eased(core::Ease::InOutSine);
}

void ScoreMarkersView::SetScore(int32_t score) {
  _score = std::min(score, int32_t(_markers.size()));
  for (int32_t i = 0; i < _score; ++i) _markers[size_t(i)].On->GetObject().SetActive(true);
}

void ScoreMarkersView::IncreaseScore() {
  if (_score == int32_t(_markers.size())) return;
  LightUp(_markers[size_t(_score++)]);
  if (_score == int32_t(_markers.size())) Leave();
}

void ScoreMarkersView::LightUp(const Marker& marker) {
  marker.On->GetObject().SetActive(true);
  marker.On->SetLocalScale(core::Vector3::One * 1.8f);
  core::TweenLocalScale(*marker.On, core::Vector3::One, 0.5f).Eased(core::Ease::OutBack);
}

// Colours the words golden, makes the balls pulse one after another, then fades out everything.
void ScoreMarkersView::Leave() {
  constexpr float untilJumps = 0.7f, between = 0.08f, jump = 0.15f;
  core::Tween::Run(*_objective, 0.5f, [words = _objective](float progress) {
    words->color = Lerp(core::Color::White, theme::PaleGold, progress);
  });
  float wait = untilJumps;
  for (const Marker& marker : _markers) {
    core::Sequence::Create(*marker.On)
        .Wait(wait)
        .Append(core::TweenLocalScale(*marker.On, core::Vector3::One * 1.3f, jump))
        .Append(core::TweenLocalScale(*marker.On, core::Vector3::One, jump));
    wait += between;
  }
  core::TweenTo(*_all, _all->alpha, 0, 0.25f).Delayed(wait + 2 * jump);
}

}  // namespace modes
