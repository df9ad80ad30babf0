#pragma once

#include "engine/core/task.h"

namespace foundation {

// Turns the callbacks of a call into a task that a token can cancel. Whatever comes first decides, the rest
// is ignored. Copies complete the same task; once the last is dropped without a word, the task is cancelled.
//
//   const TaskConverter<Reply, ClientError> converter(token);  // TaskConverter<void, ...> when there is no
//   value client.Send(request, [=](const Reply& reply) { converter.Success(reply); },
//               [=](const ClientError& error) { converter.Failure(error); });
//   return converter;
template <class TResult, std::derived_from<std::exception> TException>
class TaskConverter {
 public:
  explicit TaskConverter(const core::CancelToken& token) { _source.CancelWith(token); }

  void Success(core::tasks::Value<TResult> result = {}) const { _source.Complete(std::move(result)); }
  void Failure(const TException& exception) const { _source.Fail(exception); }
  void ForceCancel() const { _source.Cancel(); }

  operator core::Task<TResult>() const { return _source.GetTask(); }

 private:
  core::CompletionSource<TResult> _source;
};

}  // namespace foundation
