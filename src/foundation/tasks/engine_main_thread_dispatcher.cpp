#include "foundation/tasks/engine_main_thread_dispatcher.h"

#include "engine/core/routine.h"
#include "foundation/tasks/lazy_dispatcher.h"

namespace foundation {

std::shared_ptr<EngineMainThreadDispatcher> EngineMainThreadDispatcher::_instance;

void EngineMainThreadDispatcher::Initialize() {
  _instance = std::make_shared<EngineMainThreadDispatcher>();
  if (auto* lazy = dynamic_cast<LazyDispatcher*>(ThreadDispatcher::defaultDispatcher.get()))
    lazy->SetDispatcher(_instance);
}

void EngineMainThreadDispatcher::Dispatch(Action action) {
  if (action) core::DispatchQueue::Post(std::move(action));
}

void EngineMainThreadDispatcher::DispatchAfter(float seconds, Action action) {
  if (!action) return;
  core::DispatchQueue::Post(
      [seconds, action = std::move(action)] { core::Start(core::CallAfter(seconds, action)); });
}

}  // namespace foundation
