#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"

namespace core {

// Runs work on one of the threads. The task ends with what the work returns or throws.
template <class Work, class T = std::invoke_result_t<Work>>
Task<T> RunOn(Workers& workers, Work work) {
  CompletionSource<T> done;
  const Task<T> result = done.GetTask();
  workers.Run([work = std::move(work), done = std::move(done)] {
    try {
      done.Complete(work());
    } catch (...) {
      done.Fail(std::current_exception());
    }
  });
  return result;
}

}  // namespace core
