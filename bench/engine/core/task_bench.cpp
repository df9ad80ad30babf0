/*
 * Times a coroutine that awaits another task, once with the number there beforehand and once with
 * it supplied after the call.
 */
#include <benchmark/benchmark.h>

#include "engine/core/task.h"

using namespace core;

namespace {

Task<int> AddOne(Task<int> number) { co_return 1 + co_await number; }

void AwaitedAtOnce(benchmark::State& state) {
  const Task<int> one = Task<int>::Completed(1);
  for (auto _ : state) benchmark::DoNotOptimize(AddOne(one).Get());
}
BENCHMARK(AwaitedAtOnce);

void AwaitedUntilCompleted(benchmark::State& state) {
  for (auto _ : state) {
    CompletionSource<int> source;
    const Task<int> task = AddOne(source.GetTask());
    // Until this, AddOne can't get past its co_await.
    source.Complete(1);
    benchmark::DoNotOptimize(task.Get());
  }
}
BENCHMARK(AwaitedUntilCompleted);

}  // namespace
