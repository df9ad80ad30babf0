/*
 * Draws a season's score as a bar with a level badge, and lets points the player hasn't seen
 * arrive step by step. SetupProgressBar starts from the score last seen,
 * ProgressBarAnimationStarted times the badge's change, and ProgressBarAnimation adds points up to
 * the target in view. ProgressBarAnimationCompleted counts on to the real score and sets the view
 * up again with the state marked as seen. The bar's value is written in Draw, which also stores
 * the score, so _score is what the screen shows.
 */
#include "ui/screens/season/battle_pass_progress_bar.h"

#include "engine/core/tween.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"

namespace ui {

using core::Vector3;
using theme::Rgb;

namespace {

// One entry per Layout: the home screen's button, and the strip across the battle pass.
struct Measures {
  core::Vector2 badgeAnchor, badgeAt;
  float badge, level;
  core::Vector2 barFrom, barTo;  // from the lower left and the upper right corner
};
// In the order of Layout, whose value is the index. In the pass, the offsets 32 and -32 leave a
// bar 64 high in a strip of 128.
constexpr Measures kMeasures[] = {
    {{0.5f, 1}, {0, -106}, 84, 38, {24, 16}, {-24, -150}},
    {{1, 0.5f}, {-115, 0}, 164, 62, {70, 32}, {-155, -32}},
};
// A Layout added without a row here stops the build instead of reading past the end.
static_assert(std::size(kMeasures) == core::MemberCount<BattlePassProgressBarView::Layout>());

}  // namespace

BattlePassProgressBarView& BattlePassProgressBarView::Create(theme::Parent parent, Layout layout) {
  const Measures& its = kMeasures[size_t(layout)];
  RectTransform& rect = RectTransform::Create("BattlePassProgressBarView", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<BattlePassProgressBarView>();

  view._progressBar = &theme::CreateProgressBar(rect, theme::Tone::Gold);
  RectTransform& bar = view._progressBar->GetRect();
  bar.Fill();
  bar.SetOffsets(its.barFrom, its.barTo);
  if (layout == Layout::Pass) {
    // The score text and the star exist in this layout alone, so the other methods test them for
    // null.
    view._progressText = &theme::CreateText(bar, "", theme::Caption(theme::Tone::Violet, 42));
    view._points = &theme::Pin(theme::CreateIcon(rect, "star"), {0, 0.5f}, {80, 0}, {110, 110});
  }
  view._allDoneProgress = &CreateLocalizedText(
      bar, "battle_pass_all_done", theme::Caption(theme::Tone::Violet, layout == Layout::Pass ? 42 : 24));

  view._light = &theme::Pin(theme::CreatePanel(rect, {}, theme::PillSurface(theme::Tone::Gold)),
                            its.badgeAnchor, its.badgeAt, {its.badge, its.badge});
  view._light->surface = Surface(core::Color::White.WithAlpha(0.8f), its.badge / 2).Glow(30, theme::PaleGold);
  // Invisible until PlayTierUp lets it flash.
  view._light->color.a = 0;
  view._badge =
      &theme::Pin(theme::CreateIcon(rect, ""), its.badgeAnchor, its.badgeAt, {its.badge, its.badge});
  view._trackLevelText = &theme::CreateText(*view._badge, "", theme::Caption(theme::Tone::Gold, its.level));
  for (Graphic* piece : {static_cast<Graphic*>(view._light.Get()), static_cast<Graphic*>(view._badge.Get()),
                         static_cast<Graphic*>(view._progressBar.Get())})
    piece->takesTouches = false;
  return view;
}

void BattlePassProgressBarView::SetLevel(int32_t level) { _trackLevelText->SetText(std::to_string(level)); }

void BattlePassProgressBarView::Draw(float score, int32_t targetScore) {
  _score = score;
  // A target of 0 or less gives a full bar and avoids the division. The bar is capped at 1, the
  // text isn't.
  _progressBar->value = targetScore > 0 ? std::min(score / float(targetScore), 1.f) : 1;
  if (_progressText)
    _progressText->SetText(core::FormatPositional("{0} / {1}", {int32_t(score), targetScore}));
}

// A new level shows only once the bar has filled up to it.
void BattlePassProgressBarView::SetupProgressBar(const BattlePassState& state) {
  _unlockedMilestone = state.UnlockedNewMilestone;
  // With a new milestone, the old target, level and badge stay until the animation replaces them:
  // reaching level 5 starts out as level 4.
  _targetScore = _unlockedMilestone ? state.PreviousTargetScore : state.CurrentTargetScore;
  _level = state.TrackLevel;
  _currentTier = state.IsTail ? Sprites::Find("gift") : state.MilestoneCurrentTier;
  SetLevel(_unlockedMilestone ? _level - 1 : _level);
  _badge->sprite = _unlockedMilestone ? state.MilestonePreviousTier : _currentTier;
  _trackLevelText->GetObject().SetActive(!state.IsTail);
  // An unlocked milestone has to play first, even if it was the last one.
  const bool isAllDone = state.IsComplete && !_unlockedMilestone;
  _allDoneProgress->GetObject().SetActive(isAllDone);
  if (_progressText) _progressText->GetObject().SetActive(!isAllDone);
  // While an animation runs, the drawn score is kept, so that another setup doesn't throw the bar
  // back.
  if (_animationCount < 1) _score = float(state.PreviousScore);
  Draw(isAllDone ? float(_targetScore) : _score, _targetScore);
}

void BattlePassProgressBarView::ProgressBarAnimationStarted() {
  ++_animationCount;
  // Relies on the flag from the last SetupProgressBar. The badge changes after 0.5 s, BadgeChanged
  // follows at 2 s and BadgeClapped at 2.65 s, however many points have landed by then.
  if (!_unlockedMilestone) return;
  core::Sequence::Create(*this)
      .Wait(0.5)
      .Call([this] { PlayTierUp(); })
      .Wait(1.5)
      .Call([this] { BadgeChanged(); })
      .Wait(0.65)
      .Call([this] { BadgeClapped(); });
}

void BattlePassProgressBarView::PlayTierUp() {
  _badge->sprite = _currentTier;
  SetLevel(_level);
  core::Transform& badge = _badge->GetTransform();
  // Stops a pulse that is still running, or two would set the scale at once.
  core::Tween::KillAll(badge);
  core::Sequence::Create(badge)
      .Append(TweenLocalScale(badge, Vector3::One * 1.35f, 0.25f))
      .Append(TweenLocalScale(badge, Vector3::One, 0.5f).Eased(core::Ease::OutBounce));
  core::Sequence::Create(*_light)
      .Append(core::TweenTo(*_light, _light->color.a, 1, 0.25f))
      .Append(core::TweenTo(*_light, _light->color.a, 0, 0.8f));
}

void BattlePassProgressBarView::ProgressBarAnimation(float step) {
  // The cap keeps the bar within its level: at 80 of 100, a step of 30 shows 100. The rest is left
  // to ProgressBarAnimationCompleted.
  Draw(std::min(_score + step, float(_targetScore)), _targetScore);
  if (step > 0) Progressed();
}

core::Tween& BattlePassProgressBarView::Count(float from, float to, int32_t targetScore, float seconds) {
  return core::Tween::Run(*this, seconds, [=, this](float progress) {
    Draw(core::LerpUnclamped(from, to, progress), targetScore);
  });
}

void BattlePassProgressBarView::ProgressBarAnimationCompleted(const BattlePassState& state) {
  _animationCount = std::max(_animationCount - 1, 0);
  if (_animationCount > 0) return;  // another animation is still running
  if (state.IsComplete) return FinishProgressAnimation(state);
  const float score = float(state.CurrentScore);
  const int32_t target = state.CurrentTargetScore;
  core::Sequence& end = core::Sequence::Create(*this);
  // After a new milestone the bar drains from the old target to 0, then rises to the new score,
  // 0.5 s each. Otherwise it goes on from what is drawn, say from 60 to 65.
  if (_unlockedMilestone)
    end.Wait(0.5)
        .Append(Count(float(state.PreviousTargetScore), 0, target, 0.5f))
        .Append(Count(0, score, target, 0.5f));
  else
    end.Append(Count(_score, score, target, 1));
  // Copies the state, since the sequence ends after this method has returned.
  end.OnEnd([this, state] { FinishProgressAnimation(state); });
}

void BattlePassProgressBarView::FinishProgressAnimation(const BattlePassState& state) {
  // With equal scores and no milestone flag, SetupProgressBar shows the new level at rest.
  // BattlePassStateHandler isn't told of this.
  BattlePassState seen = state;
  seen.UnlockedNewMilestone = false;
  seen.PreviousScore = state.CurrentScore;
  SetupProgressBar(seen);
  AnimationFinished();
}

void BattlePassProgressBarView::SetLine(core::Color color) {
  for (Text* words : {_progressText.Get(), _allDoneProgress.Get()})
    if (words) words->look.outlineColor = words->look.shadowColor = color;
}

core::Transform& BattlePassProgressBarView::ClaimAnimationTarget() const {
  return _points ? _points->GetTransform() : _badge->GetTransform();
}

}  // namespace ui
