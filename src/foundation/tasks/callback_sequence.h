#pragma once

#include "engine/core/error.h"

namespace foundation {

// Callbacks that run one after another. A step ends by calling what it was given, or InvokeNext of the
// sequence that its owner kept; the last step calls neither. Copies are the same sequence.
//
//   CallbackSequence().Then([=](auto next) { ShowCoins(next); }).Then([=] { ShowCards(); }).Start();
class CallbackSequence {
 public:
  using Callback = std::function<void()>;

  CallbackSequence& Then(std::function<void(Callback next)> step) {
    _actionQueue->push_back(std::move(step));
    return *this;
  }
  template <std::invocable F>
  CallbackSequence& Then(F step) {
    return Then([step = std::move(step)](const Callback&) mutable { step(); });
  }

  void Start() const { InvokeNext(); }
  void InvokeNext() const {
    if (_actionQueue->empty()) throw core::InvalidOperation("the sequence has no step left");
    const auto step = std::move(_actionQueue->front());
    _actionQueue->pop_front();
    step(*this);
  }

  operator Callback() const {
    return [*this] { InvokeNext(); };
  }

 private:
  std::shared_ptr<std::deque<std::function<void(Callback)>>> _actionQueue =
      std::make_shared<std::deque<std::function<void(Callback)>>>();
};

}  // namespace foundation
