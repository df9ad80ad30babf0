/*
 * Threads take work in order from one shared queue. Each holds a reference to the State, so a
 * detached thread can still use it when the Workers object is gone.
 */
#include "engine/core/workers.h"

#include "engine/core/guard.h"

namespace core {

Workers::Workers(size_t most) : _most(most) {
  _threads.emplace_back([state = _state] { state->Loop(); });
}

void Workers::Run(std::function<void()> work) {
  const std::lock_guard lock(_state->mutex);
  _state->work.push_back(std::move(work));
  // A thread that was notified but hasn't woken yet still counts as idle, so the idle ones are
  // compared with all waiting work.
  if (_state->idle < _state->work.size() && _threads.size() < _most) {
    try {
      _threads.emplace_back([state = _state] { state->Loop(); });
    } catch (const std::system_error&) {
    }
  }
  _state->wake.notify_one();
}

void Workers::Stop() {
  {
    const std::lock_guard lock(_state->mutex);
    _state->isStopping = true;
  }
  _state->wake.notify_all();
  for (std::thread& thread : std::exchange(_threads, {}))  // one of them may itself be calling this
    thread.get_id() == std::this_thread::get_id() ? thread.detach() : thread.join();
}

void Workers::State::Loop() {
  std::unique_lock lock(mutex);
  while (true) {
    ++idle;
    wake.wait(lock, [this] { return isStopping || !work.empty(); });
    --idle;
    // Reached with an empty queue only when stopping, so queued work is finished first.
    if (work.empty()) return;
    std::function<void()> next = std::move(work.front());
    work.pop_front();
    lock.unlock();
    Guarded("Work on another thread", next);
    // Destroys what the work captured while the mutex is free, since a destructor might call Run.
    next = nullptr;
    lock.lock();
  }
}

}  // namespace core
