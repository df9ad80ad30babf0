#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/routine.h"

namespace platform {

// The scene component on which a CoroutineWrapper's routines run.
class CoroutineExposer final : public core::Behaviour {};

// Lets objects that have no place in a scene run routines and call something after a delay. Everything stops
// when the scene object that it runs on is destroyed. Main thread only.
class CoroutineWrapper {
 public:
  using Handle = core::Ref<core::RunningRoutine>;

  explicit CoroutineWrapper(std::string name);  // on a new object of that name in the active scene
  explicit CoroutineWrapper(core::Ref<CoroutineExposer> exposer) : _coroutineExposer(exposer) {}

  Handle StartCoroutine(core::Routine routine) const;  // null if the scene object is gone
  // Calls `action` after so many seconds of game time, in the next frame at the earliest.
  Handle DispatchAsync(std::function<void()> action, float afterSeconds = 0) const;
  void StopCoroutine(Handle routine) const;  // no-op if it has ended

 private:
  core::Ref<CoroutineExposer> _coroutineExposer;
};

}  // namespace platform
