#pragma once

#include "engine/core/object.h"
#include "engine/core/ordered_map.h"

namespace foundation {

// Named tasks, and callbacks for when all of them are done. Add all tasks before starting the first, because
// a task may end inside the call that starts it. The callbacks run whenever TaskDone finds all tasks done,
// not only the first time.
class ITaskBarrier {
 public:
  using Callback = std::function<void()>;

  virtual ~ITaskBarrier() = default;
  virtual std::vector<std::string> GetTasks() const = 0;
  virtual void AddTask(const std::string& task) = 0;   // a task that is listed already is pending again
  virtual void RemoveTask(std::string_view task) = 0;  // never runs the callbacks
  virtual void AddCompletion(Callback completion) = 0;
  virtual void ClearCompletionCallbacks() = 0;
  virtual void TaskDone(std::string_view task) = 0;  // ignores unknown ones
  virtual void DestroyCompletionAfterExecution() = 0;
  virtual void ExecuteCompletionManually() = 0;  // from now on only ExecuteCompletion runs the callbacks
  virtual void ExecuteCompletion() = 0;
  virtual bool HasTask(std::string_view task) const = 0;
  virtual bool CompletedTask(std::string_view task) const = 0;
  virtual bool CompletedTasks() const = 0;  // true without tasks
};

class TaskBarrier final : public core::Object, public ITaskBarrier {
 public:
  TaskBarrier() = default;
  explicit TaskBarrier(std::span<const std::string> tasks, std::vector<Callback> completions = {});

  std::vector<std::string> GetTasks() const override;
  void AddTask(const std::string& task) override;
  void RemoveTask(std::string_view task) override { _taskFinished.erase(task); }
  void AddCompletion(Callback completion) override { _completionArray.push_back(std::move(completion)); }
  void ClearCompletionCallbacks() override { _completionArray.clear(); }
  void TaskDone(std::string_view task) override;
  void DestroyCompletionAfterExecution() override { _destroyCompletion = true; }
  void ExecuteCompletionManually() override { _executeAutomatically = false; }
  void ExecuteCompletion() override;
  bool HasTask(std::string_view task) const override { return _taskFinished.contains(task); }
  bool CompletedTask(std::string_view task) const override;
  bool CompletedTasks() const override;

  void SetVerbose(bool verbose) { _verbose = verbose; }

 private:
  void RunCompletions();
  void Trace(std::string_view touched) const;

  std::vector<Callback> _completionArray;
  core::OrderedMap<std::string, bool> _taskFinished;
  bool _destroyCompletion = false, _executeAutomatically = true, _verbose = true;
};

class ITaskBarrierFactory {
 public:
  virtual ~ITaskBarrierFactory() = default;
  virtual std::shared_ptr<ITaskBarrier> CreateTaskBarrier() const = 0;
};

class TaskBarrierFactory final : public ITaskBarrierFactory {
 public:
  std::shared_ptr<ITaskBarrier> CreateTaskBarrier() const override { return std::make_shared<TaskBarrier>(); }
};

}  // namespace foundation
