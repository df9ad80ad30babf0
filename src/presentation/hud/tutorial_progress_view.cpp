/*
 * Shows progress towards a goal as a continuous filling or as separate parts, with a marker that
 * moves along the bar. GoalSetup resets the display and draws a score of 0 through GoalUpdate,
 * which also starts the fade when the goal is reached. A goal set during that fade waits in
 * `_next` and is applied by the fade's end handler.
 */
#include "presentation/hud/tutorial_progress_view.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/enclosures.h"
#include "ui/theme/widgets.h"

namespace presentation {

namespace theme = ui::theme;

namespace {

constexpr float kWidth = 720, kHeight = 44, kInset = 5;

ui::Surface Filling() { return theme::BarFilling(theme::Tone::Green); }

}  // namespace

GameplayTutorialProgressView& GameplayTutorialProgressView::Create(core::Transform& parent) {
  constexpr float top = 140;
  ui::Image& track = theme::CreatePanel(parent, {kWidth, kHeight}, theme::BarTrack());
  track.GetObject().name = "TutorialProgress";
  track.GetRect().SetAnchors({0.5f, 1}, {0.5f, 1});
  track.GetRect().SetOffset({0, -top});
  auto& view = track.GetObject().Add<GameplayTutorialProgressView>();
  view._canvas = &track.GetObject().Add<ui::Group>();
  view._canvas->takesTouches = false;
  view._progressBar = &track.GetRect();

  view._progressMaskFill = &theme::CreatePanel(track, {}, Filling());
  // Both anchors lie on the track's left edge, so GoalUpdate sets the filling's width through its
  // right offset.
  view._progressMaskFill->GetRect().SetAnchors({0, 0}, {0, 1});

  auto& marker = ui::RectTransform::Create("marker", &track.GetTransform());
  marker.SetSize({320, 64});
  view._bgScore = &marker;
  ui::Image& label = theme::CreatePanel(marker, {320, 64}, theme::HudChip);
  label.GetRect().SetOffset({0, -68});
  view._scoreBg = &label;
  view._scoreLabel = &theme::CreateText(marker, "", theme::Strong(theme::PaleGold, 38));
  view._scoreLabel->GetRect().SetOffset({0, -68});
  theme::CreateIcon(marker, "ball", 72);
  return view;
}

void GameplayTutorialProgressView::ShowParts(int32_t count) {
  for (const auto& part : std::exchange(_parts, {})) part->GetObject().Destroy();
  // The lower limit of 1 avoids dividing by zero when the bar has no parts.
  const float width = (kWidth - 2 * kInset) / float(std::max(1, count));
  for (int32_t i = 0; i < count; ++i) {
    ui::Image& part = theme::CreatePanel(*_progressBar, {width - 4, kHeight - 2 * kInset}, Filling());
    // Centres each part in its share, measured from the middle of the track. For 4 parts a share
    // is 177.5 wide, so the centres run from -266.25 to 266.25, with gaps of 4 between the parts.
    part.GetRect().SetOffset({(float(i) + 0.5f) * width - kWidth / 2 + kInset, 0});
    // Goes before the marker among the siblings; appended, it would come after it.
    part.GetTransform().SetSiblingIndex(0);
    part.GetObject().SetActive(false);
    _parts.emplace_back(&part);
  }
}

void GameplayTutorialProgressView::GoalSetup(int32_t goal, std::string goalTextSingle,
                                             std::string goalTextMulti) {
  // Still fading: keep the goal for later. Another one set meanwhile replaces it.
  if (_animAlpha) {
    _next = [this, goal, single = std::move(goalTextSingle), multi = std::move(goalTextMulti)] {
      GoalSetup(goal, single, multi);
    };
    return;
  }
  _hasFaded = false;
  _canvas->alpha = 1;
  _goal = goal;
  _goalTextSingle = std::move(goalTextSingle);
  _goalTextMulti = std::move(goalTextMulti);
  const bool isInParts = goal == 2 || goal == 4;
  ShowParts(isInParts ? goal : 0);
  _progressMaskFill->GetObject().SetActive(!isInParts);
  GoalUpdate(0);
}

void GameplayTutorialProgressView::GoalUpdate(int32_t score) {
  // With a goal waiting, scores are ignored until it has been set up.
  if (_next) return;
  const float share = _goal > 0 ? float(score) / float(_goal) : 0;
  // Lights the one part that belongs to this score, so 3 lights index 2. Parts lit before stay lit
  // until ShowParts replaces them.
  if (score > 0 && size_t(score) <= _parts.size()) _parts[size_t(score - 1)]->GetObject().SetActive(true);
  // For 1 of 5 the right edge lies at 5 + 0.2 * 710 = 147. The share is clamped here, so the
  // filling stays within the track.
  _progressMaskFill->GetRect().SetOffsets({kInset, kInset},
                                          {kInset + core::Clamp01(share) * (kWidth - 2 * kInset), -kInset});
  // The marker is placed from the middle: a share of 0.2 gives -216.
  _bgScore->SetOffset({(share - 0.5f) * kWidth, 0});

  const std::string& text = score > 1 ? _goalTextMulti : _goalTextSingle;
  _scoreLabel->GetObject().SetActive(!text.empty());
  _scoreBg->GetObject().SetActive(!_goalTextSingle.empty());
  _scoreLabel->SetText(score > 1
                           ? core::FormatPositional(text, {std::to_string(score)})
                           : core::FormatPositional(text, {std::to_string(score), std::to_string(_goal)}));
  // `_hasFaded` is only set once the first two checks have passed, so repeating the final score
  // doesn't start a second fade.
  if (score != _goal || _goal <= 0 || std::exchange(_hasFaded, true)) return;
  _animAlpha = &core::TweenTo(*_canvas, _canvas->alpha, 0, 1).OnEnd([this] {
    // Cleared before the next goal is set, or GoalSetup would queue it again. `_next` is emptied
    // before the call too, because GoalUpdate returns early while it is set.
    _animAlpha = nullptr;
    if (const auto next = std::exchange(_next, nullptr)) next();
  });
}

}  // namespace presentation
