#include "net/udp_socket.h"

#include <netdb.h>

namespace net {
namespace {

// Numbers that stand for IPv6 addresses, because ENet's addresses have only 32 bits. They are from a range
// that IPv4 has reserved for ever. When all are taken, a new address replaces one that wasn't heard from
// again, so that a flood of new addresses doesn't displace active ones.
class Numbers {
 public:
  uint32_t Of(const sockaddr_in6& address) {
    const Key key = KeyOf(address);
    std::lock_guard lock(_mutex);
    if (const auto found = _numbers.find(key); found != _numbers.end()) {
      _entries[found->second].isActive = true;
      return kFirst + found->second;
    }
    const uint32_t place = _entries.size() < kMost ? static_cast<uint32_t>(_entries.size()) : EvictPlace();
    if (place == _entries.size()) _entries.emplace_back();
    _entries[place] = {address, false};
    _numbers[key] = place;
    return kFirst + place;
  }

  std::optional<sockaddr_in6> Find(uint32_t number) const {
    std::lock_guard lock(_mutex);
    const uint32_t place = number - kFirst;
    if (number < kFirst || place >= _entries.size()) return std::nullopt;
    return _entries[place].address;
  }

 private:
  using Key = std::pair<std::array<uint8_t, 16>, uint32_t>;  // address and scope id, for link-local addresses
  struct Entry {
    sockaddr_in6 address{};
    bool isActive = false;
  };
  static constexpr uint32_t kFirst = 0xF0000000, kMost = 1 << 17;

  static Key KeyOf(const sockaddr_in6& address) {
    Key key{{}, address.sin6_scope_id};
    std::ranges::copy(address.sin6_addr.s6_addr, key.first.begin());
    return key;
  }

  uint32_t EvictPlace() {
    while (std::exchange(_entries[_hand].isActive, false)) _hand = (_hand + 1) % kMost;
    const uint32_t place = std::exchange(_hand, (_hand + 1) % kMost);
    _numbers.erase(KeyOf(_entries[place].address));
    return place;
  }

  mutable std::mutex _mutex;
  std::map<Key, uint32_t> _numbers;
  std::vector<Entry> _entries;
  uint32_t _hand = 0;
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

struct SystemAddress {
  sockaddr_storage storage{};
  socklen_t size = sizeof storage;
  sockaddr* Get() { return reinterpret_cast<sockaddr*>(&storage); }
  template <class T>
  T& As() {
    return reinterpret_cast<T&>(storage);
  }
};

// Converts an address for our sockets. Returns nullopt if its number is no longer in use.
std::optional<SystemAddress> ToSystem(const ENetAddress& address) {
  SystemAddress system;
  if (!HasIPv6()) {
    auto& plain = system.As<sockaddr_in>();
    plain.sin_family = AF_INET;
    plain.sin_addr.s_addr = address.host;
    plain.sin_port = htons(address.port);
    system.size = sizeof plain;
    return system;
  }
  auto& wide = system.As<sockaddr_in6>();
  system.size = sizeof wide;
  if (const uint32_t host = ntohl(address.host); host >= 0xF0000000 && address.host != ENET_HOST_BROADCAST) {
    const auto found = AllNumbers().Find(host);
    if (!found) return std::nullopt;
    wide = *found;
  } else if (address.host != ENET_HOST_ANY) {
    wide.sin6_addr.s6_addr[10] = wide.sin6_addr.s6_addr[11] = 0xFF;
    std::memcpy(&wide.sin6_addr.s6_addr[12], &address.host, sizeof address.host);
  }
  wide.sin6_family = AF_INET6;
  wide.sin6_port = htons(address.port);
  return system;
}

ENetAddress FromSystem(SystemAddress system) {
  if (system.storage.ss_family == AF_INET) {
    const auto& plain = system.As<sockaddr_in>();
    return {plain.sin_addr.s_addr, ntohs(plain.sin_port)};
  }
  const auto& wide = system.As<sockaddr_in6>();
  ENetAddress address{ENET_HOST_ANY, ntohs(wide.sin6_port)};
  if (IN6_IS_ADDR_V4MAPPED(&wide.sin6_addr))
    std::memcpy(&address.host, &wide.sin6_addr.s6_addr[12], sizeof address.host);
  else if (!IN6_IS_ADDR_UNSPECIFIED(&wide.sin6_addr))
    address.host = htonl(AllNumbers().Of(wide));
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
    SystemAddress system;
    std::memcpy(&system.storage, entry->ai_addr, entry->ai_addrlen);
    addresses.push_back(FromSystem(system));
  }
  freeaddrinfo(found);
  return addresses;
}

std::string AddressText(const ENetAddress& address) {
  char text[INET6_ADDRSTRLEN] = "";
  if (const auto wide = AllNumbers().Find(ntohl(address.host)))
    inet_ntop(AF_INET6, &wide->sin6_addr, text, sizeof text);
  else
    inet_ntop(AF_INET, &address.host, text, sizeof text);
  return text;
}

uint64_t NetworkOf(const ENetAddress& address) {
  uint64_t owner = address.host;
  if (const auto wide = AllNumbers().Find(ntohl(address.host)))
    std::memcpy(&owner, &wide->sin6_addr, sizeof owner);
  return owner;
}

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
  auto system = ToSystem(address ? *address : ENetAddress{ENET_HOST_ANY, 0});
  return system ? bind(socket, system->Get(), system->size) : -1;
}

int enet_socket_get_address(ENetSocket socket, ENetAddress* address) {
  SystemAddress system;
  if (getsockname(socket, system.Get(), &system.size) != 0) return -1;
  *address = FromSystem(system);
  return 0;
}

int enet_socket_send(ENetSocket socket, const ENetAddress* address, const ENetBuffer* buffers, size_t count) {
  msghdr message{};
  std::optional<SystemAddress> system;
  if (address) {
    system = ToSystem(*address);
    if (!system) return 0;
    message.msg_name = system->Get();
    message.msg_namelen = system->size;
  }
  message.msg_iov = reinterpret_cast<iovec*>(const_cast<ENetBuffer*>(buffers));
  message.msg_iovlen = count;
  const ssize_t sent = sendmsg(socket, &message, MSG_NOSIGNAL);
  return sent >= 0 ? static_cast<int>(sent) : errno == EWOULDBLOCK ? 0 : -1;
}

int enet_socket_receive(ENetSocket socket, ENetAddress* address, ENetBuffer* buffers, size_t count) {
  SystemAddress system;
  msghdr message{};
  message.msg_name = system.Get();
  message.msg_namelen = system.size;
  message.msg_iov = reinterpret_cast<iovec*>(buffers);
  message.msg_iovlen = count;
  const ssize_t received = recvmsg(socket, &message, MSG_NOSIGNAL);
  if (received < 0) return errno == EWOULDBLOCK ? 0 : -1;
  // Only strangers send empty datagrams, and ones that are too long. ENet must read on after them, which it
  // wouldn't do after 0 or an error. It ignores datagrams of one byte.
  if (received == 0 || (message.msg_flags & MSG_TRUNC) != 0) return 1;
  if (address) *address = FromSystem(system);
  return static_cast<int>(received);
}
