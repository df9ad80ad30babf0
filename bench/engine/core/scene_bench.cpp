/*
 * Measures time and allocations in the core of a scene: updating many behaviours, raising an event
 * with four listeners, and creating and destroying an object among others. Scene objects are
 * shared by the whole program, so the benchmarks that create them reset the frame before and
 * after.
 */
#include <benchmark/benchmark.h>

#include "allocations.h"
#include "engine/core/event.h"
#include "engine/core/frame.h"
#include "engine/core/scene.h"

using namespace core;

namespace {

struct Counter : Behaviour {
  int updates = 0;
  void Update() override { ++updates; }
  void Hear(int amount) { updates += amount; }
};

// Runs whole frames. The result is the time of one behaviour's update.
void UpdateBehaviours(benchmark::State& state) {
  Frame::Reset();
  for (int i = 0; i < state.range(0); ++i) SceneObject::Create("counter").Add<Counter>();
  // Keeps what a behaviour causes only in its first frame out of the count.
  Frame::Step();
  const int64_t before = Allocations();
  for (auto _ : state) Frame::Step();
  state.counters["allocations"] = static_cast<double>(Allocations() - before);
  // An inverted rate is time divided by count: a frame of 0.1 ms with 10,000 behaviours shows as
  // 10 ns.
  state.counters["each"] = benchmark::Counter(static_cast<double>(state.iterations() * state.range(0)),
                                              benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
  Frame::Reset();
}
BENCHMARK(UpdateBehaviours)->Arg(10'000);

void RaiseEvents(benchmark::State& state) {
  Event<int> event;
  std::array<Counter, 4> counters;
  for (Counter& counter : counters) event.Add<&Counter::Hear>(&counter);
  const int64_t before = Allocations();
  for (auto _ : state)
    for (int i = 0; i < 100'000; ++i) event.Raise(i);
  state.counters["allocations"] = static_cast<double>(Allocations() - before);
  // Counts raises, not calls, so each one includes all four listeners.
  state.counters["each"] = benchmark::Counter(static_cast<double>(state.iterations() * 100'000),
                                              benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(RaiseEvents);

// Destroying an object costs the same however many there are.
void CreateAndDestroy(benchmark::State& state) {
  Frame::Reset();
  for (int i = 0; i < state.range(0); ++i) SceneObject::Create("bystander");
  for (auto _ : state) {
    SceneObject::Create("ball").Add<Counter>().GetObject().DestroyNow();
    // Inside the loop, so its cost belongs to the result.
    Graveyard::Empty();
  }
  Frame::Reset();
}
BENCHMARK(CreateAndDestroy)->Arg(10)->Arg(10'000);

}  // namespace
