#pragma once

#include "engine/core/error.h"

namespace foundation {

// Keeps events back until the owner releases them.
template <class T>
class EventQueue {
 public:
  explicit EventQueue(std::function<void(const T&)> action) : _action(std::move(action)) {
    if (!_action) throw core::Argument("Action cannot be null!");
  }

  void AddEvent(T eventData) { _queue.push_back(std::move(eventData)); }

  // Handles the oldest event first, and also those that the action adds meanwhile.
  void ExecuteQueue() {
    while (!_queue.empty()) {
      const T event = std::move(_queue.front());
      _queue.pop_front();
      _action(event);
    }
  }

 private:
  std::function<void(const T&)> _action;
  std::deque<T> _queue;
};

}  // namespace foundation
