#include <benchmark/benchmark.h>
#include <enet/enet.h>
#include <malloc.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include <csignal>

#include "foundation/metrics/statsd_metrics_reporter.h"
#include "match/netcode/messages/null_message.h"
#include "server/remote/bot_server.h"
#include "server/remote/local_gameplay_match_remote.h"

namespace server {
namespace {

// How many matches of bots one core plays in real time: 99 of 100 steps of all matches together must take
// less than the 50 ms available.
// Start this with GLIBC_TUNABLES=glibc.malloc.hugetlb=1, which gives it huge memory pages. Match servers restart
// themselves with these, and carry an eighth more matches.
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
      host.Flood(matches);  // replaces matches that have ended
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

// Strangers, in a process of their own, who send messages all the time and come back when they are
// disconnected. They use the network library directly, because our own client is too well-behaved.
[[noreturn]] void Flood(uint16_t port, size_t strangers, int messagesASecond) {
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  ENetHost* const host = enet_host_create(nullptr, strangers, 1, 0, 0);
  ENetAddress address{.host = 0, .port = port};
  enet_address_set_host(&address, "127.0.0.1");
  const match::Packet packet(match::GameplayMsg::ReadyForMatch, match::NullMessage());
  constexpr std::chrono::milliseconds pause(10);
  for (auto next = std::chrono::steady_clock::now();; std::this_thread::sleep_until(next += pause)) {
    ENetEvent event;
    while (enet_host_service(host, &event, 0) > 0)
      if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
    for (ENetPeer& peer : std::span(host->peers, host->peerCount)) {
      if (peer.state == ENET_PEER_STATE_DISCONNECTED) enet_host_connect(host, &address, 1, 0);
      if (peer.state != ENET_PEER_STATE_CONNECTED) continue;
      for (int i = 0; i < messagesASecond / 100; ++i)
        enet_peer_send(&peer, 0, enet_packet_create(packet.Bytes().data(), packet.Bytes().size(), 0));
    }
  }
}

struct MessageCounter final : foundation::IMetricsReporter {
  void ReportCount(std::string_view key, const Tags&, double value) override {
    if (key == "vessa_game_handlers") messages += value;
  }
  void ReportGauge(std::string_view, const Tags&, double) override {}
  void ReportSummary(std::string_view, const Tags&, double) override {}
  double messages = 0;
};

// 300 matches in real time with metrics on, while strangers flood their server. Also measures the main
// thread's own time, because on a busy machine the wall clock says little.
void MatchesAmongStrangers(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  constexpr int kSeconds = 30,
                kBeginning = 100;  // steps left out: 300 matches never begin at once in reality
  const auto ownMilliseconds = [] {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
  };
  for (auto _ : state) {
    BotServer host(std::make_shared<LocalGameplayMatchRemote>(metagame::MetagameConfigCollection::Offline()));
    const pid_t strangers = fork();
    if (strangers == 0) Flood(static_cast<uint16_t>(host.udp->Port()), state.range(0), 900);
    foundation::MetricsReporters::AddMetricReporter(std::make_shared<foundation::StatsdMetricsReporter>(
        "127.0.0.1", 8125, "bench", foundation::IMetricsReporter::Tags()));
    const auto counter = std::make_shared<MessageCounter>();
    foundation::MetricsReporters::AddMetricReporter(counter);
    host.Flood(300);
    std::vector<double> times, own;  // each step's real time and processor time, in milliseconds
    int32_t guests = 0;
    auto next = Clock::now();
    for (int step = 0; step < kSeconds * 20; ++step) {
      host.Flood(300);  // replaces matches that have ended
      const auto start = Clock::now();
      const double before = ownMilliseconds();
      host.Step();
      if (step >= kBeginning) {
        own.push_back(ownMilliseconds() - before);
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
      }
      guests = std::max(guests, host.server->ConnectionPool().ConnectionsCount());
      std::this_thread::sleep_until(next += std::chrono::milliseconds(50));
    }
    state.counters["strangers"] = guests;
    state.counters["messages_a_second"] = counter->messages / kSeconds;
    state.counters["step_ms"] =
        std::accumulate(own.begin(), own.end(), 0.0) / static_cast<double>(own.size());
    state.counters["step_most_ms"] = std::ranges::max(times);
    state.counters["step_most_own_ms"] = std::ranges::max(own);
    foundation::MetricsReporters::Terminate();
    kill(strangers, SIGKILL);
    waitpid(strangers, nullptr, 0);
  }
}
BENCHMARK(MatchesAmongStrangers)->Arg(0)->Arg(160)->Iterations(1)->Unit(benchmark::kSecond);

// An hour of matches, one after the other. If the server uses more memory at the end than after ten minutes,
// there is a leak.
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
