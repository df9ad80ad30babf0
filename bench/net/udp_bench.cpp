#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "match/netcode/messages/packet.h"
#include "net/half_opener.h"
#include "net/udp_endpoint.h"

namespace net {
namespace {

using namespace std::chrono_literals;

// Returns the new connections, in order. Puts all of them in a match, because servers disconnect others.
std::vector<int32_t> WaitForConnections(UdpEndpoint& endpoint, size_t count) {
  std::vector<int32_t> connections;
  while (connections.size() < count) {
    for (const UdpEvent& event : endpoint.TakeEvents()) {
      if (event.kind != UdpEvent::Kind::Connected) continue;
      endpoint.SetInMatch(event.connection, true);
      connections.push_back(event.connection);
    }
    std::this_thread::sleep_for(1ms);
  }
  return connections;
}

// Sends a batch of packets from a server's main thread to a client's. The time includes both threads on both
// sides, and the system's work. Send is the part that the sending main thread pays for each packet.
void Throughput(benchmark::State& state) {
  UdpEndpoint server{{}}, client{{}};
  server.Listen(0);
  client.Connect("127.0.0.1", server.Port());
  const int32_t connection = WaitForConnections(server, 1)[0];
  WaitForConnections(client, 1);
  const match::Packet packet(std::vector<uint8_t>(state.range(0)));
  constexpr int kBatch = 256;
  std::chrono::nanoseconds sending{};
  for (auto _ : state) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < kBatch; ++i) server.Send(connection, packet);
    sending += std::chrono::steady_clock::now() - start;
    for (int left = kBatch; left > 0; std::this_thread::sleep_for(20us)) {
      for (const UdpEvent& event : client.TakeEvents()) left -= event.kind == UdpEvent::Kind::Received;
    }
  }
  const auto packets = static_cast<double>(state.iterations() * kBatch);
  state.SetItemsProcessed(state.iterations() * kBatch);
  state.counters["send_ns"] = static_cast<double>(sending.count()) / packets;
}
BENCHMARK(Throughput)->Arg(30)->Arg(500)->UseRealTime()->MeasureProcessCPUTime();

// The server's share of a core while 1,000 connected clients, in a process of their own, send nothing. The
// argument is how many requests for connections a stranger sends each second and never confirms.
void Idle(benchmark::State& state) {
  match::NetworkingConfig config;
  config.MaxConnections = 1000;
  UdpEndpoint server(config);
  server.Listen(0);
  const pid_t clients = fork();
  if (clients == 0) {
    UdpEndpoint endpoint(config);
    for (int i = 0; i < config.MaxConnections; ++i) endpoint.Connect("127.0.0.1", server.Port());
    WaitForConnections(endpoint, config.MaxConnections);
    testing::HalfOpener stranger(server.Port());
    for (auto next = std::chrono::steady_clock::now();; std::this_thread::sleep_until(next += 10ms))
      for (int64_t i = 0; i < state.range(0) / 100; ++i) stranger.Ask();
  }
  WaitForConnections(server, config.MaxConnections);
  std::this_thread::sleep_for(1s);

  const auto busy = [] {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_utime.tv_sec + usage.ru_stime.tv_sec +
           (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) * 1e-6;
  };
  const double before = busy();
  for (auto _ : state) std::this_thread::sleep_for(3s);
  state.counters["percent_of_a_core"] = (busy() - before) / 3 * 100;
  kill(clients, SIGKILL);
  waitpid(clients, nullptr, 0);
}
BENCHMARK(Idle)->Arg(0)->Arg(12'000)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

}  // namespace
}  // namespace net
