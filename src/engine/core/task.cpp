#include "engine/core/task.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/guard.h"

namespace core {
namespace tasks {

Waiter State::Ended;

namespace {

// The waiters that the innermost RunAll on this thread has yet to run.
thread_local Waiter** running = nullptr;

// Reverses waiters that were linked latest first, and puts them in front of the others.
Waiter* InOrder(Waiter* last, Waiter* others = nullptr) {
  while (last) {
    Waiter* const next = std::exchange(last->next, others);
    others = std::exchange(last, next);
  }
  return others;
}

// Runs waiters in a loop instead of recursively: a coroutine that ends meanwhile puts its own waiters in
// front. So even the longest chain of tasks needs no stack, and the order is the same as with recursion.
void RunAll(Waiter* waiters) noexcept {
  Waiter** const outer = std::exchange(running, &waiters);
  while (waiters) {
    Waiter* const waiter = waiters;
    waiters = waiter->next;
    waiter->run(waiter);
  }
  running = outer;
}

struct Callback : Waiter {
  std::function<void()> function;
};

void RunCallback(Waiter* waiter) noexcept {
  const std::unique_ptr<Callback> callback(static_cast<Callback*>(waiter));
  Guarded("A task's callback", callback->function);
}

}  // namespace

void State::Check() const {
  if (!IsEnded()) throw InvalidOperation("the task has not ended yet: await it");
  if (_error) std::rethrow_exception(_error);
  if (_cancelled) throw Cancelled();
}

void State::SetError(std::exception_ptr error) {
  _cancelled = !error;
  if (error) try {
      std::rethrow_exception(error);
    } catch (const Cancelled&) {
      _cancelled = true;
    } catch (...) {
    }
  _error = std::move(error);
}

void State::End() {
  Waiter* const last = _waiters.exchange(&Ended, std::memory_order_acq_rel);
  // From here on `this` may be gone.
  if (running)
    *running = InOrder(last, *running);
  else
    RunAll(InOrder(last));
}

void State::EndFromAnyThread(std::shared_ptr<State> task) {
  auto end = [task = std::move(task)]() mutable {
    Waiter* const last = task->_waiters.exchange(&Ended, std::memory_order_acq_rel);
    task = nullptr;  // so a large value is moved to its only waiter, not copied
    RunAll(InOrder(last));
  };
  DispatchQueue::IsMainThread() ? end() : DispatchQueue::Post(std::move(end));
}

bool State::Fail(std::shared_ptr<State> task, std::exception_ptr error) {
  if (!task->Claim()) return false;
  task->SetError(std::move(error));
  EndFromAnyThread(std::move(task));
  return true;
}

bool State::Add(Waiter* waiter) {
  waiter->next = _waiters.load(std::memory_order_acquire);
  do {
    if (waiter->next == &Ended) return false;
  } while (!_waiters.compare_exchange_weak(waiter->next, waiter, std::memory_order_acq_rel,
                                           std::memory_order_acquire));
  return true;
}

void State::Then(std::function<void()> function) {
  auto callback = std::make_unique<Callback>();
  callback->run = &RunCallback;
  callback->function = std::move(function);
  Waiter* const waiter = callback.release();
  if (Add(waiter)) return;
  waiter->next = nullptr;
  if (DispatchQueue::IsMainThread())
    RunCallback(waiter);
  else
    DispatchQueue::Post([waiter] { RunCallback(waiter); });
}

void ThrowNoTask() { throw InvalidOperation("there is no task here to wait for"); }

Task<> WhenEnded(std::shared_ptr<State> task) {
  CompletionSource<> ended;
  State& state = *task;
  state.Then([task = std::move(task), ended] { ended.Complete(); });
  return ended.GetTask();
}

Task<> WithoutValue(std::shared_ptr<State> task) {
  CompletionSource<> ended;
  State& state = *task;
  state.Then([task = std::move(task), ended] {
    task->HasSucceeded() ? ended.Complete() : ended.Fail(task->Error());
  });
  return ended.GetTask();
}

void Forget(std::shared_ptr<State> task) {
  if (task->IsEnded() && !task->HasFailed()) return;
  State& state = *task;
  state.Then([task = std::move(task)] {
    if (task->HasFailed()) Guarded("A task that nobody waited for", [&] { task->Check(); });
  });
}

bool Awaiter::await_ready() const noexcept {
  return _state.IsEnded() && !_owner.IsGone() && DispatchQueue::IsMainThread();
}

bool Awaiter::await_suspend(std::coroutine_handle<> frame) noexcept {
  run = &Resume;
  _frame = frame;
  if (_state.Add(this)) return true;  // by now another thread may have resumed the frame
  if (!DispatchQueue::IsMainThread()) {
    DispatchQueue::Post([this] { Resume(this); });
    return true;
  }
  if (!_owner.IsGone()) return false;
  frame.destroy();
  return true;
}

void Awaiter::Resume(Waiter* waiter) noexcept {
  auto* const self = static_cast<Awaiter*>(waiter);
  if (self->_owner.IsGone())
    self->_frame.destroy();
  else
    self->_frame.resume();
}

}  // namespace tasks

Task<> WhenAll(std::vector<Task<>> tasks) {
  for (const Task<>& task : tasks) co_await task.Ended();
  for (const Task<>& task : tasks)
    if (task.HasFailed()) task.Get();
  for (const Task<>& task : tasks) task.Get();
}

void RunUntilEnded(const Task<>& task, std::chrono::milliseconds timeout) {
  const auto end = std::chrono::steady_clock::now() + timeout;
  while (!task.IsEnded()) {
    const auto left =
        std::chrono::duration_cast<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
    if (!DispatchQueue::WaitForPost(left)) throw InvalidOperation("the task did not end in time");
    DispatchQueue::Run();
  }
}

}  // namespace core
