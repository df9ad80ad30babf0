#include "engine/core/delay.h"

#include "engine/core/routine.h"

namespace core {

Task<> Delay(double seconds, const CancelToken& token) {
  CompletionSource<> source;
  source.CancelWith(token);
  Task<> task = source.GetTask();
  const auto routine = Start(CallAfter(seconds, [source = std::move(source)] { source.Complete(); }));
  task.Then([routine] {  // when the token was first, nothing need wait on
    if (routine) routine->Stop();
  });
  return task;
}

}  // namespace core
