#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <queue>
#include <random>

namespace net::testing {

// A bad network between clients and a server on this machine. Clients connect to the relay's port. The same
// seed loses and delays the same datagrams.
class UdpRelay {
 public:
  struct Quality {
    std::chrono::microseconds Delay{}, Jitter{};  // one way; the jitter shortens or lengthens it
    int LossPercent = 0, DuplicatePercent = 0;
    int LatePercent = 0;  // datagrams that take three times as long, so that later ones overtake them
  };

  UdpRelay(int32_t serverPort, const Quality& quality, uint32_t seed)
      : _quality(quality),
        _random(seed),
        _server(Local(static_cast<uint16_t>(serverPort))),
        _clients(Open()) {
    _thread = std::jthread([this](const std::stop_token& stop) {
      while (!stop.stop_requested()) Pass();
    });
  }
  ~UdpRelay() {
    _thread = {};
    close(_clients);
    for (const Client& client : _known) close(client.server);
  }

  int32_t Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(_clients, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }
  void DropNext() { _drops = true; }                   // drops one datagram to the server
  void SetBlackout(bool isDark) { _isDark = isDark; }  // nothing gets through

 private:
  using Clock = std::chrono::steady_clock;
  struct Client {
    sockaddr_in address;
    int server;  // each client gets its own socket to the server
  };
  struct Datagram {
    Clock::time_point due;
    int from;
    sockaddr_in to;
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
    std::vector waits{pollfd{_clients, POLLIN, 0}};
    for (const Client& client : _known) waits.push_back({client.server, POLLIN, 0});
    constexpr timespec shortest{0, 100'000};
    ppoll(waits.data(), waits.size(), &shortest, nullptr);
    Take(_clients, [this](const sockaddr_in& sender) {
      return _drops.exchange(false) ? std::nullopt
                                    : std::optional(std::pair(ServerSocketOf(sender), _server));
    });
    for (const Client& client : _known)
      Take(client.server, [&](const auto&) { return std::optional(std::pair(_clients, client.address)); });
    for (; !_under.empty() && _under.top().due <= Clock::now(); _under.pop()) Deliver(_under.top());
  }

  int ServerSocketOf(const sockaddr_in& sender) {
    const auto isSender = [&](const Client& client) { return client.address.sin_port == sender.sin_port; };
    const auto known = std::ranges::find_if(_known, isSender);
    if (known != _known.end()) return known->server;
    const int made = _known.emplace_back(sender, Open()).server;
    // A connected socket ignores what other servers still send to the last owner of this port.
    connect(made, reinterpret_cast<const sockaddr*>(&_server), sizeof _server);
    return made;
  }

  // `route` returns, for a sender, the socket through which the datagram goes on and its destination.
  void Take(int handle, const auto& route) {
    std::array<uint8_t, 65536> buffer;
    sockaddr_in sender{};
    socklen_t size = sizeof sender;
    for (ssize_t length; (length = recvfrom(handle, buffer.data(), buffer.size(), 0,
                                            reinterpret_cast<sockaddr*>(&sender), &size)) >= 0;) {
      const std::optional<std::pair<int, sockaddr_in>> way = route(sender);
      if (!way || _isDark || Happens(_quality.LossPercent)) continue;
      for (int copies = Happens(_quality.DuplicatePercent) ? 2 : 1; copies > 0; --copies)
        _under.push(
            {Clock::now() + Way(), way->first, way->second, {buffer.begin(), buffer.begin() + length}});
    }
  }
  static void Deliver(const Datagram& datagram) {
    sendto(datagram.from, datagram.bytes.data(), datagram.bytes.size(), 0,
           reinterpret_cast<const sockaddr*>(&datagram.to), sizeof datagram.to);
  }

  bool Happens(int percent) { return static_cast<int>(_random() % 100) < percent; }
  Clock::duration Way() {
    const auto jitter = _quality.Jitter.count();
    const auto off = jitter ? static_cast<int64_t>(_random() % (2 * jitter + 1)) - jitter : 0;
    return (_quality.Delay + std::chrono::microseconds(off)) * (Happens(_quality.LatePercent) ? 3 : 1);
  }

  const Quality _quality;
  std::mt19937 _random;
  const sockaddr_in _server;
  const int _clients;  // the socket for clients
  std::vector<Client> _known;
  std::priority_queue<Datagram> _under;
  std::atomic<bool> _isDark = false, _drops = false;
  std::jthread _thread;
};

}  // namespace net::testing
