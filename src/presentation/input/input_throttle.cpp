#include "presentation/input/input_throttle.h"

#include "engine/core/time.h"
#include "match/simulation/systems/match_build.h"

namespace presentation {

using match::RawInput;
using match::TouchPhase;

namespace {

constexpr float kVerySlow = 10000;

auto FindPhase(const std::vector<RawInput>& queue, TouchPhase phase) {
  return std::ranges::find(queue, phase, &RawInput::Phase);
}

}  // namespace

// A swipe's end never comes together with its beginning: the match would miss everything between them.
size_t InputThrottle::CurrentSlice() const {
  const auto begin = FindPhase(_queue, TouchPhase::Began), end = FindPhase(_queue, TouchPhase::Ended);
  if (end == _queue.end()) return _queue.size();
  return size_t(end - _queue.begin()) + (begin < end ? 0 : 1);
}

std::vector<RawInput> InputThrottle::Consume() {
  const auto last = _queue.begin() + ptrdiff_t(CurrentSlice());
  std::vector<RawInput> taken(_queue.begin(), last);
  _queue.erase(_queue.begin(), last);
  std::ranges::reverse(taken);
  if (taken.empty()) return taken;
  if (taken.back().Phase == TouchPhase::Began) _consumedSwipeTime = 0;
  for (const RawInput& input : taken) _consumedSwipeTime += input.DeltaTime;
  _lastTaken = taken.front();
  _takenInFrame = core::Time::FrameCount();
  return taken;
}

bool InputThrottle::HasData() const { return !_queue.empty() || _takenInFrame == core::Time::FrameCount(); }

RawInput InputThrottle::GetThrottledRawInput() const {
  if (_queue.empty()) return HasData() ? _lastTaken : RawInput();
  const auto end = FindPhase(_queue, TouchPhase::Ended);
  return end == _queue.end() ? _queue.back() : *end;
}

float InputThrottle::GetThrottledSwipeTime() const {
  if (!HasData() || (!_queue.empty() && _queue.front().Phase == TouchPhase::Began)) return kVerySlow;
  float time = _consumedSwipeTime;
  for (size_t i = 0; i < CurrentSlice(); ++i) time += _queue[i].DeltaTime;
  return time;
}

std::shared_ptr<InputThrottle> ThrottleOf(const match::MatchBuild& build) {
  auto throttle = build.Services.Find<InputThrottle>();
  return throttle ? throttle : std::make_shared<InputThrottle>();
}

}  // namespace presentation
