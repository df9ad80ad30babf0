/*
 * Runs coroutines in slices, with one list of waiting routines for each kind of wait. Start runs a
 * routine up to its first wait; a wait records its condition and the innermost coroutine in the
 * RunningRoutine, and Resume then files that in the matching list. ResumeDue goes through one list
 * and continues what is due. Nested routines share the RunningRoutine of their root and hand
 * control and errors back to their caller.
 */
#include "engine/core/routine.h"

#include "engine/core/guard.h"
#include "engine/core/time.h"

namespace core {

namespace {

using Waiting = std::vector<std::unique_ptr<RunningRoutine>>;
std::array<Waiting, 3>& AllWaiting() {
  static auto* waiting = new std::array<Waiting, 3>;
  return *waiting;
}
// Tolerance for rounding errors: the sum of many short frames can fall just short of a round number.
constexpr double kWaitRounding = 1e-6;

}  // namespace

Wait NextFrame() { return Wait(Wait::For::Frame); }
Wait NextFixedStep() { return Wait(Wait::For::FixedStep); }
Wait EndOfFrame() { return Wait(Wait::For::EndOfFrame); }
Wait Until(std::function<bool()> condition) { return Wait(Wait::For::Frame, std::move(condition)); }
// The end is fixed when Seconds is called, not when it is awaited.
Wait Seconds(double seconds) {
  return Until([end = Time::Now() + seconds - kWaitRounding] { return Time::Now() >= end; });
}
Wait RealSeconds(double seconds) {
  return Until([end = Time::UnscaledNow() + seconds - kWaitRounding] { return Time::UnscaledNow() >= end; });
}

// The function is taken by value because the coroutine outlives the call; a reference would dangle
// after the wait.
Routine CallAfter(double seconds, std::function<void()> function) {
  co_await Seconds(seconds);
  function();
}

Ref<RunningRoutine> RunningRoutine::Start(Routine routine) {
  std::unique_ptr<RunningRoutine> running(new RunningRoutine(std::move(routine)));
  // Taken before Resume, which may already finish the routine; the Ref then reads null.
  const Ref<RunningRoutine> ref = running.get();
  running->_routine._handle.promise()._running = running.get();
  running->_next = running->_routine._handle;
  Resume(std::move(running));
  return ref;
}

void RunningRoutine::Resume(std::unique_ptr<RunningRoutine> running) {
  running->_isGoing = true;
  running->_next.resume();
  running->_isGoing = false;
  const auto& root = running->_routine._handle;
  // A routine that stopped itself has reached its next wait but is no longer alive, so it is
  // cleaned up below.
  if (running->IsAlive() && !root.done()) {
    AllWaiting()[static_cast<size_t>(running->_wait._for)].push_back(std::move(running));
    return;
  }
  // The error lives in the coroutine's promise, so it must be reported before the frame is
  // destroyed.
  if (root.done() && root.promise()._error)
    Guarded("A routine", [&] { std::rethrow_exception(root.promise()._error); });
  running->EndLife();
  running->_routine = Routine(nullptr);
  Graveyard::Bury(running.release());
}

void RunningRoutine::Stop() {
  EndLife();
  // A coroutine can't be destroyed while it runs; Resume does it once control is back.
  if (!_isGoing) _routine = Routine(nullptr);
}

bool RunningRoutine::IsDue() {
  // Even a condition that already holds waits for a new frame, which makes Seconds(0) the next
  // frame.
  if (_wait._for == Wait::For::Frame && _since == Time::FrameCount()) return false;
  if (!_wait._condition) return true;
  try {
    return _wait._condition();
  } catch (...) {
    LogCaught("What a routine waits for");
    Stop();
    return false;
  }
}

void RunningRoutine::ResumeDue(Wait::For what) {
  Waiting& waiting = AllWaiting()[static_cast<size_t>(what)];
  const size_t count = waiting.size();  // routines that begin to wait meanwhile are left for the next call
  // Resuming can append to this list and move its storage, so the loop goes by index.
  for (size_t i = 0; i < count; ++i) {
    if (waiting[i]->IsAlive() && waiting[i]->IsDue())
      Resume(std::move(waiting[i]));
    else if (!waiting[i]->IsAlive())
      waiting[i] = nullptr;
  }
  std::erase(waiting, nullptr);
}

void RunningRoutine::StopAll() {
  for (Waiting& waiting : AllWaiting())
    for (size_t i = 0; i < waiting.size(); ++i)
      if (waiting[i]) waiting[i]->Stop();
}

Routine::promise_type::Pause Routine::promise_type::await_transform(Wait wait) {
  _running->_wait = std::move(wait);
  _running->_since = Time::FrameCount();
  // In a nested routine this is its own handle, so that resuming continues there and not in the
  // root.
  _running->_next = Handle::from_promise(*this);
  return {};
}

std::coroutine_handle<> Routine::promise_type::Call::await_suspend(Handle caller) {
  promise_type& called = routine._handle.promise();
  called._running = caller.promise()._running;
  called._caller = caller;
  // Returning the handle starts the called routine at once, without a nested call to resume.
  return routine._handle;
}

void Routine::promise_type::Call::await_resume() {
  if (routine._handle.promise()._error) std::rethrow_exception(routine._handle.promise()._error);
}

std::coroutine_handle<> Routine::promise_type::End::await_suspend(Handle ended) noexcept {
  const auto caller = ended.promise()._caller;
  // A root has no caller: control returns to Resume.
  return caller ? caller : std::noop_coroutine();
}

}  // namespace core
