#include "platform/api/platform_threading.h"

#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"

namespace platform {

// A few threads, started when all others are busy.
class PlatformThreading::Workers {
 public:
  ~Workers() {
    {
      const std::lock_guard lock(_state->mutex);
      _state->isClosed = true;
    }
    _state->wake.notify_all();
    for (std::thread& thread : _threads)  // the last owner may be what such a thread ran
      thread.get_id() == std::this_thread::get_id() ? thread.detach() : thread.join();
  }

  void Post(std::function<void()> step) {
    const std::lock_guard lock(_state->mutex);
    _state->steps.push_back(std::move(step));
    if (_state->steps.size() > _state->idle && _threads.size() < MaxThreads)
      _threads.emplace_back([state = _state] { state->Work(); });
    else
      _state->wake.notify_one();
  }

 private:
  static constexpr size_t MaxThreads = 4;

  struct State {
    std::mutex mutex;
    std::condition_variable wake;
    std::deque<std::function<void()>> steps;
    size_t idle = 0;
    bool isClosed = false;

    void Work() {
      std::unique_lock lock(mutex);
      while (true) {
        ++idle;
        wake.wait(lock, [this] { return isClosed || !steps.empty(); });
        --idle;
        if (isClosed) return;
        auto step = std::move(steps.front());
        steps.pop_front();
        lock.unlock();
        step();
        step = nullptr;
        lock.lock();
      }
    }
  };

  const std::shared_ptr<State> _state = std::make_shared<State>();
  std::vector<std::thread> _threads;
};

PlatformThreading::PlatformThreading(std::shared_ptr<IPlatformLogger> logger)
    : _logger(std::move(logger)), _workers(std::make_shared<Workers>()) {
  _logger->WithPrefix("[Threading]");
}

PlatformThreading::~PlatformThreading() = default;

static void OnMainThread(std::function<void()> step) {
  if (core::DispatchQueue::IsMainThread())
    step();
  else
    core::DispatchQueue::Post(std::move(step));
}

void PlatformThreading::Run(int64_t milliseconds, DispatchOptions options, const core::CancelToken& token,
                            Step step) {
  const bool isMain = options.ThreadType == ThreadType::Main;
  if (!isMain && options.ThreadType != ThreadType::Background)
    return step(std::make_exception_ptr(core::OutOfRange("Invalid thread type.")));
  if (milliseconds < 0) return step(std::make_exception_ptr(core::OutOfRange("A delay can't be negative.")));
  if (isMain && options.ShouldUseNativeThread)
    _logger->LogWarning(
        "A function dispatched to the main thread was flagged to attach to native. Function will not attach "
        "to "
        "native but will continue to run on main thread.");

  // Whoever drops the step cancels its task.
  const std::function<void()> begin = [token, step = std::move(step)] {
    if (!token.IsCancelled()) step(nullptr);
  };
  const auto start = [isMain, begin, weak = std::weak_ptr(_workers)] {
    if (isMain)
      OnMainThread(begin);
    else if (const auto workers = weak.lock())
      workers->Post(begin);
  };
  if (milliseconds == 0) return start();
  OnMainThread([start, token, seconds = static_cast<double>(milliseconds) / 1000] {
    core::Delay(seconds, token).Then([start](const core::Task<>& delay) {
      if (!delay.IsCancelled()) start();
    });
  });
}

}  // namespace platform
