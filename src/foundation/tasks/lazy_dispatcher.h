#pragma once

#include "foundation/tasks/thread_dispatcher.h"

namespace foundation {

// Keeps what is dispatched until the real dispatcher exists, then forwards. Delays count from that moment.
class LazyDispatcher final : public IThreadDispatcher {
 public:
  void Dispatch(Action action) override;
  void DispatchAfter(float seconds, Action action) override;
  void SetDispatcher(std::shared_ptr<IThreadDispatcher> dispatcher);

 private:
  std::mutex _mutex;
  std::shared_ptr<IThreadDispatcher> _dispatcher;
  std::vector<Action> _actions;
  std::vector<std::pair<float, Action>> _delayedActions;
};

}  // namespace foundation
