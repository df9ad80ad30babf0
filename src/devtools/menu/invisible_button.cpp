/*
 * Tells taps from a long press on an area at the middle of the upper edge. Clicks only raise a
 * count, which the owner polls through ShouldOpenMenu, while a long press is timed in Update and
 * reported through Held.
 */
#include "devtools/menu/invisible_button.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "ui/theme/widgets.h"

namespace devtools {

constexpr int kClicksToOpen = 4;
constexpr double kSecondsBetween = 3;  // later taps start a new count
constexpr float kRequiredHoldTime = 1;

DebugInvisibleButton& DebugInvisibleButton::Create(core::Transform& parent) {
  ui::RectTransform& rect = ui::RectTransform::Create("DebugInvisibleButton", &parent);
  ui::theme::Pin(rect.GetObject().Add<ui::TouchArea>(), {0.5f, 1}, {0, -38}, {220, 76});
  auto& button = rect.GetObject().Add<DebugInvisibleButton>();
  button._image = &ui::theme::CreatePanel(rect, {220, 76});
  button._image->takesTouches = false;
  button.ResetPointer();
  return button;
}

void DebugInvisibleButton::OnClick(const ui::Pointer& pointer) {
  const double now = core::Time::UnscaledNow();
  // Taps at 10, 12, 14 and 16 seconds count up to 4, but one at 19 starts again at 1, as the gap
  // has reached three seconds.
  _clickCount = now - std::exchange(_lastClick, now) >= kSecondsBetween ? 1 : _clickCount + 1;
  Button::OnClick(pointer);
}

bool DebugInvisibleButton::ShouldOpenMenu() {
  if (_clickCount != kClicksToOpen) return false;
  // Using up the count makes the next poll return false.
  _clickCount = 0;
  return true;
}

void DebugInvisibleButton::OnPress(const ui::Pointer&) { _isPointerDown = true; }
void DebugInvisibleButton::OnLeave(const ui::Pointer&) { ResetPointer(); }
void DebugInvisibleButton::OnRelease(const ui::Pointer&) { ResetPointer(); }

void DebugInvisibleButton::Update() {
  if (!_isPointerDown) return;
  _pointerDownTimer += core::Time::UnscaledDelta();
  _image->GetObject().SetActive(true);
  // The panel fades in with the hold: after 0.25 of the required second its alpha is 0.25.
  _image->surface =
      ui::Surface(core::Color::White.WithAlpha(std::min(_pointerDownTimer / kRequiredHoldTime, 1.f)), 38);
  if (_pointerDownTimer < kRequiredHoldTime) return;
  // Clears the pressed state before the event, so one press raises Held once, however long the
  // finger stays.
  ResetPointer();
  _clickCount = -1;  // releasing the finger doesn't count as a tap
  Held();
}

void DebugInvisibleButton::ResetPointer() {
  _isPointerDown = false;
  _pointerDownTimer = 0;
  _image->GetObject().SetActive(false);
}

}  // namespace devtools
