#pragma once

#include "engine/core/task.h"

namespace ui {

// For a button that starts a task: further presses are ignored until the task has ended. Copies share their
// state.
//
//   void OnPlay() { _playing.Start([this] { return Play(); }); }
class PressGuard final {
 public:
  template <std::invocable Action>
  void Start(Action&& start) const {
    if (IsRunning()) return;
    const auto running = _running;  // start() may destroy the screen that owns this guard
    *running = start();
    running->Forget();
  }

  bool IsRunning() const { return *_running && !_running->IsEnded(); }

 private:
  const std::shared_ptr<core::Task<>> _running = std::make_shared<core::Task<>>();
};

}  // namespace ui
