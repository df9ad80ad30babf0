#include "net/udp_socket.h"

#include <netdb.h>

namespace net {
namespace {

// The way to another machine, and for a server's answers also which of its own addresses they leave from.
struct Route {
  union {
    sockaddr_in6 wide{};  // the other machine's address
    sockaddr_in plain;    // the same if this machine has no IPv6; both have the port at the same place
  };
  // Names the address that the other machine has sent to, as games ignore answers from any other. This is the
  // system's control data of a received datagram, and empty for clients.
  alignas(cmsghdr) std::array<uint8_t, CMSG_SPACE(sizeof(in6_pktinfo))> control{};

  sockaddr* Address() { return reinterpret_cast<sockaddr*>(&wide); }
  bool HasControl() const { return control != decltype(control){}; }

  std::optional<in_addr> IPv4() const {
    if (plain.sin_family == AF_INET) return plain.sin_addr;
    if (!IN6_IS_ADDR_V4MAPPED(&wide.sin6_addr)) return std::nullopt;
    in_addr address;
    std::memcpy(&address, &wide.sin6_addr.s6_addr[12], sizeof address);
    return address;
  }

  bool operator<(const Route& other) const {
    const int order = std::memcmp(&wide, &other.wide, sizeof wide);
    return order != 0 ? order < 0 : control < other.control;
  }
};

// Numbers that stand for routes, because ENet's addresses have only 32 bits. They are from a range that IPv4
// has reserved for ever. When all are taken, a new route replaces the oldest that no connection keeps.
class Numbers {
 public:
  uint32_t Of(Route route) {
    route.wide.sin6_port = 0;  // ENet's addresses have room for it
    std::lock_guard lock(_mutex);
    const auto [found, isNew] = _places.try_emplace(route);
    if (isNew) found->second = TakePlace(found);
    return kFirst + found->second;
  }

  std::optional<Route> Find(uint32_t number) const {
    std::lock_guard lock(_mutex);
    const uint32_t place = number - kFirst;
    return place < _entries.size() ? std::optional(_entries[place].route->first) : std::nullopt;
  }

  void Keep(uint32_t number) {
    std::lock_guard lock(_mutex);
    const uint32_t place = number - kFirst;
    if (place < _entries.size()) _entries[place].isKept = true;
  }

 private:
  using Places = std::map<Route, uint32_t>;
  struct Entry {
    Places::iterator route;
    bool isKept = false;
  };
  static constexpr uint32_t kFirst = 0xF0000000, kMost = 1 << 16;

  uint32_t TakePlace(Places::iterator route) {
    if (_entries.size() < kMost) {
      _entries.push_back({route});
      return static_cast<uint32_t>(_entries.size()) - 1;
    }
    while (std::exchange(_entries[_next].isKept, false)) _next = (_next + 1) % kMost;
    _places.erase(std::exchange(_entries[_next].route, route));
    return std::exchange(_next, (_next + 1) % kMost);
  }

  mutable std::mutex _mutex;
  Places _places;
  std::vector<Entry> _entries;
  uint32_t _next = 0;
};

// Leaked on purpose: the thread of a connection may still say goodbye while the program ends.
Numbers& AllNumbers() {
  static auto* numbers = new Numbers;
  return *numbers;
}

int MakeSocket(int family, int type) {
  const int made = socket(family, type | SOCK_CLOEXEC, 0);
  const int onlyIPv6 = 0;
  if (made >= 0 && family == AF_INET6 &&
      setsockopt(made, IPPROTO_IPV6, IPV6_V6ONLY, &onlyIPv6, sizeof onlyIPv6) != 0) {
    close(made);
    return -1;
  }
  return made;
}

// Some machines have no IPv6.
bool HasIPv6() {
  static const bool hasIt = [] {
    const int probe = MakeSocket(AF_INET6, SOCK_DGRAM);
    if (probe >= 0) close(probe);
    return probe >= 0;
  }();
  return hasIt;
}

socklen_t AddressSize() { return HasIPv6() ? sizeof(sockaddr_in6) : sizeof(sockaddr_in); }

Route ToSystem(const ENetAddress& address) {
  Route route;
  if (const auto found = AllNumbers().Find(ntohl(address.host))) {
    route = *found;
  } else if (!HasIPv6()) {
    route.plain.sin_family = AF_INET;
    route.plain.sin_addr.s_addr = address.host;
  } else {
    route.wide.sin6_family = AF_INET6;
    if (address.host != ENET_HOST_ANY) {
      route.wide.sin6_addr.s6_addr[10] = route.wide.sin6_addr.s6_addr[11] = 0xFF;
      std::memcpy(&route.wide.sin6_addr.s6_addr[12], &address.host, sizeof address.host);
    }
  }
  route.wide.sin6_port = htons(address.port);
  return route;
}

ENetAddress FromSystem(const Route& route) {
  ENetAddress address{ENET_HOST_ANY, ntohs(route.wide.sin6_port)};
  const std::optional<in_addr> plain = route.IPv4();
  if (plain && !route.HasControl())
    address.host = plain->s_addr;
  else if (plain || !IN6_IS_ADDR_UNSPECIFIED(&route.wide.sin6_addr))
    address.host = htonl(AllNumbers().Of(route));
  return address;
}

}  // namespace

std::vector<ENetAddress> AddressesOf(const std::string& host, uint16_t port) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_socktype = SOCK_DGRAM;
  hints.ai_family = HasIPv6() ? AF_UNSPEC : AF_INET;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return {};
  std::vector<ENetAddress> addresses;
  for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
    Route route;
    std::memcpy(&route.wide, entry->ai_addr, entry->ai_addrlen);
    addresses.push_back(FromSystem(route));
  }
  freeaddrinfo(found);
  return addresses;
}

std::string AddressText(const ENetAddress& address) {
  char text[INET6_ADDRSTRLEN] = "";
  const Route route = ToSystem(address);
  if (const auto plain = route.IPv4())
    inet_ntop(AF_INET, &*plain, text, sizeof text);
  else
    inet_ntop(AF_INET6, &route.wide.sin6_addr, text, sizeof text);
  return text;
}

uint64_t NetworkOf(const ENetAddress& address) {
  const Route route = ToSystem(address);
  if (const auto plain = route.IPv4()) return plain->s_addr;
  uint64_t network;
  std::memcpy(&network, &route.wide.sin6_addr, sizeof network);
  return network;
}

void KeepAddress(const ENetAddress& address) { AllNumbers().Keep(ntohl(address.host)); }

}  // namespace net

// The functions below replace ENet's own.

using namespace net;

// The wall clock jumps when it is set, and a steady one stands still while a laptop sleeps.
enet_uint32 enet_time_get() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<enet_uint32>(now.tv_sec * 1000 + now.tv_nsec / 1'000'000);
}

ENetSocket enet_socket_create(ENetSocketType type) {
  return MakeSocket(HasIPv6() ? AF_INET6 : AF_INET,
                    type == ENET_SOCKET_TYPE_DATAGRAM ? SOCK_DGRAM : SOCK_STREAM);
}

int enet_socket_bind(ENetSocket socket, const ENetAddress* address) {
  const ENetAddress own = address ? *address : ENetAddress{ENET_HOST_ANY, 0};
  if (own.host == ENET_HOST_ANY) {  // a server, which players may reach at any address of this machine
    const int on = 1;
    if (HasIPv6())
      setsockopt(socket, IPPROTO_IPV6, IPV6_RECVPKTINFO, &on, sizeof on);
    else
      setsockopt(socket, IPPROTO_IP, IP_PKTINFO, &on, sizeof on);
  }
  Route route = ToSystem(own);
  return bind(socket, route.Address(), AddressSize());
}

int enet_socket_get_address(ENetSocket socket, ENetAddress* address) {
  Route route;
  socklen_t size = sizeof route.wide;
  if (getsockname(socket, route.Address(), &size) != 0) return -1;
  *address = FromSystem(route);
  return 0;
}

int enet_socket_send(ENetSocket socket, const ENetAddress* address, const ENetBuffer* buffers, size_t count) {
  msghdr message{};
  Route route;
  if (address) {
    route = ToSystem(*address);
    message.msg_name = route.Address();
    message.msg_namelen = AddressSize();
    if (route.HasControl()) {
      message.msg_control = route.control.data();
      message.msg_controllen = route.control.size();
    }
  }
  message.msg_iov = reinterpret_cast<iovec*>(const_cast<ENetBuffer*>(buffers));
  message.msg_iovlen = count;
  ssize_t sent = sendmsg(socket, &message, MSG_NOSIGNAL);
  if (sent < 0 && errno != EWOULDBLOCK && message.msg_controllen > 0) {
    message.msg_controllen = 0;  // this machine may have lost the address
    sent = sendmsg(socket, &message, MSG_NOSIGNAL);
  }
  return sent >= 0 ? static_cast<int>(sent) : errno == EWOULDBLOCK ? 0 : -1;
}

int enet_socket_receive(ENetSocket socket, ENetAddress* address, ENetBuffer* buffers, size_t count) {
  Route route;
  msghdr message{};
  message.msg_name = route.Address();
  message.msg_namelen = sizeof route.wide;
  message.msg_control = route.control.data();
  message.msg_controllen = route.control.size();
  message.msg_iov = reinterpret_cast<iovec*>(buffers);
  message.msg_iovlen = count;
  const ssize_t received = recvmsg(socket, &message, MSG_NOSIGNAL);
  if (received < 0) return errno == EWOULDBLOCK ? 0 : -1;
  // Only strangers send empty datagrams, and ones that are too long. ENet must read on after them, which it
  // wouldn't do after 0 or an error. It ignores datagrams of one byte.
  if (received == 0 || (message.msg_flags & MSG_TRUNC) != 0) return 1;
  if (cmsghdr* control = CMSG_FIRSTHDR(&message)) {  // answers may need another interface
    if (HasIPv6())
      reinterpret_cast<in6_pktinfo*>(CMSG_DATA(control))->ipi6_ifindex = 0;
    else
      reinterpret_cast<in_pktinfo*>(CMSG_DATA(control))->ipi_ifindex = 0;
  }
  if (address) *address = FromSystem(route);
  return static_cast<int>(received);
}
