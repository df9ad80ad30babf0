#include <benchmark/benchmark.h>

#include "match/simulation/receive/reception_world.h"

using namespace match::testing;

namespace {

// Once a stroke: where to run, and when to meet the ball.
void ReceiveServe(benchmark::State& state) {
  ReceptionWorld world;
  world.Serve();
  world.AddReceiver({-3.2f, 0, 12.6f});
  for (auto _ : state) world.Answer();
}
BENCHMARK(ReceiveServe);

// A ball that takes a second look ahead, up to its second bounce.
void ReceiveUnreachableBall(benchmark::State& state) {
  ReceptionWorld world;
  world.Forehand();
  world.AddReceiver({4, 0, 12.3f});
  for (auto _ : state) world.Answer();
}
BENCHMARK(ReceiveUnreachableBall);

}  // namespace
