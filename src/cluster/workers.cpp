/*
 * Runs blocking jobs on threads that are started on demand and then reused. Run queues a job, Loop
 * takes jobs in the order given, and Stop lets the loops empty the queue before it joins them.
 */
#include "cluster/workers.h"

namespace cluster {

void Workers::Run(std::function<void()> work) {
  std::lock_guard lock(_lock);
  _work.push_back(std::move(work));
  // A woken thread counts as idle until it holds the lock again, so idle threads are compared with
  // the whole queue: one idle thread and two waiting jobs start another thread.
  if (_idle < _work.size() && _threads.size() < std::max(1u, std::thread::hardware_concurrency()))
    _threads.emplace_back([this] { Loop(); });
  _wake.notify_one();
}

void Workers::Stop() {
  {
    std::lock_guard lock(_lock);
    _isStopping = true;
  }
  _wake.notify_all();
  for (std::thread& thread : _threads) thread.join();
  _threads.clear();
}

void Workers::Loop() {
  std::unique_lock lock(_lock);
  while (true) {
    ++_idle;
    _wake.wait(lock, [this] { return _isStopping || !_work.empty(); });
    --_idle;
    if (_work.empty()) return;
    const std::function<void()> work = std::move(_work.front());
    _work.pop_front();
    // Jobs run without the lock, so others can queue and take work meanwhile.
    lock.unlock();
    work();
    lock.lock();
  }
}

}  // namespace cluster
