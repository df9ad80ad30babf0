/*
 * Times the flight of the ball: computing bounces from a launch, reading position and velocity
 * along a finished flight, and searching for the fastest flight to a target. All flights share one
 * set of court constants and one math object, which are built before main starts.
 */
#include <benchmark/benchmark.h>

#include "match/simulation/trajectory/net_slab.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "match/simulation/trajectory/quadratic_drag_trajectory_math.h"

using namespace match;

namespace {

const auto math = std::make_shared<const QuadraticDragTrajectoryMath>();
// The lambda fills in the net while the constants can still be changed.
const auto constants = [] {
  auto hardCourt = std::make_shared<WorldConstants>(-9.8f, core::Vector3{0, -30, 0});
  hardCourt->Net = std::make_shared<NetSlab>(0.914f, 1.07f, 5.03f, 0.05f);
  return hardCourt;
}();

// Only climb, the upward part of the velocity, differs between the benchmarks.
NewRudaraBallTrajectory Launch(float climb) {
  return NewRudaraBallTrajectory(0.95f, {1, 1, -11}, {-1, climb, 18}, {0.7f, 0.6f, 0.7f}, {0.034f, 1},
                                 {0.1f, 0.5f}, constants, math, {-5.03f, 0, 10.06f, 1.07f});
}

// Computes a stroke's flight up to its second bounce.
void LaunchAndBounceTwice(benchmark::State& state) {
  // Launches anew each time, so no result of an earlier flight can be reused.
  for (auto _ : state) benchmark::DoNotOptimize(Launch(5).TimeTillNthBounce(2));
}
BENCHMARK(LaunchAndBounceTwice);

void LaunchIntoTheNet(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Launch(0).BouncePosition(1));
}
BENCHMARK(LaunchIntoTheNet);

// What a receive strategy does for each of its candidates.
void PositionAndVelocity(benchmark::State& state) {
  const NewRudaraBallTrajectory flight = Launch(5);
  float time = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(flight.PositionAndVelocityAtTime(time));
    // Moves through the flight in steps of 0.05 and begins again at about 2, so the time is an
    // average over early and late moments.
    time = time < 2 ? time + 0.05f : 0;
  }
}
BENCHMARK(PositionAndVelocity);

void FastestFlightOverTheNet(benchmark::State& state) {
  for (auto _ : state) {
    benchmark::DoNotOptimize(
        math->CalculateMinTimeToLandToReachTarget(*constants, {0, 0.8f, -11}, {2, 0, 10}, 1, 0.034f, 2));
  }
}
BENCHMARK(FastestFlightOverTheNet);

}  // namespace
