#include <benchmark/benchmark.h>

#include "match/simulation/receive/reception_world.h"

using namespace match::testing;

namespace {

// Runs once a stroke: decides where to run, and when to meet the ball.
void ReceiveServe(benchmark::State& state) {
  ReceptionWorld world;
  world.Serve();
  world.AddReceiver({-3.2f, 0, 12.6f});
  for (auto _ : state) world.Answer();
}
BENCHMARK(ReceiveServe);

// A ball for which the strategy must look further ahead, up to the second bounce.
void ReceiveUnreachableBall(benchmark::State& state) {
  ReceptionWorld world;
  world.Forehand();
  world.AddReceiver({4, 0, 12.3f});
  for (auto _ : state) world.Answer();
}
BENCHMARK(ReceiveUnreachableBall);

}  // namespace
