#pragma once

#include "engine/core/error.h"

namespace foundation {

// Steps that run one after the other. Each gets a function that starts the next step; the last must not call
// it:
//
//   CallbackSequence::Begin()
//       ->Then([=](auto next) { ShowBag(next); })
//       ->Then([=](auto) { ShowCard(); })
//       ->Start();
class CallbackSequence : public std::enable_shared_from_this<CallbackSequence> {
 public:
  using Next = std::function<void()>;

  static std::shared_ptr<CallbackSequence> Begin() {
    return std::shared_ptr<CallbackSequence>(new CallbackSequence);
  }

  std::shared_ptr<CallbackSequence> Then(std::function<void(Next)> callback) {
    _actionQueue.push_back(std::move(callback));
    return shared_from_this();
  }
  void Start() { InvokeNext(); }
  void InvokeNext() {
    if (_actionQueue.empty()) throw core::InvalidOperation("the sequence has no further step");
    const auto callback = std::move(_actionQueue.front());
    _actionQueue.pop_front();
    callback([self = shared_from_this()] { self->InvokeNext(); });
  }

 private:
  CallbackSequence() = default;
  std::deque<std::function<void(Next)>> _actionQueue;
};

}  // namespace foundation
