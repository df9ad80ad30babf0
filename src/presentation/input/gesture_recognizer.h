#pragma once

#include "engine/core/behaviour.h"
#include "engine/input/input.h"
#include "presentation/input/input_throttle.h"

namespace presentation {

// Tells taps from swipes during a match. Touches on widgets are none of its business.
class GestureRecognizer : public core::Behaviour, public match::ISwipeSource {
 public:
  GestureRecognizer();

  presentation::InputThrottle InputThrottle;
  std::vector<match::RawInput> Consume() override { return InputThrottle.Consume(); }

 protected:
  void Update() override;

 private:
  enum class ProcessingState : uint8_t { Idle, Unknown, SingleTap, WaitingForSecondTap, SecondTap, Swipe };

  void ProcessTouch(const input::Touch& touch);
  void ProcessTouchBegan(core::Vector2 position);
  void ProcessTouchMoved(core::Vector2 position);
  void ProcessTouchStationary(core::Vector2 position);
  void ProcessTouchEnded(core::Vector2 position);
  void StartSwipeWhenFarEnough(core::Vector2 position);
  bool PastSwipeThreshold(core::Vector2 position) const;
  void Enqueue(match::TouchPhase phase, core::Vector2 position);

  std::optional<int> _fingerId;  // the touch being followed
  ProcessingState _processingState = ProcessingState::Idle;
  core::Vector2 _startPosition;
  double _gestureStartTime = 0, _lastTapTime = 0, _lastSampleTime = 0;
  const float _smallSwipeThreshold;  // pixels
};

}  // namespace presentation
