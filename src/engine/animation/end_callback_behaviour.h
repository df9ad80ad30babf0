#pragma once

#include "engine/animation/controller.h"

namespace animation {

// Calls back once, when its state ends. Its controller must belong to a single animator.
class EndCallbackBehaviour : public StateBehaviour {
 public:
  void SetStateExitCallback(std::function<void()> callback) { _exitCallback = std::move(callback); }
  void OnExit(Animator&) override {
    if (const auto callback = std::exchange(_exitCallback, nullptr)) callback();
  }

 private:
  std::function<void()> _exitCallback;
};

}  // namespace animation
