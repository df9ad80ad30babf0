#include "foundation/tasks/lazy_dispatcher.h"

namespace foundation {

// Forwards under the lock, to keep the order during the hand-over. This can't deadlock, as dispatchers only
// store callbacks.

void LazyDispatcher::Dispatch(Action action) {
  std::lock_guard lock(_mutex);
  if (_dispatcher)
    _dispatcher->Dispatch(std::move(action));
  else
    _actions.push_back(std::move(action));
}

void LazyDispatcher::DispatchAfter(float seconds, Action action) {
  std::lock_guard lock(_mutex);
  if (_dispatcher)
    _dispatcher->DispatchAfter(seconds, std::move(action));
  else
    _delayedActions.emplace_back(seconds, std::move(action));
}

void LazyDispatcher::SetDispatcher(std::shared_ptr<IThreadDispatcher> dispatcher) {
  std::lock_guard lock(_mutex);
  _dispatcher = std::move(dispatcher);
  for (Action& action : std::exchange(_actions, {})) _dispatcher->Dispatch(std::move(action));
  for (auto& [seconds, action] : std::exchange(_delayedActions, {}))
    _dispatcher->DispatchAfter(seconds, std::move(action));
}

}  // namespace foundation
