/*
 * Counts down a match's named timers and runs their callbacks, taking a timer off the list before
 * its callback runs.
 */
#include "match/assembly/server/match_timers.h"

namespace match {

// The name isn't copied: its characters must outlive the timer.
void MatchTimers::Start(std::string_view name, double seconds, std::function<void()> completed) {
  _timers.push_back({name, seconds, std::move(completed)});
}

int32_t MatchTimers::Kill(std::string_view name) {
  return static_cast<int32_t>(std::erase_if(_timers, [&](const Timer& timer) { return timer.name == name; }));
}

bool MatchTimers::Complete(std::string_view name) {
  const auto timer = std::ranges::find(_timers, name, &Timer::name);
  if (timer == _timers.end()) return false;
  // Moved out first, because Kill erases this timer and any others of that name. Only this
  // callback runs.
  const auto completed = std::move(timer->completed);
  Kill(name);
  completed();
  return true;
}

void MatchTimers::Advance(double seconds) {
  for (Timer& timer : _timers) timer.left -= seconds;
  // One at a time: a completed timer may start and kill others.
  for (;;) {
    // The search restarts from the front, so a timer started by a callback with 0 seconds runs in
    // this same call.
    const auto due = std::ranges::find_if(_timers, [](const Timer& timer) { return timer.left <= 0; });
    if (due == _timers.end()) return;
    const auto completed = std::move(due->completed);
    _timers.erase(due);
    completed();
  }
}

}  // namespace match
