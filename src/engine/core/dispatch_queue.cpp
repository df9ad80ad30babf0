#include "engine/core/dispatch_queue.h"

#include "engine/core/guard.h"

namespace core {

namespace {
struct Queue {
  std::mutex mutex;
  std::condition_variable posted;
  std::deque<std::function<void()>> steps;
  bool shouldThrow = false;
};
// Leaked on purpose: threads may still post while the program ends.
Queue& Main() {
  static auto* queue = new Queue;
  return *queue;
}

const std::thread::id mainThread = std::this_thread::get_id();
}  // namespace

bool DispatchQueue::IsMainThread() {
  // If `mainThread` isn't set yet, the main thread is still initialising the statics of other files.
  return mainThread == std::thread::id() || mainThread == std::this_thread::get_id();
}

void DispatchQueue::Post(std::function<void()> step) {
  Queue& queue = Main();
  {
    std::lock_guard lock(queue.mutex);
    queue.steps.push_back(std::move(step));
  }
  queue.posted.notify_one();
}

void DispatchQueue::Run() {
  Queue& queue = Main();
  std::unique_lock lock(queue.mutex);
  if (queue.steps.empty()) return;
  std::deque<std::function<void()>> steps = std::exchange(queue.steps, {});
  lock.unlock();
  while (!steps.empty()) {
    const auto step = std::move(steps.front());
    steps.pop_front();
    try {
      step();
    } catch (...) {
      if (queue.shouldThrow) {
        lock.lock();
        queue.steps.insert(queue.steps.begin(), std::move_iterator(steps.begin()),
                           std::move_iterator(steps.end()));
        throw;
      }
      LogCaught("Exception occurred on dispatcher list: a callback");
    }
  }
}

void DispatchQueue::SetShouldThrow(bool shouldThrow) { Main().shouldThrow = shouldThrow; }

bool DispatchQueue::WaitForPost(std::chrono::milliseconds timeout) {
  Queue& queue = Main();
  std::unique_lock lock(queue.mutex);
  return queue.posted.wait_for(lock, timeout, [&] { return !queue.steps.empty(); });
}

}  // namespace core
