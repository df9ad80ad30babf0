#include <benchmark/benchmark.h>

#include "match/model/components/move_input_component.h"
#include "match/simulation/match_world.h"

using namespace match::testing;

namespace {

// A player who has been silent for a while catches up. The time is for one tick.
void ReplayPlayerTick(benchmark::State& state) {
  constexpr int32_t kTicks = 60;
  MatchWorld world{"ServerSimulationSystem"};
  for (const int32_t id : {1, 2}) world.AddPlayer(id, {0, 0, id == 1 ? -12.f : 12.f}).isClockable(false);
  world.AddBall(2, {0, 1, 11}, {0, 4, -18}).isClockable(false);
  int32_t tick = 0;
  for (auto _ : state) {
    match::InputEntity& input = world.Input();
    input.AddPreMoveInput({tick += kTicks, 1, {tick % 8 - 4.f, 0, -12}});
    input.isApproved(true);
    world.Step();
  }
  state.counters["per tick"] =
      benchmark::Counter(kTicks, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(ReplayPlayerTick);

}  // namespace
