#include "engine/core/delay.h"

#include "engine/core/routine.h"

namespace core {

static Routine CompleteAfter(Wait wait, CompletionSource<> source) {
  co_await wait;
  source.Complete();
}

static Task<> After(Wait wait, const CancelToken& token) {
  CompletionSource<> source;
  source.CancelWith(token);
  Task<> task = source.GetTask();
  const auto routine = Start(CompleteAfter(std::move(wait), std::move(source)));
  task.Then([routine] {  // if the token was cancelled first, the routine needn't go on waiting
    if (routine) routine->Stop();
  });
  return task;
}

Task<> Delay(double seconds, const CancelToken& token) { return After(Seconds(seconds), token); }
Task<> RealDelay(double seconds, const CancelToken& token) { return After(RealSeconds(seconds), token); }

}  // namespace core
