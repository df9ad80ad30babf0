/*
 * Keeps functions in a list behind a mutex. Add returns a Connection whose link takes the function
 * out again, and Call runs a copy of the list without holding the lock.
 */
#pragma once

#include "engine/core/event.h"

namespace core {

// Like Event, but thread-safe: any thread may add, remove and call the functions. The list must outlive its
// connections.
template <class... Args>
class Listeners {
 public:
  using Listener = std::function<void(Args...)>;

  [[nodiscard]] Connection Add(Listener listener) {
    const auto added = std::make_shared<const Listener>(std::move(listener));
    auto link = std::make_shared<Link>(*this, added);
    const std::lock_guard lock(_mutex);
    _listeners.push_back(added);
    return Connection(std::move(link));
  }

  void Call(Args... args) const {
    std::unique_lock lock(_mutex);
    // The mutex isn't recursive, so functions that add or disconnect would deadlock if it were
    // held. In return, one removed meanwhile may still run.
    const auto listeners = _listeners;
    lock.unlock();
    for (const auto& listener : listeners) (*listener)(args...);
  }

 private:
  struct Link : Connection::Link {
    Link(Listeners& list, std::shared_ptr<const Listener> listener)
        : list(list), listener(std::move(listener)) {}
    void Disconnect() override {
      const std::lock_guard lock(list._mutex);
      // Compares pointers, so equal functions added twice are removed separately.
      std::erase(list._listeners, listener);
    }
    Listeners& list;
    const std::shared_ptr<const Listener> listener;
  };

  mutable std::mutex _mutex;
  std::vector<std::shared_ptr<const Listener>> _listeners;
};

}  // namespace core
