#pragma once

#include "engine/core/task.h"

namespace foundation {

struct AddCancellationToken {
  // Returns a task that ends like `task`, or is cancelled as soon as the token is. `task` itself always runs
  // on.
  template <class T>
  static core::Task<T> WithCancellationToken(core::Task<T> task, const core::CancelToken& token) {
    core::CompletionSource<T> source;
    source.CancelWith(token);
    core::Task<T> cancellable = source.GetTask();
    WrapTask(std::move(task), std::move(source));
    return cancellable;
  }

  // The same for a task that starts when the returned function is called.
  template <class T>
  static std::function<core::Task<T>()> WithCancellationToken(std::function<core::Task<T>()> start,
                                                              core::CancelToken token) {
    return [start = std::move(start), token = std::move(token)] {
      return WithCancellationToken(start(), token);
    };
  }

  // Passes the result or error of `task` on to `source`.
  template <class T>
  static void WrapTask(core::Task<T> task, core::CompletionSource<T> source) {
    PassOn(std::move(task), std::move(source)).Forget();
  }

 private:
  template <class T>
  static core::Task<> PassOn(core::Task<T> task, core::CompletionSource<T> source) {
    try {
      if constexpr (std::is_void_v<T>) {
        co_await std::move(task);
        source.Complete();
      } else {
        source.Complete(co_await std::move(task));
      }
    } catch (...) {
      source.Fail(std::current_exception());
    }
  }
};

struct TokenLinkUtils {
  static bool IsCancellationRequested(std::initializer_list<core::CancelToken> tokens) {
    return std::ranges::any_of(tokens, &core::CancelToken::IsCancelled);
  }
};

}  // namespace foundation
