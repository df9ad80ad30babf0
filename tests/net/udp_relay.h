#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <queue>
#include <random>

namespace net::testing {

// A bad network between one client and a server on this machine: the client connects to the relay's port. The
// same seed treats the same datagrams alike.
class UdpRelay {
 public:
  struct Quality {
    std::chrono::microseconds Delay{}, Jitter{};  // one way; the jitter shortens or lengthens it
    int LossPercent = 0, DuplicatePercent = 0;
    int LatePercent = 0;  // take three times as long, so that later ones overtake them
  };

  UdpRelay(int32_t serverPort, const Quality& quality, uint32_t seed)
      : _quality(quality), _random(seed), _client(Open()), _server(Open()) {
    const sockaddr_in server = Local(static_cast<uint16_t>(serverPort));
    connect(_server, reinterpret_cast<const sockaddr*>(&server), sizeof server);
    _thread = std::jthread([this](const std::stop_token& stop) {
      while (!stop.stop_requested()) Pass();
    });
  }
  ~UdpRelay() {
    _thread = {};
    close(_client);
    close(_server);
  }

  int32_t Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_client, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }
  void DropNext() { _drops = true; }                   // one datagram to the server
  void SetBlackout(bool isDark) { _isDark = isDark; }  // nothing comes through

 private:
  using Clock = std::chrono::steady_clock;
  struct Datagram {
    Clock::time_point due;
    bool toServer;
    std::vector<uint8_t> bytes;
    bool operator<(const Datagram& other) const { return due > other.due; }  // the earliest comes first
  };

  static sockaddr_in Local(uint16_t port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
  }
  static int Open() {
    const int handle = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const sockaddr_in any = Local(0);
    bind(handle, reinterpret_cast<const sockaddr*>(&any), sizeof any);
    return handle;
  }

  void Pass() {
    std::array waits{pollfd{_client, POLLIN, 0}, pollfd{_server, POLLIN, 0}};
    constexpr timespec shortest{0, 100'000};
    ppoll(waits.data(), waits.size(), &shortest, nullptr);
    Take(_client, true);
    Take(_server, false);
    for (; !_under.empty() && _under.top().due <= Clock::now(); _under.pop()) Deliver(_under.top());
  }

  void Take(int handle, bool toServer) {
    std::array<uint8_t, 65536> buffer;
    sockaddr_in sender{};
    socklen_t size = sizeof sender;
    for (ssize_t length; (length = recvfrom(handle, buffer.data(), buffer.size(), 0,
                                            reinterpret_cast<sockaddr*>(&sender), &size)) >= 0;) {
      if (toServer) _clientAddress = sender;
      if (toServer && _drops.exchange(false)) continue;
      if (_isDark || Happens(_quality.LossPercent)) continue;
      for (int copies = Happens(_quality.DuplicatePercent) ? 2 : 1; copies > 0; --copies)
        _under.push({Clock::now() + Way(), toServer, {buffer.begin(), buffer.begin() + length}});
    }
  }
  void Deliver(const Datagram& datagram) const {
    const auto* bytes = datagram.bytes.data();
    if (datagram.toServer)
      send(_server, bytes, datagram.bytes.size(), 0);
    else
      sendto(_client, bytes, datagram.bytes.size(), 0, reinterpret_cast<const sockaddr*>(&_clientAddress),
             sizeof _clientAddress);
  }

  bool Happens(int percent) { return static_cast<int>(_random() % 100) < percent; }
  Clock::duration Way() {
    const auto jitter = _quality.Jitter.count();
    const auto off = jitter ? static_cast<int64_t>(_random() % (2 * jitter + 1)) - jitter : 0;
    return (_quality.Delay + std::chrono::microseconds(off)) * (Happens(_quality.LatePercent) ? 3 : 1);
  }

  const Quality _quality;
  std::mt19937 _random;
  const int _client, _server;  // the sockets towards them
  sockaddr_in _clientAddress{};
  std::priority_queue<Datagram> _under;
  std::atomic<bool> _isDark = false, _drops = false;
  std::jthread _thread;
};

}  // namespace net::testing
