#pragma once

#include "match/rules/input/swipe_source.h"

namespace match {
struct MatchBuild;
}

namespace presentation {

// Swipe samples on their way from frames to the match's fixed steps. Visuals may look at waiting samples;
// only the match takes them.
class InputThrottle {
 public:
  void Enqueue(const match::RawInput& input) { _queue.push_back(input); }
  bool HasData() const;  // during a swipe, also in the frame whose steps have taken its last samples
  std::vector<match::RawInput> Consume();  // newest first

  // Of the swipe under way: where it began, and its newest sample. Zero without a swipe.
  core::Vector2 GetThrottledFirst() const { return GetThrottledRawInput().StartPosition; }
  core::Vector2 GetThrottledLast() const { return GetThrottledRawInput().Position; }
  match::RawInput GetThrottledRawInput() const;
  float GetThrottledSwipeTime() const;  // seconds; 10000 before any of it was consumed

 private:
  size_t CurrentSlice() const;  // how many samples the next step gets

  std::vector<match::RawInput> _queue;
  match::RawInput _lastTaken;
  int64_t _takenInFrame = -1;
  float _consumedSwipeTime = 0;  // of the last swipe
};

// Returns the throttle of the match's player, or an empty one if the match is played by a script.
std::shared_ptr<InputThrottle> ThrottleOf(const match::MatchBuild& build);

}  // namespace presentation
