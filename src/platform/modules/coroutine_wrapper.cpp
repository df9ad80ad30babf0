/*
 * Runs routines on a scene component for callers outside any scene, through a reference that is
 * checked before each start.
 */
#include "platform/modules/coroutine_wrapper.h"

#include "engine/core/scene_object.h"

namespace platform {

CoroutineWrapper::CoroutineWrapper(std::string name)
    : _coroutineExposer(&core::SceneObject::Create(std::move(name)).Add<CoroutineExposer>()) {}

CoroutineWrapper::Handle CoroutineWrapper::StartCoroutine(core::Routine routine) const {
  return _coroutineExposer ? _coroutineExposer->StartRoutine(std::move(routine)) : nullptr;
}

CoroutineWrapper::Handle CoroutineWrapper::DispatchAsync(std::function<void()> action,
                                                         float afterSeconds) const {
  // An empty action is replaced by one that does nothing, since calling an empty std::function
  // throws.
  return StartCoroutine(core::CallAfter(
      afterSeconds, action ? std::move(action) : [] {}));
}

void CoroutineWrapper::StopCoroutine(Handle routine) const {
  if (routine) routine->Stop();
}

}  // namespace platform
