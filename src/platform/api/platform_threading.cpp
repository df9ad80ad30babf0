/*
 * Decides where and when a dispatched function runs. Dispatch and DispatchAfter wrap the function
 * in a step that completes their task, and Run checks the options, waits if asked to and passes
 * the step to the main thread or the workers. Calling the step with an error fails the task, and
 * dropping it cancels the task.
 */
#include "platform/api/platform_threading.h"

#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/workers.h"

namespace platform {

PlatformThreading::PlatformThreading(std::shared_ptr<IPlatformLogger> logger)
    : _workers(std::make_shared<core::Workers>()) {
  SetLogger(std::move(logger));
}

// The logger is used at once, so it must not be null.
void PlatformThreading::SetLogger(std::shared_ptr<IPlatformLogger> logger) {
  _logger = std::move(logger);
  _logger->WithPrefix("[Threading]");
}

static void OnMainThread(std::function<void()> step) {
  if (core::DispatchQueue::IsMainThread())
    step();
  else
    core::DispatchQueue::Post(std::move(step));
}

void PlatformThreading::Run(Delay delay, DispatchOptions options, const core::CancelToken& token, Step step) {
  const bool isMain = options.ThreadType == ThreadType::Main;
  if (!isMain && options.ThreadType != ThreadType::Background)
    return step(std::make_exception_ptr(core::OutOfRange("Invalid thread type.")));
  // Zero is allowed, but still goes through core::Delay and so doesn't run at once.
  if (delay && *delay < 0)
    return step(std::make_exception_ptr(core::OutOfRange("A delay can't be negative.")));
  if (isMain && options.ShouldUseNativeThread)
    _logger->LogWarning(
        "A function dispatched to the main thread was flagged to attach to native. Function will not attach "
        "to native but will continue to run on main thread.");

  // If this function is dropped without a call, the task is cancelled.
  const std::function<void()> begin = [token, step = std::move(step)] {
    // The token is checked when the work begins, not when it is queued, so a cancellation in
    // between still counts.
    if (!token.IsCancelled()) step(nullptr);
  };
  // Captures no this, because a delayed start may outlive the object. The weak pointer keeps such
  // a start from prolonging the workers' life; once they are gone, background work is dropped.
  const auto start = [isMain, begin, weak = std::weak_ptr(_workers)] {
    if (isMain)
      OnMainThread(begin);
    else if (const auto workers = weak.lock())
      workers->Run(begin);
  };
  if (!delay) return start();
  // The wait begins on the main thread even for background work. 1500 milliseconds become 1.5
  // seconds.
  OnMainThread([start, token, seconds = static_cast<double>(*delay) / 1000] {
    core::Delay(seconds, token).Then([start](const core::Task<>& wait) {
      if (!wait.IsCancelled()) start();
    });
  });
}

}  // namespace platform
