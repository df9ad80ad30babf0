#include "presentation/input/gesture_recognizer.h"

#include "engine/core/time.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/gamepad_input.h"
#include "match/simulation/config/swipe_time_gameplay_parameters.h"

namespace presentation {

using core::Vector2;
using match::TouchPhase;

namespace {

constexpr float kTapDuration = 0.2f, kDoubleTapTime = 0.1f;  // seconds
constexpr float kReferenceHeight = 1334, kSwipeLength = 110;
constexpr float kFlickDeadZone = 0.2f, kFlickRelease = 0.6f;  // the share of its peak at which a flick ends
constexpr float kFlickLength = 575;                           // of a fully pulled trigger, in a swipe's units
constexpr float kAimDeadZone = 0.1f, kAimMaxAngle = 40;       // degrees
constexpr Vector2 kFlickAnchor{0.5f, 0.3f};                   // of the screen

GestureRecognizer* cursorSuppressor = nullptr;  // the one that takes the gamepad's swipes

// Windows report the density of a phone of their height. Wide ones would therefore count as large tablets, on
// which swipes are weaker, so width counts only up to that of a tablet.
void FitToScreen(match::SwipeTimeGameplayParameters& parameters) {
  constexpr float widest = 0.75f;  // the width of tablets, as a share of their height
  const Vector2 size = input::Input::ScreenSize();
  parameters.ScreenDpi(input::Input::Dpi());
  parameters.ScreenSize({std::min(size.x, widest * size.y), size.y});
}

bool UIClick(Vector2 position) { return ui::Pointers::At(ui::Pointers::ToWorld(position)) != nullptr; }

}  // namespace

void GestureRecognizer::SetSwipeParameters(std::shared_ptr<match::SwipeTimeGameplayParameters> parameters) {
  _swipeParameters = std::move(parameters);
  _fitting.Disconnect();
  if (!_swipeParameters) return;
  FitToScreen(*_swipeParameters);
  _fitting = input::Input::ScreenChanged.Add([fitted = _swipeParameters] { FitToScreen(*fitted); });
}

void GestureRecognizer::SetCursorSuppressed(bool suppressed) {
  if (cursorSuppressor) foundation::GamepadCursor::Suppressed = suppressed;
}

void GestureRecognizer::OnEnable() {
  cursorSuppressor = this;
  SetCursorSuppressed(true);
}

void GestureRecognizer::OnDisable() {
  if (cursorSuppressor != this) return;
  SetCursorSuppressed(false);
  cursorSuppressor = nullptr;
}

// The match's steps run before Update in each frame, so the frame's touches are recognized here already.
// Otherwise strokes would come late on slow phones.
std::vector<match::RawInput> GestureRecognizer::Consume() {
  Recognize();
  return InputThrottle.Consume();
}

void GestureRecognizer::Update() { Recognize(); }

void GestureRecognizer::Recognize() {
  if (std::exchange(_lastFrame, core::Time::FrameCount()) == core::Time::FrameCount()) return;
  _now = core::Time::UnscaledNow();
  ProcessGamepadFlick();
  const std::span<const input::Touch> touches = input::Input::Touches();
  for (size_t i = 0; i < touches.size(); ++i) {
    if (touches[i].phase == input::TouchPhase::Began && !_fingerId) _fingerId = touches[i].id;
    if (touches[i].id == _fingerId) Follow(i);
  }
}

// Handles all that the followed touch, which is Touches()[index], has done since the last frame.
void GestureRecognizer::Follow(size_t index) {
  const std::span<const input::Touch> touches = input::Input::Touches();
  const input::Touch& touch = touches[index];
  // If the player has put down another finger on the court, the swipe follows that one.
  std::optional<Vector2> other;
  for (const input::Touch& later : touches.subspan(index + 1))
    if (later.phase != input::TouchPhase::Began && !UIClick(later.position)) other = later.position;
  for (const input::Waypoint& passed : input::Input::Waypoints()) {
    if (passed.touch != touch.id) continue;
    _now = std::max(passed.time, _lastSampleTime);
    ProcessTouchMoved(other.value_or(passed.position));
  }
  const bool rests = touch.phase == input::TouchPhase::Stationary;
  _now = rests ? core::Time::UnscaledNow() : std::max(touch.time, _lastSampleTime);
  ProcessTouch(touch.phase, other.value_or(touch.position));
}

void GestureRecognizer::ProcessTouch(input::TouchPhase phase, Vector2 position) {
  switch (phase) {
    case input::TouchPhase::Began: return ProcessTouchBegan(position);
    case input::TouchPhase::Moved: return ProcessTouchMoved(position);
    case input::TouchPhase::Stationary: return ProcessTouchStationary(position);
    case input::TouchPhase::Ended: return ProcessTouchEnded(position);
    case input::TouchPhase::Cancelled:
      // The system took the touch away. The match must not wait for its end.
      if (_processingState == ProcessingState::Swipe) Enqueue(TouchPhase::Ended, position);
      _processingState = ProcessingState::Idle;
      _fingerId.reset();
  }
}

void GestureRecognizer::ProcessTouchBegan(Vector2 position) {
  if (UIClick(position)) {
    _fingerId.reset();
    return;
  }
  _gestureStartTime = _lastSampleTime = _now;
  _startPosition = position;
  const bool isSecond =
      _processingState == ProcessingState::WaitingForSecondTap && _now < _lastTapTime + kDoubleTapTime;
  _processingState = isSecond ? ProcessingState::SecondTap : ProcessingState::Unknown;
}

void GestureRecognizer::StartSwipeWhenFarEnough(Vector2 position) {
  const bool isUndecided =
      _processingState == ProcessingState::Unknown || _processingState == ProcessingState::SecondTap;
  if (!isUndecided || !PastSwipeThreshold(position)) return;
  if (_processingState == ProcessingState::SecondTap) Tapped.Raise(_startPosition);
  const double before = _lastSampleTime;
  Enqueue(TouchPhase::Began, _startPosition);
  _lastSampleTime = before;  // so that the next sample's time covers the whole way so far
  _processingState = ProcessingState::Swipe;
}

void GestureRecognizer::ProcessTouchMoved(Vector2 position) {
  StartSwipeWhenFarEnough(position);
  if (_processingState == ProcessingState::Swipe)
    Enqueue(TouchPhase::Moved, position);
  else
    _lastSampleTime = _now;
}

void GestureRecognizer::ProcessTouchStationary(Vector2 position) {
  if (_processingState == ProcessingState::Swipe) return Enqueue(TouchPhase::Stationary, position);
  _lastSampleTime = _now;
  if (_now >= _gestureStartTime + kTapDuration) StartSwipeWhenFarEnough(position);
}

void GestureRecognizer::ProcessTouchEnded(Vector2 position) {
  StartSwipeWhenFarEnough(position);
  _fingerId.reset();
  switch (_processingState) {
    case ProcessingState::Unknown:
      if (UIClick(position)) return;
      _processingState = ProcessingState::WaitingForSecondTap;
      _lastTapTime = _now;
      return Tapped.Raise(_startPosition);
    case ProcessingState::Swipe:
      Enqueue(TouchPhase::Ended, position);
      _processingState = ProcessingState::Idle;
      return;
    case ProcessingState::SecondTap:
      DoubleTapped.Raise(_startPosition);
      _processingState = ProcessingState::Idle;
      return;
    default: return;
  }
}

void GestureRecognizer::ProcessGamepadFlick() {
  const input::Gamepad* gamepad = foundation::GamepadInput::Current();
  const bool isFree = gamepad && foundation::GamepadCursor::Suppressed && input::Input::Touches().empty();
  const float strength = isFree ? std::max(gamepad->LeftTrigger(), gamepad->RightTrigger()) : 0;
  if (strength < kFlickDeadZone) _flickPeak = 0;
  // A flick ends when the trigger is partly released. The next one can't begin before a full release.
  if (strength < std::max(kFlickDeadZone, kFlickRelease * _flickPeak)) return EndFlick();

  const Vector2 anchor = Scale(kFlickAnchor, input::Input::ScreenSize());
  if (!std::exchange(_flicking, true)) {
    _flickEnd = anchor;
    ProcessTouchBegan(anchor);
  }
  _flickPeak = std::max(_flickPeak, strength);
  const float aim = std::abs(gamepad->RightStick().x) < kAimDeadZone ? 0 : gamepad->RightStick().x;
  const float angle = kAimMaxAngle * aim * std::abs(aim) * core::kDegreesToRadians;
  const Vector2 target =
      anchor + Vector2{std::sin(angle), std::cos(angle)} * (_flickPeak * FlickLengthPixels());
  if (target == _flickEnd) return ProcessTouchStationary(_flickEnd);
  _flickEnd = target;
  ProcessTouchMoved(target);
}

void GestureRecognizer::EndFlick() {
  if (!std::exchange(_flicking, false)) return;
  // A match that has seen a swipe's beginning must see its end, too.
  if (_processingState == ProcessingState::Swipe) return ProcessTouchEnded(_flickEnd);
  _processingState = ProcessingState::Idle;
}

float GestureRecognizer::FlickLengthPixels() const {
  const float unitsPerPixel = _swipeParameters ? _swipeParameters->LengthNormalizationWithSwipeLength(1) : 0;
  return unitsPerPixel > 0 ? kFlickLength / unitsPerPixel : 0;
}

// True if the finger has gone far enough for a swipe. Half the way is enough straight up or down.
bool GestureRecognizer::PastSwipeThreshold(Vector2 position) const {
  const Vector2 way = position - _startPosition;
  const float length = way.Magnitude();
  if (length == 0) return false;
  const float least = input::Input::ScreenSize().y / kReferenceHeight * kSwipeLength;
  return length > least * (1 - 0.5f * std::abs(way.y / length));
}

void GestureRecognizer::Enqueue(TouchPhase phase, Vector2 position) {
  InputThrottle.Enqueue({.Phase = phase,
                         .StartPosition = _startPosition,
                         .Position = position,
                         .DeltaTime = phase == TouchPhase::Began ? 0 : float(_now - _lastSampleTime),
                         .Time = float(_now)});
  _lastSampleTime = _now;
}

}  // namespace presentation
