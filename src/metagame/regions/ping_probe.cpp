/*
 * Measures how long hosts take to answer without holding up the caller. StartPings turns suitable
 * names into probes through the given starter, and AverageTimeMs later sums up whatever has
 * arrived. A PlatformPingProbe does its work on a detached thread, which resolves the name, runs
 * Ping on one or all addresses and writes to an outcome shared with the probe.
 */
#include "metagame/regions/ping_probe.h"

#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/log.h"

namespace metagame {

using Clock = std::chrono::steady_clock;

constexpr int kPatience = 10'000;  // milliseconds

// Returns the milliseconds until the host's echo. Where the system doesn't allow echo requests, measures the
// time until the host accepts or refuses a connection.
static int32_t Ping(const addrinfo& host) {
  // A copy, because the fallback below sets a port in it; "to" points at the copy and so sees that
  // port.
  sockaddr_in address = *reinterpret_cast<const sockaddr_in*>(host.ai_addr);
  const auto* to = reinterpret_cast<const sockaddr*>(&address);
  const auto start = Clock::now();
  bool isAnswered = false;
  int connection = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, IPPROTO_ICMP);
  if (connection >= 0) {
    // The kernel fills in the identifier and checksum for this kind of socket, so a zeroed header
    // with the type is enough.
    icmphdr echo{};
    echo.type = ICMP_ECHO;
    pollfd file{connection, POLLIN, 0};
    isAnswered = sendto(connection, &echo, sizeof echo, 0, to, sizeof address) == sizeof echo &&
                 poll(&file, 1, kPatience) == 1 && recv(connection, &echo, sizeof echo, 0) > 0;
  } else {
    connection = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    address.sin_port = htons(443);
    int error = connect(connection, to, sizeof address) == 0 ? 0 : errno;
    if (error == EINPROGRESS) {
      pollfd file{connection, POLLOUT, 0};
      socklen_t size = sizeof error;
      // If the wait runs out, error stays EINPROGRESS and the host counts as silent.
      if (poll(&file, 1, kPatience) == 1) getsockopt(connection, SOL_SOCKET, SO_ERROR, &error, &size);
    }
    // A refusal has made the round trip too, so it measures the distance as well as an accepted
    // connection.
    isAnswered = error == 0 || error == ECONNREFUSED;
  }
  close(connection);
  if (!isAnswered) return -1;
  const auto time = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
  // An echo after 0.4 ms is cut to 0 and raised to 1, since callers take only times above 0 for a
  // reply.
  return std::max(1, static_cast<int32_t>(time));
}

// True for names such as "eu1.example.com", false for addresses and anything else.
static bool IsDnsName(const std::string& name) {
  const auto isAllowed = [](char c) {
    return std::isalnum(static_cast<uint8_t>(c)) || c == '-' || c == '.' || c == '_';
  };
  const auto isLetter = [](char c) { return std::isalpha(static_cast<uint8_t>(c)) != 0; };
  return std::ranges::all_of(name, isAllowed) && std::ranges::any_of(name, isLetter);
}

PingProbes StartPings(const std::vector<std::string>& hostNames, const std::vector<std::string>& excluded,
                      const ProbeStarter& start) {
  PingProbes probes;
  for (const std::string& hostName : hostNames) {
    if (!IsDnsName(hostName) || std::ranges::find(excluded, hostName) != excluded.end()) continue;
    try {
      if (auto probe = start(hostName)) probes.push_back(std::move(probe));
    } catch (const std::exception& error) {
      logging::Warning("{host} can't be pinged: {reason}", {hostName, error.what()});
    }
  }
  return probes;
}

// Times of 20 and 40 beside a silent host (-1) give 30, not a lower average.
std::optional<double> AverageTimeMs(const PingProbes& probes) {
  double sum = 0;
  int32_t count = 0;
  for (const auto& probe : probes) {
    if (!probe->IsDone() || probe->TimeMs() < 0) continue;
    sum += probe->TimeMs();
    ++count;
  }
  return count > 0 ? std::optional(sum / count) : std::nullopt;
}

PlatformPingProbe::PlatformPingProbe(const std::string& hostName, bool everyAddress) {
  // The thread holds the outcome itself rather than the probe, so the probe may be destroyed while
  // a ping still blocks.
  std::thread([hostName, everyAddress, outcome = _outcome] {
    addrinfo hints{}, *found = nullptr;
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(hostName.c_str(), nullptr, &hints, &found) == 0) {
      const auto ping = [&](const addrinfo& host) {
        const int32_t time = Ping(host);
        int32_t best = outcome->timeMs;
        // A failed exchange reloads best, so the comparison is repeated against the newest value.
        // With 30 stored, 45 ends the loop and 20 replaces it.
        while (time > 0 && (best < 0 || time < best) && !outcome->timeMs.compare_exchange_weak(best, time)) {
        }
      };
      {
        // The inner scope joins these threads before freeaddrinfo releases the addresses they
        // read.
        std::vector<std::jthread> others;
        for (const addrinfo* host = found->ai_next; host && everyAddress; host = host->ai_next)
          others.emplace_back(ping, std::cref(*host));
        ping(*found);
      }
      freeaddrinfo(found);
    } else {
      outcome->timeMs = UnknownHost;
    }
    // Set last, so that whoever sees isDone also sees the final time.
    outcome->isDone = true;
  }).detach();
}

}  // namespace metagame
