/*
 * Fetches the time from an NTP or a web server without blocking the caller. Each Sync makes a new
 * Answer and shares it with a background request, which fills it if a usable reply arrives.
 * ServerTime reads the current Answer and adds the time passed since its arrival. A failed request
 * leaves its Answer empty, so callers poll ServerTime and call Sync again to retry.
 */
#include "foundation/time/time_source.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/http/http_client.h"

namespace foundation {
namespace {

using core::DateTime;
using core::TimeSpan;

// A server's time and the moment when it was received, so that Now() can add the time that has passed since.
class Answer {
 public:
  // Sets both fields under one lock, so that Now() can't combine a new server time with the moment
  // of an old one.
  void Set(DateTime serverTime) {
    std::lock_guard lock(_lock);
    _serverTime = serverTime;
    _received = Clock::now();
  }
  std::optional<DateTime> Now() const {
    std::lock_guard lock(_lock);
    if (!_serverTime) return {};
    // The steady clock isn't affected when the device's clock is set. A server time of 12:00:00
    // received 5 seconds ago gives 12:00:05.
    return *_serverTime + std::chrono::duration_cast<TimeSpan>(Clock::now() - _received);
  }

 private:
  using Clock = std::chrono::steady_clock;
  mutable std::mutex _lock;
  std::optional<DateTime> _serverTime;
  Clock::time_point _received;
};

// Each byte is widened first, because shifting a promoted int by 24 could reach its sign bit.
uint32_t ReadBigEndian(const uint8_t* bytes) {
  return uint32_t(bytes[0]) << 24 | uint32_t(bytes[1]) << 16 | uint32_t(bytes[2]) << 8 | bytes[3];
}

std::optional<DateTime> ReadReply(std::span<const uint8_t> reply) {
  // Offset of the transmit timestamp: 32 bits of seconds since 1900, then 32 bits of binary
  // fraction.
  constexpr size_t kTransmitted = 40;
  // Also covers a failed receive, which arrives here as an empty span.
  if (reply.size() < 48) return {};
  const int64_t seconds = ReadBigEndian(&reply[kTransmitted]), part = ReadBigEndian(&reply[kTransmitted + 4]);
  if (seconds == 0 && part == 0) return {};  // the server doesn't know the time either
  const DateTime epoch = *DateTime::FromDate(1900, 1, 1);
  // The fraction counts 1/2^32 seconds: 2^31 * 1000 >> 32 is 500 ms. The 64-bit type holds the
  // product.
  const std::chrono::milliseconds since(seconds * 1000 + (part * 1000 >> 32));
  return DateTime{(epoch + since).ticks, DateTime::Kind::Utc};
}

// Blocks during name lookup and while waiting for the reply, so it needs a thread of its own.
void AskServer(const core::Environment::Address& server, Answer& answer) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_family = AF_INET;
  hints.ai_socktype = SOCK_DGRAM;
  const int error = getaddrinfo(server.host.c_str(), std::to_string(server.port).c_str(), &hints, &found);
  if (error != 0 || !found) {
    logging::Warning("No time server {host}: {reason}", {server.host, gai_strerror(error)});
    return;
  }
  const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  // UDP packets can get lost. Without a limit, recv could keep this thread waiting forever.
  const timeval patience{.tv_sec = 10, .tv_usec = 0};
  setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  std::array<uint8_t, 48> packet{0x23};  // a client's request, NTP version 4
  // Connecting a datagram socket sends nothing. It sets the peer, so that recv ignores packets
  // from other addresses.
  if (connect(socket, found->ai_addr, found->ai_addrlen) == 0 &&
      send(socket, packet.data(), packet.size(), 0) == ssize_t(packet.size())) {
    const ssize_t size = recv(socket, packet.data(), packet.size(), 0);
    // On a timeout or error recv returns -1, which becomes a length of 0. Otherwise the cast would
    // turn it into a huge size.
    if (const auto time = ReadReply(std::span(packet).first(size_t(std::max<ssize_t>(0, size)))))
      answer.Set(*time);
  }
  close(socket);
  // The address list must live until connect has used it.
  freeaddrinfo(found);
}

class NtpClock final : public ITimeSource {
 public:
  explicit NtpClock(std::vector<core::Environment::Address> servers) : _servers(std::move(servers)) {}

  void Sync() override {
    // A new object, so that a late answer to the last question is ignored.
    _answer = std::make_shared<Answer>();
    if (_servers.empty()) return;
    // Moves on before asking: with three servers, successive calls ask 1, 2, 0.
    _lastServer = (_lastServer + 1) % _servers.size();
    // The thread owns copies of the address and the shared pointer, so it may outlive this clock.
    std::thread([server = _servers[_lastServer], answer = _answer] { AskServer(server, *answer); }).detach();
  }
  // Answer locks its content, but nothing locks the pointer that Sync replaces. Call both from the
  // same thread.
  std::optional<DateTime> ServerTime() const override { return _answer->Now(); }

 private:
  std::vector<core::Environment::Address> _servers;
  size_t _lastServer = 0;
  std::shared_ptr<Answer> _answer = std::make_shared<Answer>();
};

// Takes its parameters by value, because the coroutine continues after the caller's expressions
// are gone.
core::Task<> AskWebServer(std::string url, std::shared_ptr<Answer> answer) {
  http::Request request;
  request.url = url;
  const http::Response response = co_await http::Send(std::move(request));
  std::string problem;
  if (!response.HasAnswer())
    problem = response.error;
  else if (!response.IsSuccess())
    problem = "status " + std::to_string(response.status);
  else if (const auto seconds = core::ParseNumber<int64_t>(core::Trim(response.body)))
    answer->Set(DateTime::FromUnixSeconds(*seconds));
  else
    problem = "failed to parse text to date " + response.body;
  // A failure is just logged. The answer stays empty until another Sync succeeds.
  if (!problem.empty()) logging::Warning("Core: error while getting remote clock: {error}", {problem});
}

class HttpClock final : public ITimeSource {
 public:
  explicit HttpClock(std::string url) : _url(std::move(url)) {}

  void Sync() override {
    _answer = std::make_shared<Answer>();
    // Without a URL nothing is asked, and ServerTime stays nullopt.
    if (!_url.empty()) AskWebServer(_url, _answer).Forget();
  }
  std::optional<DateTime> ServerTime() const override { return _answer->Now(); }

 private:
  std::string _url;
  // Starts with an empty answer, so ServerTime can be called before the first Sync.
  std::shared_ptr<Answer> _answer = std::make_shared<Answer>();
};

}  // namespace

std::shared_ptr<ITimeSource> MakeNtpClock(std::vector<core::Environment::Address> servers) {
  return std::make_shared<NtpClock>(std::move(servers));
}

std::shared_ptr<ITimeSource> MakeHttpClock(std::string url) {
  return std::make_shared<HttpClock>(std::move(url));
}

}  // namespace foundation
