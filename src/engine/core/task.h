#pragma once

#include "engine/core/cancel.h"
#include "engine/core/object.h"

// Awaitable tasks. A function that returns a Task and uses co_await or co_return starts when it is called and
// runs until it first has to wait:
//
//   Task<Shop> Screen::LoadShop() { co_return Parse(co_await _client->Get("shop")); }
//   LoadShop().Forget();                                       // start without waiting; errors are logged
//   LoadShop().Then(this, [this](const Task<Shop>& shop) { ... });  // never called once `this` is gone
//
// Coroutines resume on the main thread, whichever thread has started them. Completing a task there resumes
// its waiters inside that call. A task that another thread completes ends in the next frame, however fast
// that thread was. If a coroutine is a method of a core::Object, or its first parameter is a reference to
// one, it ends as cancelled at its next co_await once that object is gone. Its locals are destroyed then, so
// their destructors mustn't use a bare `this`.
//
// g++ 12 destroys temporary lambdas and aggregates in an expression with co_await twice: put them into
// variables first. The same happens to default arguments such as `= {}` of an awaited call, which is harmless
// only while all their fields are empty, as in RequestAsync. A coroutine without any local variable crashes
// when it resumes after `if (co_await …)`: put the result into a variable first.
// A logging::Scope must not stay open across a co_await.

namespace core {

template <class T = void>
class Task;
template <class T = void>
class CompletionSource;

namespace tasks {

struct Waiter {
  Waiter* next = nullptr;
  void (*run)(Waiter*) noexcept = nullptr;
};

// What all handles of a task share, except for its value.
class State {
 public:
  bool IsEnded() const { return _waiters.load(std::memory_order_acquire) == &Ended; }
  bool IsCancelled() const { return IsEnded() && _cancelled; }
  bool HasFailed() const { return IsEnded() && _error && !_cancelled; }
  bool HasSucceeded() const { return IsEnded() && !_error && !_cancelled; }
  std::exception_ptr Error() const { return IsEnded() ? _error : nullptr; }
  void Check() const;  // throws unless the task has succeeded

  // Exactly one caller may end the task: the first to claim it.
  bool Claim() { return !_claimed.exchange(true, std::memory_order_acq_rel); }
  void SetError(std::exception_ptr error);
  void End();  // on the main thread, or before anybody can wait for the task
  static void EndFromAnyThread(std::shared_ptr<State> task);
  static bool Fail(std::shared_ptr<State> task, std::exception_ptr error);  // null: cancelled

  bool Add(Waiter* waiter);  // false: the task has ended and won't call the waiter
  void Then(std::function<void()> callback);

 private:
  static Waiter Ended;

  std::atomic<Waiter*> _waiters = nullptr;  // the latest first; &Ended once it has ended
  std::atomic<bool> _claimed = false;
  bool _cancelled = false;
  std::exception_ptr _error;
};

// The parts of Task that don't depend on the type of its value.
Task<> WhenEnded(std::shared_ptr<State> task);
Task<> WithoutValue(std::shared_ptr<State> task);
void Forget(std::shared_ptr<State> task);
[[noreturn]] void ThrowNoTask();

template <class T>
using Value = std::conditional_t<std::is_void_v<T>, std::monostate, T>;

template <class T>
struct Result : State {
  std::optional<Value<T>> value;
};

// The object without which a coroutine must not go on.
class Owner {
 public:
  Owner() = default;
  template <class Self>
  explicit Owner(const Self& self) {
    if constexpr (std::is_convertible_v<const Self*, const Object*>) {
      _life = self.GetLife();
    } else if constexpr (std::is_polymorphic_v<Self>) {
      if (auto* object = dynamic_cast<const Object*>(&self)) _life = object->GetLife();
    }
  }
  bool IsGone() const { return _life != Life() && !_life.IsAlive(); }

 private:
  Life _life;
};

class Awaiter : Waiter {
 public:
  Awaiter(State& state, const Owner& owner) : _state(state), _owner(owner) {}
  bool await_ready() const noexcept;
  bool await_suspend(std::coroutine_handle<> frame) noexcept;

 private:
  static void Resume(Waiter* waiter) noexcept;

  State& _state;
  const Owner& _owner;
  std::coroutine_handle<> _frame;
};

template <class T>
class ValueAwaiter : public Awaiter {
 public:
  ValueAwaiter(Task<T> task, const Owner& owner) : Awaiter(task.Shared(), owner), _task(std::move(task)) {}
  T await_resume() { return std::move(_task).Take(); }

 private:
  Task<T> _task;
};

template <class T>
class PromiseBase {
 public:
  PromiseBase() = default;
  template <class Self>
  explicit PromiseBase(const Self& self) : _owner(self) {}
  PromiseBase(const PromiseBase&) = delete;
  // The coroutine's frame is destroyed when the coroutine has ended, or when its owner is gone. In the second
  // case there is neither a value nor an error, and the task ends as cancelled.
  ~PromiseBase() {
    const auto result = std::move(_result);
    if (!result->value && !_failed) result->SetError(nullptr);
    result->End();
  }

  Task<T> get_return_object() { return Task<T>(_result); }
  std::suspend_never initial_suspend() const noexcept { return {}; }
  std::suspend_never final_suspend() const noexcept { return {}; }
  void unhandled_exception() {
    _result->value.reset();
    _result->SetError(std::current_exception());
    _failed = true;
  }

  template <class U>
  ValueAwaiter<U> await_transform(Task<U> task) {
    return ValueAwaiter<U>(std::move(task), _owner);
  }

 protected:
  std::shared_ptr<Result<T>> _result = std::make_shared<Result<T>>();

 private:
  Owner _owner;
  bool _failed = false;
};

template <class T>
class Promise : public PromiseBase<T> {
 public:
  Promise() = default;
  template <class Self, class... Args>
  explicit Promise(Self&& self, Args&&...) : PromiseBase<T>(self) {}
  template <class U = T>
  void return_value(U&& value) {
    this->_result->value.emplace(std::forward<U>(value));
  }
};

template <>
class Promise<void> : public PromiseBase<void> {
 public:
  Promise() = default;
  template <class Self, class... Args>
  explicit Promise(Self&& self, Args&&...) : PromiseBase<void>(self) {}
  void return_void() { _result->value.emplace(); }
};

}  // namespace tasks

// Work that ends once, with a value, an error or as cancelled. A handle: copies are the same task.
template <class T>
class [[nodiscard]] Task {
 public:
  using promise_type = tasks::Promise<T>;

  Task() = default;  // no task
  static Task Completed(tasks::Value<T> value = {}) {
    Task task(std::make_shared<tasks::Result<T>>());
    task._result->value.emplace(std::move(value));
    task._result->End();
    return task;
  }

  explicit operator bool() const { return _result != nullptr; }
  bool IsEnded() const { return Shared().IsEnded(); }
  bool IsCancelled() const { return Shared().IsCancelled(); }
  bool HasFailed() const { return Shared().HasFailed(); }        // not if it was cancelled
  bool HasSucceeded() const { return Shared().HasSucceeded(); }  // only then does Get return a value
  std::exception_ptr Error() const { return Shared().Error(); }

  // The value, or throws what the task ended with.
  const tasks::Value<T>& Get() const {
    Shared().Check();
    return *_result->value;
  }

  // Returns the value, like Get. It is moved out if this is the last handle or if it can't be copied.
  T Take() && {
    Shared().Check();
    if constexpr (std::is_void_v<T>) {
      return;
    } else if constexpr (!std::is_copy_constructible_v<T>) {
      return std::move(*_result->value);
    } else {
      if (_result.use_count() > 1) return *_result->value;
      std::atomic_thread_fence(std::memory_order_acquire);
      return std::move(*_result->value);
    }
  }

  // Calls back when the task has ended, at once if it already has. The task may be the callback's parameter.
  template <class F>
  void Then(F callback) const {
    Shared().Then([task = *this, callback = std::move(callback)]() mutable {
      if constexpr (std::invocable<F&, const Task&>)
        callback(task);
      else
        callback();
    });
  }

  // The same, unless the owner is gone by then.
  template <class O, class F>
  void Then(const O* owner, F callback) const {
    Then([life = LifeOf(*owner), callback = std::move(callback)](const Task& task) mutable {
      if (!life.IsAlive()) return;
      if constexpr (std::invocable<F&, const Task&>)
        callback(task);
      else
        callback();
    });
  }

  // For tasks that nobody waits for: an error goes to the log.
  void Forget() const { tasks::Forget(Known()); }

  Task<> Ended() const;         // ends when this does, always without error
  Task<> WithoutValue() const;  // ends as this does

 private:
  friend class CompletionSource<T>;
  friend class tasks::PromiseBase<T>;
  friend class tasks::ValueAwaiter<T>;
  explicit Task(std::shared_ptr<tasks::Result<T>> result) : _result(std::move(result)) {}

  const std::shared_ptr<tasks::Result<T>>& Known() const {
    if (!_result) tasks::ThrowNoTask();
    return _result;
  }
  tasks::State& Shared() const { return *Known(); }

  std::shared_ptr<tasks::Result<T>> _result;
};

// Completes a task by hand, from any thread. Only the first completion counts, later ones return false.
// Copies complete the same task. If the last copy is destroyed before that, the task is cancelled: so a
// coroutine that awaits its own task must pass the source on (std::move) and keep no copy.
template <class T>
class CompletionSource {
 public:
  CompletionSource() : _writer(std::make_shared<Writer>()) {}

  bool Complete(tasks::Value<T> value = {}) const {
    auto result = Result();
    if (!result->Claim()) return false;
    result->value.emplace(std::move(value));
    tasks::State::EndFromAnyThread(std::move(result));
    return true;
  }
  bool Fail(std::exception_ptr error) const { return tasks::State::Fail(Result(), std::move(error)); }
  template <class E>
  requires std::derived_from<E, std::exception>
  bool Fail(const E& error) const { return Fail(std::make_exception_ptr(error)); }
  bool Cancel() const { return Fail(nullptr); }

  // Cancels the task when the token is cancelled. The token forgets the task once it has ended.
  void CancelWith(const CancelToken& token) const {
    auto registration = std::make_shared<CancelRegistration>(
        token.Register([result = Result()] { tasks::State::Fail(result, nullptr); }));
    Result()->Then([registration] { registration->Drop(); });
  }

  Task<T> GetTask() const { return Task<T>(Result()); }

 private:
  struct Writer {
    std::shared_ptr<tasks::Result<T>> result = std::make_shared<tasks::Result<T>>();
    ~Writer() { tasks::State::Fail(result, nullptr); }
  };

  const std::shared_ptr<tasks::Result<T>>& Result() const { return _writer->result; }

  std::shared_ptr<Writer> _writer;
};

template <class T>
Task<> Task<T>::Ended() const {
  return tasks::WhenEnded(Known());
}

template <class T>
Task<> Task<T>::WithoutValue() const {
  return tasks::WithoutValue(Known());
}

// Ends when all have ended, even if some fail. Fails with the first error, or is cancelled if any was.
Task<> WhenAll(std::vector<Task<>> tasks);

template <class T>
Task<std::vector<T>> WhenAll(std::vector<Task<T>> tasks) {
  std::vector<Task<>> ended;
  for (const Task<T>& task : tasks) ended.push_back(task.WithoutValue());
  co_await WhenAll(std::move(ended));
  std::vector<T> values;
  for (Task<T>& task : tasks) values.push_back(std::move(task).Take());
  co_return values;
}

// Runs the dispatch queue until the task has ended. For programs without frames, and for tests. The default
// timeout is for tasks that hang, not for slow ones.
void RunUntilEnded(const Task<>& task, std::chrono::milliseconds timeout = std::chrono::minutes(5));

template <class T>
T RunUntilEnded(Task<T> task, std::chrono::milliseconds timeout = std::chrono::minutes(5)) {
  RunUntilEnded(task.WithoutValue(), timeout);
  return std::move(task).Take();
}

}  // namespace core
