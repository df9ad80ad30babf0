#include "foundation/tasks/task_barrier.h"

#include "engine/core/log.h"
#include "engine/core/utf8.h"

namespace foundation {

TaskBarrier::TaskBarrier(std::span<const std::string> tasks, std::vector<Callback> completions)
    : _completionArray(std::move(completions)) {
  for (const std::string& task : tasks) _taskFinished.Add(task, false);
}

std::vector<std::string> TaskBarrier::GetTasks() const {
  std::vector<std::string> tasks;
  for (const auto& [task, done] : _taskFinished) tasks.push_back(task);
  return tasks;
}

void TaskBarrier::AddTask(const std::string& task) {
  _taskFinished[task] = false;
  Trace(task);
}

void TaskBarrier::TaskDone(std::string_view task) {
  const auto found = _taskFinished.find(task);
  if (found == _taskFinished.end()) return;
  found->second = true;
  Trace(task);
  if (_executeAutomatically) RunCompletions();
}

void TaskBarrier::ExecuteCompletion() {
  if (!_executeAutomatically) RunCompletions();
}

bool TaskBarrier::CompletedTask(std::string_view task) const {
  const auto found = _taskFinished.find(task);
  return found != _taskFinished.end() && found->second;
}

bool TaskBarrier::CompletedTasks() const {
  return std::ranges::all_of(_taskFinished, [](const auto& task) { return task.second; });
}

void TaskBarrier::RunCompletions() {
  if (!CompletedTasks()) return;
  // A callback may destroy this barrier, or add others, which then wait for the next time.
  const auto completions = _completionArray;
  const core::Life life = GetLife();
  for (const Callback& completion : completions)
    if (completion) completion();
  if (life.IsAlive() && _destroyCompletion) _completionArray.clear();
}

void TaskBarrier::Trace(std::string_view touched) const {
  if (!_verbose || !logging::IsEnabled(logging::Level::Verbose)) return;
  std::string line = "|";
  for (const auto& [task, done] : _taskFinished)
    line += " " + (task == touched ? core::utf8::ToUpper(task) : task) + (done ? ":True |" : ":False |");
  logging::Verbose("{tasks}", {line});
}

}  // namespace foundation
