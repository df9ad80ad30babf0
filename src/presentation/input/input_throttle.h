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
  bool HasData() const { return !_queue.empty(); }
  std::vector<match::RawInput> Consume();  // newest first

  // Returns the newest sample of the swipe under way, also if this frame's steps have taken it. Null without
  // a swipe.
  const match::RawInput* Newest() const;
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
