#include <benchmark/benchmark.h>
#include <malloc.h>

#include "server/remote/bot_server.h"
#include "server/remote/local_gameplay_match_remote.h"

namespace server {
namespace {

// How many matches of bots one core plays in real time: 99 of 100 steps of all of them together must take
// less than the 50 ms that there are.
void MatchesPerCore(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  constexpr double kStep = 0.05;
  constexpr int kMinute = 60 * 20;
  const auto matches = static_cast<int32_t>(state.range(0));
  for (auto _ : state) {
    BotServer host(std::make_shared<LocalGameplayMatchRemote>(metagame::MetagameConfigCollection::Offline()));
    const size_t before = mallinfo2().uordblks;
    host.Flood(matches);
    std::vector<double> seconds;
    size_t memory = 0;
    for (int step = 0; step < kMinute; ++step) {
      host.Flood(matches);  // for those that have ended
      const auto start = Clock::now();
      host.Step();
      seconds.push_back(std::chrono::duration<double>(Clock::now() - start).count());
      memory = std::max(memory, mallinfo2().uordblks - before);
    }
    const double mean = std::accumulate(seconds.begin(), seconds.end(), 0.0) / kMinute;
    const auto slow = seconds.begin() + kMinute * 99 / 100;
    std::ranges::nth_element(seconds, slow);
    state.counters["matches_per_core"] = matches * kStep / mean;
    state.counters["step_p99_ms"] = *slow * 1000;
    state.counters["kB_per_match"] = static_cast<double>(memory) / matches / 1000;
  }
}
BENCHMARK(MatchesPerCore)->Arg(10)->Arg(100)->Arg(300)->Arg(1000)->Iterations(1)->Unit(benchmark::kSecond);

// An hour of matches, one after the other. What the server holds at its end more than after ten minutes would
// be a leak.
void Hour(benchmark::State& state) {
  constexpr int kMinute = 60 * 20;
  for (auto _ : state) {
    BotServer host(std::make_shared<LocalGameplayMatchRemote>(metagame::MetagameConfigCollection::Offline()));
    int matches = 0;
    const auto count = host.router->OnMatchDestroyed.Add([&](int32_t, const std::string&) { ++matches; });
    const auto play = [&](int minutes) {
      for (int step = 0; step < minutes * kMinute; ++step) {
        host.Flood(20);
        host.Step();
      }
      while (host.router->GetMatchesCount() > 0) host.Step();
      return static_cast<double>(mallinfo2().uordblks);
    };
    const double before = play(10);
    state.counters["grown_kB"] = (play(50) - before) / 1000;
    state.counters["matches"] = matches;
  }
}
BENCHMARK(Hour)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace server
