#include "engine/core/dispatch_queue.h"

#include "engine/core/guard.h"

namespace core {

namespace {
struct Queue {
  std::mutex mutex;
  std::condition_variable posted;
  std::deque<std::function<void()>> steps;
  uint64_t begun = 0;  // how many steps have left the queue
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
  const uint64_t end = queue.begun + queue.steps.size();
  while (queue.begun < end) {  // a step may itself call Run, which takes the steps after it
    auto step = std::move(queue.steps.front());
    queue.steps.pop_front();
    ++queue.begun;
    lock.unlock();
    try {
      step();
    } catch (...) {
      if (queue.shouldThrow) throw;
      LogCaught("Exception occurred on dispatcher list: a callback");
    }
    step = nullptr;
    lock.lock();
  }
}

void DispatchQueue::SetShouldThrow(bool shouldThrow) { Main().shouldThrow = shouldThrow; }

bool DispatchQueue::WaitForPost(std::chrono::milliseconds timeout) {
  Queue& queue = Main();
  std::unique_lock lock(queue.mutex);
  return queue.posted.wait_for(lock, timeout, [&] { return !queue.steps.empty(); });
}

}  // namespace core
