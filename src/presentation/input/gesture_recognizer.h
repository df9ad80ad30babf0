#pragma once

#include "engine/core/behaviour.h"
#include "engine/input/input.h"
#include "presentation/input/input_throttle.h"

namespace match {
class SwipeTimeGameplayParameters;
}

namespace presentation {

// Tells taps from swipes during a match. Ignores touches on widgets. A gamepad swipes with a trigger: the
// further it is pulled, the longer the swipe. The right stick aims.
class GestureRecognizer : public core::Behaviour, public match::ISwipeSource {
 public:
  presentation::InputThrottle InputThrottle;
  std::vector<match::RawInput> Consume() override;

  // Fits the parameters to the screen, now and whenever it changes. They also say how far a gamepad swipes;
  // without them it can't.
  void SetSwipeParameters(std::shared_ptr<match::SwipeTimeGameplayParameters> parameters);

  // A match suppresses the gamepad's cursor to take its swipes. Popups over the match may need the cursor
  // back.
  static void SetCursorSuppressed(bool suppressed);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  enum class ProcessingState : uint8_t { Idle, Unknown, WaitingForSecondTap, SecondTap, Swipe };

  void Recognize();  // the touches and the gamepad of a new frame
  void Follow(size_t index);
  void ProcessTouch(input::TouchPhase phase, core::Vector2 position);
  void ProcessTouchBegan(core::Vector2 position);
  void ProcessTouchMoved(core::Vector2 position);
  void ProcessTouchStationary(core::Vector2 position);
  void ProcessTouchEnded(core::Vector2 position);
  void ProcessGamepadFlick();
  void EndFlick();
  float FlickLengthPixels() const;
  void StartSwipeWhenFarEnough(core::Vector2 position);
  bool PastSwipeThreshold(core::Vector2 position) const;
  void Enqueue(match::TouchPhase phase, core::Vector2 position);

  int64_t _lastFrame = -1;       // whose touches were recognized
  std::optional<int> _fingerId;  // the touch being followed
  ProcessingState _processingState = ProcessingState::Idle;
  core::Vector2 _startPosition;
  double _now = 0;  // time of the event being processed
  double _gestureStartTime = 0, _lastTapTime = 0, _lastSampleTime = 0;

  std::shared_ptr<match::SwipeTimeGameplayParameters> _swipeParameters;  // may be null
  core::Connection _fitting;
  bool _flicking = false;
  float _flickPeak = 0;
  core::Vector2 _flickEnd;
};

}  // namespace presentation
