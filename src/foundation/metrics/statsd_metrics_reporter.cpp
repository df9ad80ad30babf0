#include "foundation/metrics/statsd_metrics_reporter.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace foundation {

static void AppendTags(std::string& out, const IMetricsReporter::Tags& tags) {
  for (const auto& [key, value] : tags) {
    if (!out.empty()) out += ',';
    out += key + ":" + value;
  }
}

StatsdMetricsReporter::StatsdMetricsReporter(const std::string& host, int32_t port, std::string prefix,
                                             const Tags& constantTags)
    : _prefix(std::move(prefix)) {
  while (_prefix.ends_with('.')) _prefix.pop_back();
  if (!_prefix.empty()) _prefix += '.';
  AppendTags(_constantTags, constantTags);

  addrinfo hints{};
  hints.ai_socktype = SOCK_DGRAM;
  addrinfo* found = nullptr;
  if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
    throw core::Argument("no statsd at " + host + ": " + gai_strerror(error));
  _socket = socket(found->ai_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const bool connected = connect(_socket, found->ai_addr, found->ai_addrlen) == 0;
  freeaddrinfo(found);
  if (!connected) {
    close(_socket);
    throw core::Argument("no way to statsd at " + host);
  }
}

StatsdMetricsReporter::~StatsdMetricsReporter() { close(_socket); }

void StatsdMetricsReporter::Send(std::string_view key, const Tags& tags, double value,
                                 const char* kind) const {
  char number[32];
  const auto end = std::to_chars(number, std::end(number), value).ptr;
  std::string all = _constantTags;
  AppendTags(all, tags);
  std::string line = _prefix + std::string(key) + ":" + std::string(number, end) + "|" + kind;
  if (!all.empty()) line += "|#" + all;
  [[maybe_unused]] const auto sent = send(_socket, line.data(), line.size(), MSG_NOSIGNAL);
}

}  // namespace foundation
