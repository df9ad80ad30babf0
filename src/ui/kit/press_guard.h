#pragma once

#include "engine/core/task.h"

namespace ui {

// For a button that starts something: further presses count once that has ended. Copies are the same guard.
//
//   void OnPlay() { _playing.Start([this] { return Play(); }); }
class PressGuard final {
 public:
  template <std::invocable Action>
  void Start(Action&& start) const {
    if (*_running && !_running->IsEnded()) return;
    const auto running = _running;  // it may close the screen to which this belongs
    *running = start();
    running->Forget();
  }

 private:
  const std::shared_ptr<core::Task<>> _running = std::make_shared<core::Task<>>();
};

}  // namespace ui
