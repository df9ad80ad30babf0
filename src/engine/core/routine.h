#pragma once

#include "engine/core/ref.h"

namespace core {

class RunningRoutine;

// What a routine waits for. Routines that wait for the same thing resume in the order in which they began.
class Wait {
 public:
  enum class For : uint8_t { Frame, FixedStep, EndOfFrame };

  explicit Wait(For what, std::function<bool()> condition = nullptr)
      : _for(what), _condition(std::move(condition)) {}

 private:
  friend class RunningRoutine;
  For _for;
  std::function<bool()> _condition;
};

Wait NextFrame();                             // after the updates
Wait Seconds(double seconds);                 // of game time; 0 is the next frame
Wait RealSeconds(double seconds);             // also while game time stands still
Wait NextFixedStep();                         // after the fixed updates
Wait EndOfFrame();                            // after drawing
Wait Until(std::function<bool()> condition);  // asked once a frame

// A function that runs over several frames. Behaviour::StartRoutine makes the behaviour its owner,
// core::Start is for routines that nobody ends early.
//
//   core::Routine Bell::Ring() {
//     for (int i = 0; i < 3; ++i) {
//       Strike();
//       co_await core::Seconds(0.5);
//     }
//     co_await FadeOut();  // another routine
//   }
class [[nodiscard]] Routine {
 public:
  class promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Routine& operator=(Routine other) noexcept {
    std::swap(_handle, other._handle);
    return *this;
  }
  ~Routine() {
    if (_handle) _handle.destroy();
  }

 private:
  friend class RunningRoutine;
  explicit Routine(Handle handle) : _handle(handle) {}
  Handle _handle;
};

// A routine between its start and its end; a Ref to it reads null after that.
class RunningRoutine : public Object {
 public:
  void Stop();  // its locals are destroyed now, or at its next wait when it stops itself

  static Ref<RunningRoutine> Start(Routine routine);
  static void ResumeDue(Wait::For what);  // called in each frame
  static void StopAll();

 private:
  friend class Routine::promise_type;
  explicit RunningRoutine(Routine routine) : _routine(std::move(routine)) {}
  static void Resume(std::unique_ptr<RunningRoutine> running);
  bool IsDue();

  Routine _routine;
  std::coroutine_handle<> _next;  // the innermost of the nested routines
  Wait _wait{Wait::For::Frame};
  int64_t _since = 0;  // the frame in which the wait began
  bool _isGoing = false;
};

inline Ref<RunningRoutine> Start(Routine routine) { return RunningRoutine::Start(std::move(routine)); }
Routine CallAfter(double seconds, std::function<void()> function);

class Routine::promise_type {
 public:
  Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception() { _error = std::current_exception(); }

  struct End {
    bool await_ready() noexcept { return false; }
    std::coroutine_handle<> await_suspend(
        Handle ended) noexcept;  // resumes the routine that waits for this one
    void await_resume() noexcept {}
  };
  End final_suspend() noexcept { return {}; }

  struct Pause {
    bool await_ready() { return false; }
    void await_suspend(std::coroutine_handle<>) {}
    void await_resume() {}
  };
  Pause await_transform(Wait wait);

  struct Call {
    explicit Call(Routine&& called)
        : routine(std::move(called)) {}  // g++ 12 destroys an aggregate twice here
    Routine routine;
    bool await_ready() { return false; }
    std::coroutine_handle<> await_suspend(Handle caller);
    void await_resume();
  };
  Call await_transform(Routine&& routine) { return Call(std::move(routine)); }

 private:
  friend class RunningRoutine;
  RunningRoutine* _running = nullptr;
  std::coroutine_handle<> _caller;
  std::exception_ptr _error;
};

}  // namespace core
