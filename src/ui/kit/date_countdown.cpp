/*
 * Shows a remaining time as text next to a small clock whose hand turns in quarter steps.
 * AnimatedClock moves by itself in Update, but the text changes only when a caller passes new
 * seconds to one of the setters. DateCountdown lays out label, clock and time in a row and formats
 * the seconds through MetagameUtil.
 */
#include "ui/kit/date_countdown.h"

#include "engine/core/ease.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/metagame_util.h"
#include "ui/theme/widgets.h"

namespace ui {

AnimatedClock& AnimatedClock::Create(core::Transform& parent, float size, bool hasShadow) {
  Image& face = theme::CreateIcon(parent, "clock_face", size);
  auto& clock = face.GetObject().Add<AnimatedClock>();
  clock._clockImage = &face;
  // The shadow is optional, so its reference stays empty without one and Update checks it.
  if (hasShadow) {
    clock._pointerShadow =
        &theme::Place(theme::CreateIcon(face, "clock_hand"), {0, -size * 0.05f}, {size, size});
    clock._pointerShadow->color = theme::Shade.WithAlpha(0.45f);
  }
  clock._pointerImage = &theme::CreateIcon(face, "clock_hand", size);
  return clock;
}

// Colors the face and the hand; the shadow keeps its own shade.
void AnimatedClock::SetColor(core::Color color) { _clockImage->color = _pointerImage->color = color; }

void AnimatedClock::Update() {
  constexpr float step = 0.7f, pause = 1;
  // One round is four beats of 1.7 seconds, 6.8 in all. Wrapping there is invisible, because the
  // hand has then made a full turn.
  _elapsed = std::fmod(_elapsed + core::Time::Delta(), 4 * (pause + step));
  // The whole part of beats counts finished quarter turns, and the rest is the time within the
  // current beat. At 3.05 seconds one turn is done and 1.35 seconds of the second beat have
  // passed: the pause of 1 and half of the step of 0.7.
  const float beats = _elapsed / (pause + step), within = (beats - std::floor(beats)) * (pause + step);
  // The hand rests first and then turns; OutBack carries it slightly past the quarter before it
  // settles.
  const float turned = within < pause ? 0 : core::Evaluate(core::Ease::OutBack, (within - pause) / step);
  const auto turn = core::Quaternion::Euler({0, 0, -90 * (std::floor(beats) + turned)});
  _pointerImage->GetTransform().SetLocalRotation(turn);
  // Only the rotation is shared, so the shadow keeps its offset at every angle.
  if (_pointerShadow) _pointerShadow->GetTransform().SetLocalRotation(turn);
}

// Points the references at the copy's own images, so that a cloned clock doesn't turn the
// original's hand.
void AnimatedClock::OnCloned(const core::Copies& copies) {
  copies.Follow(_clockImage);
  copies.Follow(_pointerImage);
  copies.Follow(_pointerShadow);
}

DateCountdown& DateCountdown::Create(core::Transform& parent, float size) {
  RectTransform& rect = RectTransform::Create("DateCountdown", &parent);
  MirrorForLanguage(rect);
  rect.GetObject().Add<Row>(StackStyle{.spacing = size / 4});
  rect.FitContent(true, true);
  auto& countdown = rect.GetObject().Add<DateCountdown>();
  const auto lettering = theme::Strong(core::Color::White, size);
  countdown._labelText = &theme::CreateText(rect, "", lettering);
  // Sized from the lettering: text of 30 gets a clock of 42.
  countdown._animatedClock = &AnimatedClock::Create(rect, size * 1.4f);
  countdown._remainingTime = &theme::CreateText(rect, "", lettering);
  // The label stays out of the row until SetLabel gives it a text.
  countdown._labelText->GetObject().SetActive(false);
  return countdown;
}

void DateCountdown::SetLabel(const LocalizedString& label) {
  _labelText->GetObject().SetActive(true);
  Localizer::ApplyLocalization(_labelText.Get(), label);
}
// Takes a duration, not a point in time, and has to be called again as time passes.
void DateCountdown::SetRemainingTime(int64_t seconds) {
  _remainingTime->SetText(MetagameUtil::PrettyStringFromSeconds(seconds));
}
void DateCountdown::SetFullRemainingTime(int64_t seconds) {
  _remainingTime->SetText(MetagameUtil::PrettyStringFromSecondsFull(seconds));
}
void DateCountdown::SetRemainingDays(int64_t seconds) {
  _remainingTime->SetText(MetagameUtil::PrettyStringFromSecondToDays(seconds));
}
void DateCountdown::SetForegroundColor(core::Color color) {
  _labelText->color = _remainingTime->color = color;
  _animatedClock->SetColor(color);
}
// Hides the clock and the time together but leaves the label, which can then stand alone.
void DateCountdown::SetTimerActive(bool active) {
  _animatedClock->GetObject().SetActive(active);
  _remainingTime->GetObject().SetActive(active);
}

void DateCountdown::OnCloned(const core::Copies& copies) {
  copies.Follow(_labelText);
  copies.Follow(_remainingTime);
  copies.Follow(_animatedClock);
}

}  // namespace ui
