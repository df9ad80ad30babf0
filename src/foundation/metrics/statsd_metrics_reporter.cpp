/*
 * Turns metrics into statsd text lines and sends them over a connected UDP socket. Counts add up
 * in a map until the next flush, while gauges and summaries go into the pending datagram at once.
 * No timer runs: each report checks whether a second has passed, so the latest values wait for the
 * next report or the destructor. Reports hold _lock around the map, the buffer and the time of the
 * last flush.
 */
#include "foundation/metrics/statsd_metrics_reporter.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/error.h"

namespace foundation {

static void AppendTags(std::string& out, const IMetricsReporter::Tags& tags) {
  for (const auto& [key, value] : tags) {
    if (!out.empty()) out += ',';
    out.append(key).append(1, ':').append(value);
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
  // Non-blocking, so a full send buffer costs a datagram instead of stalling the thread that
  // reports.
  _socket = socket(found->ai_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const bool connected = connect(_socket, found->ai_addr, found->ai_addrlen) == 0;
  freeaddrinfo(found);
  if (!connected) {
    close(_socket);
    throw core::Argument("no way to statsd at " + host);
  }
}

StatsdMetricsReporter::~StatsdMetricsReporter() {
  Send();
  close(_socket);
}

void StatsdMetricsReporter::ReportCount(std::string_view key, const Tags& tags, double value) {
  std::string all;
  AppendTags(all, tags);
  const std::lock_guard lock(_lock);
  _counts[{std::string(key), std::move(all)}] += value;
  SendIfDue();
}

void StatsdMetricsReporter::Add(std::string_view key, const Tags& tags, double value, const char* kind) {
  std::string all;
  AppendTags(all, tags);
  const std::lock_guard lock(_lock);
  Append(key, all, value, kind);
  SendIfDue();
}

void StatsdMetricsReporter::Append(std::string_view key, std::string_view tags, double value,
                                   const char* kind) {
  // A count of 2 for "logins" with prefix "game." and tag region:eu becomes
  // "game.logins:2|c|#region:eu". Constant tags come before the metric's own.
  constexpr size_t largestDatagram = 1400;  // bytes; passes any network unsplit
  // Fixed notation has no exponent, so the largest double needs 309 digits; 400 characters leave
  // room for that.
  char number[400];
  const auto end = std::to_chars(number, std::end(number), value, std::chars_format::fixed).ptr;
  std::string line = _prefix + std::string(key) + ":" + std::string(number, end) + "|" + kind;
  if (!tags.empty() || !_constantTags.empty()) line += "|#" + _constantTags;
  if (!tags.empty()) line.append(_constantTags.empty() ? "" : ",").append(tags);
  // The 1 is the newline: 1000 bytes pending and a line of 400 make 1401, so the pending ones go
  // first. A line that is too long by itself isn't split.
  if (!_datagram.empty() && _datagram.size() + 1 + line.size() > largestDatagram) SendDatagram();
  if (!_datagram.empty()) _datagram += '\n';
  _datagram += line;
}

void StatsdMetricsReporter::SendIfDue() {
  const auto now = std::chrono::steady_clock::now();
  if (now - _sent < std::chrono::seconds(1)) return;
  _sent = now;
  Send();
}

void StatsdMetricsReporter::Send() {
  // Append may send full datagrams on the way; SendDatagram below sends what remains.
  for (const auto& [counted, value] : _counts) Append(counted.first, counted.second, value, "c");
  _counts.clear();
  SendDatagram();
}

void StatsdMetricsReporter::SendDatagram() {
  if (_datagram.empty()) return;
  [[maybe_unused]] const auto sent = send(_socket, _datagram.data(), _datagram.size(), MSG_NOSIGNAL);
  _datagram.clear();
}

}  // namespace foundation
