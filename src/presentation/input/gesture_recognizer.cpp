#include "presentation/input/gesture_recognizer.h"

#include "engine/core/time.h"
#include "engine/ui/pointers.h"

namespace presentation {

using core::Vector2;
using match::TouchPhase;

namespace {

constexpr float kTapDuration = 0.2f, kDoubleTapTime = 0.1f;  // seconds
constexpr float kReferenceHeight = 1334, kSwipeLength = 110;

double Now() { return core::Time::UnscaledNow(); }
bool UIClick(Vector2 position) { return ui::Pointers::At(ui::Pointers::ToWorld(position)) != nullptr; }

}  // namespace

GestureRecognizer::GestureRecognizer()
    : _smallSwipeThreshold(input::Input::ScreenSize().y / kReferenceHeight * kSwipeLength) {}

void GestureRecognizer::Update() {
  for (const input::Touch& touch : input::Input::Touches()) {
    if (touch.phase == input::TouchPhase::Began && !_fingerId) {
      _fingerId = touch.id;
      ProcessTouchBegan(touch.position);
    } else if (touch.id == _fingerId) {
      ProcessTouch(touch);
    }
  }
  if (_processingState == ProcessingState::SingleTap) {
    _processingState = ProcessingState::WaitingForSecondTap;
    Tapped.Raise(_startPosition);
  }
}

void GestureRecognizer::ProcessTouch(const input::Touch& touch) {
  switch (touch.phase) {
    case input::TouchPhase::Began: return ProcessTouchBegan(touch.position);
    case input::TouchPhase::Moved: return ProcessTouchMoved(touch.position);
    case input::TouchPhase::Stationary: return ProcessTouchStationary(touch.position);
    case input::TouchPhase::Ended: return ProcessTouchEnded(touch.position);
    case input::TouchPhase::Cancelled:
      // The system took it away. The match must not wait for its end.
      if (_processingState == ProcessingState::Swipe) Enqueue(TouchPhase::Ended, touch.position);
      _processingState = ProcessingState::Idle;
      _fingerId.reset();
  }
}

void GestureRecognizer::ProcessTouchBegan(Vector2 position) {
  if (UIClick(position)) {
    _fingerId.reset();
    return;
  }
  _gestureStartTime = _lastSampleTime = Now();
  _startPosition = position;
  const bool isSecond =
      _processingState == ProcessingState::WaitingForSecondTap && Now() < _lastTapTime + kDoubleTapTime;
  _processingState = isSecond ? ProcessingState::SecondTap : ProcessingState::Unknown;
}

void GestureRecognizer::StartSwipeWhenFarEnough(Vector2 position) {
  const bool isUndecided =
      _processingState == ProcessingState::Unknown || _processingState == ProcessingState::SecondTap;
  if (!isUndecided || !PastSwipeThreshold(position)) return;
  if (_processingState == ProcessingState::SecondTap) Tapped.Raise(_startPosition);
  const double began = _lastSampleTime;
  _lastSampleTime = Now();
  Enqueue(TouchPhase::Began, _startPosition);
  _lastSampleTime = began;  // its first way counts for the next sample
  _processingState = ProcessingState::Swipe;
}

void GestureRecognizer::ProcessTouchMoved(Vector2 position) {
  StartSwipeWhenFarEnough(position);
  if (_processingState == ProcessingState::Swipe)
    Enqueue(TouchPhase::Moved, position);
  else
    _lastSampleTime = Now();
}

void GestureRecognizer::ProcessTouchStationary(Vector2 position) {
  if (_processingState == ProcessingState::Swipe) return Enqueue(TouchPhase::Stationary, position);
  _lastSampleTime = Now();
  if (Now() >= _gestureStartTime + kTapDuration) StartSwipeWhenFarEnough(position);
}

void GestureRecognizer::ProcessTouchEnded(Vector2 position) {
  StartSwipeWhenFarEnough(position);
  _fingerId.reset();
  switch (_processingState) {
    case ProcessingState::Unknown:
      if (UIClick(position)) return;
      _processingState = ProcessingState::SingleTap;
      _lastTapTime = Now();
      return;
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

// Up and down half of the way is enough.
bool GestureRecognizer::PastSwipeThreshold(Vector2 position) const {
  const Vector2 way = position - _startPosition;
  const float length = way.Magnitude();
  if (length == 0) return false;
  return length > _smallSwipeThreshold * (1 - 0.5f * std::abs(way.y / length));
}

void GestureRecognizer::Enqueue(TouchPhase phase, Vector2 position) {
  const double now = Now();
  InputThrottle.Enqueue({.Phase = phase,
                         .StartPosition = _startPosition,
                         .Position = position,
                         .DeltaTime = phase == TouchPhase::Began ? 0 : float(now - _lastSampleTime),
                         .Time = float(now)});
  _lastSampleTime = now;
}

}  // namespace presentation
