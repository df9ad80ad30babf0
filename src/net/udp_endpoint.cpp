#include "net/udp_endpoint.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include "engine/core/dispatch_queue.h"
#include "net/udp_socket.h"

namespace net {
namespace {

using Kind = UdpEvent::Kind;

constexpr uint32_t kReadAtOnce = 256;  // datagrams that ENet reads before other work has its turn
// A server's connections beyond those for its matches. They are for clients that haven't confirmed their
// connection, that have joined no match, or that are being disconnected. With so many, distant players can
// still confirm theirs while 12,000 requests a second come from forged addresses.
constexpr size_t kSparePlaces = 2048, kMaxStrangers = 512, kFewPlaces = 2 * kReadAtOnce;
constexpr uint32_t kUsualCrowd = 100;  // players behind one address who may connect at the same time
constexpr size_t kLargestPacketFromClients = 16 * 1024, kMaxWaitingFromClients = 256 * 1024;
constexpr int32_t kMaxPacketsPerSecond = 1000;     // from one client; honest ones send about twenty
constexpr uint32_t kMaxFragmentsFromClients = 64;  // per packet; the largest have thirty at most
constexpr int16_t kFurthestAhead = 512;            // how many packets may overtake a missing one
// How many packets a client may leave unconfirmed. A player in a tunnel misses hundreds.
constexpr size_t kMaxUnconfirmed = 2000, kMaxUnconfirmedByStrangers = 50;
constexpr uint32_t kConnectDelay = 500;  // between two attempts
constexpr uint32_t kResendDelay = 100;   // at most, because everything after a lost packet waits for it
constexpr uint32_t kNever = 1u << 30;    // switches off the library's timeouts, which come too late
// The longest time for closing an endpoint. A server takes longer, so that players get its last messages.
constexpr uint32_t kGoodbyeTimeout = 100, kServersGoodbyeTimeout = 1000;

// The first packet that a server sends: whether it accepts the connection.
constexpr uint8_t kAccepted = 1, kRefused = 0;

// Returns true if the time has come. Times wrap around.
bool IsDue(uint32_t time) { return static_cast<int32_t>(enet_time_get() - time) >= 0; }

// The worker thread's record of one connection.
struct Link {
  int32_t id = 0;
  bool isOpen = false;
  uint32_t heard = 0;               // when the last datagram came
  uint32_t deadline = 0;            // for connecting to the current address
  uint32_t allDeadline = 0;         // for connecting to any address of the server
  std::vector<ENetAddress> others;  // the server's, to try if the current one doesn't answer
  std::bitset<1 << 16> late;        // by number: packets that should have been confirmed by now
  uint32_t second = 0;              // the last one in which packets came, and their number
  int32_t packets = 0;
  std::shared_ptr<ConnectionTraffic> traffic = std::make_shared<ConnectionTraffic>();
};

Link* LinkOf(const ENetPeer& peer) { return static_cast<Link*>(peer.data); }

// Returns the peer who has sent the datagram that ENet is about to handle, or null if it is unknown.
const ENetPeer* SenderOf(const ENetHost& host) {
  if (host.receivedDataLength < 2) return nullptr;
  const size_t index = (host.receivedData[0] << 8 | host.receivedData[1]) & ENET_PROTOCOL_MAXIMUM_PEER_ID;
  if (index >= host.peerCount) return nullptr;
  const ENetPeer& peer = host.peers[index];
  const ENetAddress& sender = host.receivedAddress;
  return peer.address.host == sender.host && peer.address.port == sender.port ? &peer : nullptr;
}

// Returns how many bytes of data follow the command, or nullopt if no game would send it.
std::optional<size_t> DataAfter(const ENetProtocol& command) {
  switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
    case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
    case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
    case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED: return std::nullopt;
    case ENET_PROTOCOL_COMMAND_SEND_RELIABLE: return ntohs(command.sendReliable.dataLength);
    case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
      if (ntohl(command.sendFragment.fragmentCount) > kMaxFragmentsFromClients) return std::nullopt;
      return ntohs(command.sendFragment.dataLength);
    default: return 0;
  }
}

// True for a packet that has overtaken too many others. All packets up to the number `last` have arrived.
bool IsTooEarly(const ENetProtocol& command, uint16_t last) {
  uint16_t number = last;
  switch (command.header.command & ENET_PROTOCOL_COMMAND_MASK) {
    case ENET_PROTOCOL_COMMAND_SEND_RELIABLE: number = ntohs(command.header.reliableSequenceNumber); break;
    case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT: number = ntohs(command.sendFragment.startSequenceNumber); break;
  }
  return static_cast<int16_t>(number - last) > kFurthestAhead;  // numbers wrap around
}

// Removes from a datagram what would cost a server too much:
// - Packets that come too early, because ENet compares each new packet with all of them. Games send them
//   again, as the server doesn't confirm them. What follows them stays: it may be the missing packet.
// - The first command that no game would send, and everything after it. For example, ENet sets aside memory
//   for each fragment that a packet claims to have.
void RemoveCostly(ENetHost& host, const ENetPeer& peer) {
  const std::span datagram(host.receivedData, host.receivedDataLength);
  const bool hasTime = (datagram[0] << 8 & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME) != 0;
  size_t start = hasTime ? sizeof(ENetProtocolHeader) : sizeof(ENetProtocolHeader::peerID), kept = start;
  while (start < datagram.size()) {
    const uint8_t kind = datagram[start] & ENET_PROTOCOL_COMMAND_MASK;
    const size_t size = kind < ENET_PROTOCOL_COMMAND_COUNT ? enet_protocol_command_size(kind) : 0;
    if (size == 0 || size > datagram.size() - start) break;  // ENet reads no further, either
    ENetProtocol command{};
    std::memcpy(&command, &datagram[start], size);
    const std::optional<size_t> data = DataAfter(command);
    if (!data) break;
    const size_t length = std::min(size + *data, datagram.size() - start);  // forged lengths may be longer
    if (!IsTooEarly(command, peer.channels->incomingReliableSequenceNumber)) {
      std::memmove(&datagram[kept], &datagram[start], length);
      kept += length;
    }
    start += length;
  }
  host.receivedDataLength = std::min(kept, datagram.size());
}

// Called for each datagram before ENet handles it. Notes when a peer was last heard. ENet itself notes only
// when packets were confirmed, and a peer whose confirmations are late may still be alive.
int OnDatagram(ENetHost* host, ENetEvent*) {
  const ENetPeer* sender = SenderOf(*host);
  if (Link* link = sender ? LinkOf(*sender) : nullptr) link->heard = enet_time_get();
  return 0;
}

int OnDatagramToServer(ENetHost* host, ENetEvent* event) {
  const ENetPeer* sender = SenderOf(*host);
  if (sender && sender->channels) RemoveCostly(*host, *sender);
  return OnDatagram(host, event);
}

}  // namespace

double ConnectionTraffic::LossPercent() const {
  const auto lost = static_cast<double>(PacketsLost);
  return lost > 0 ? std::min(100 * lost / static_cast<double>(PacketsSent), 100.0) : 0;
}

void UdpEvent::FreePacket::operator()(_ENetPacket* packet) const { enet_packet_destroy(packet); }

std::span<const uint8_t> UdpEvent::Bytes() const { return {packet->data, packet->dataLength}; }

// The thread and what it owns.
class UdpEndpoint::Worker : public std::enable_shared_from_this<Worker> {
 public:
  struct Call {
    std::string host;
    uint16_t port;
  };
  struct HangUp {};
  struct Membership {
    bool isInMatch;
  };
  struct Command {
    int32_t connection;
    std::variant<Call, HangUp, Membership, match::Packet> what;
  };

  Worker(ENetHost* host, bool isServer, const match::NetworkingConfig& config)
      : _config(config), _isServer(isServer), _host(host), _wake(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)) {
    host->intercept = isServer ? OnDatagramToServer : OnDatagram;
    if (!isServer) return;
    host->maximumPacketSize = kLargestPacketFromClients;
    host->maximumWaitingData = kMaxWaitingFromClients;
    _loose.resize(host->peerCount);
  }

  ~Worker() {
    enet_host_destroy(_host);
    close(_wake);
  }

  void Start() {
    _thread = std::thread([self = shared_from_this()] { self->Run(); });
  }

  // Frees a server's port before it returns. A client's thread says goodbye on its own, so that no frame
  // waits for the network.
  void Stop() {
    _closing = true;
    eventfd_write(_wake, 1);
    if (_isServer) {
      _thread.join();
    } else {
      _thread.detach();
    }
  }

  uint16_t Port() const { return _host->address.port; }

  void Do(Command command) {
    bool isAsleep;
    {
      std::lock_guard lock(_mutex);
      _commands.push_back(std::move(command));
      isAsleep = std::exchange(_isAsleep, false);
    }
    if (isAsleep) eventfd_write(_wake, 1);
  }

  std::vector<UdpEvent> TakeEvents() {
    std::lock_guard lock(_mutex);
    return std::exchange(_published, {});
  }

 private:
  void Run() {
    uint32_t nextWatch = enet_time_get();
    while (!_closing) {
      WaitForWork();
      ExecuteCommands();
      Service();
      if (IsDue(nextWatch) || HasReadMany()) {
        DropSilentLinks();
        if (_isServer) {
          DisconnectOverdueStrangers();
          KeepPlacesFree();
        }
        nextWatch = enet_time_get() + _config.MinUpdateTimeout;
        _host->totalReceivedPackets = 0;
      }
      Publish();
    }
    SayGoodbye();
  }

  void WaitForWork() {
    {
      std::lock_guard lock(_mutex);
      if (!_commands.empty()) return;
      _isAsleep = true;
    }
    pollfd sources[] = {{_host->socket, POLLIN, 0}, {_wake, POLLIN, 0}};
    poll(sources, std::size(sources), static_cast<int>(_config.MinUpdateTimeout));
    eventfd_t count;
    if (sources[1].revents) eventfd_read(_wake, &count);
  }

  void ExecuteCommands() {
    {
      std::lock_guard lock(_mutex);
      _runningCommands.swap(_commands);
      _isAsleep = false;
    }
    for (Command& command : _runningCommands) {
      if (auto* call = std::get_if<Call>(&command.what)) {
        Connect(command.connection, *call);
      } else if (const auto found = _peers.find(command.connection); found == _peers.end()) {
        continue;  // the connection has ended meanwhile
      } else if (auto* packet = std::get_if<match::Packet>(&command.what)) {
        Send(*found->second, packet->Bytes());
      } else if (auto* membership = std::get_if<Membership>(&command.what)) {
        if (membership->isInMatch)
          _strangers.erase(command.connection);
        else
          StartJoinTimeout(command.connection);
      } else {
        Disconnect(*found->second);
      }
    }
    _runningCommands.clear();
  }

  void Connect(int32_t id, const Call& call) {
    std::vector<ENetAddress> addresses = AddressesOf(call.host, call.port);
    if (addresses.empty()) {
      return Report(
          {.kind = Kind::Disconnected, .connection = id, .code = int(DisconnectReason::UnknownHost)});
    }
    Try(id, std::move(addresses), enet_time_get() + _config.MaxConnectionAttempt * kConnectDelay);
  }

  // Connects to the first address, which gets its share of the time until the deadline.
  void Try(int32_t id, std::vector<ENetAddress> addresses, uint32_t deadline) {
    ENetPeer* peer = enet_host_connect(_host, &addresses.front(), 1, 0);
    if (!peer) {
      return Report(
          {.kind = Kind::Disconnected, .connection = id, .code = int(DisconnectReason::ConnectionFailed)});
    }
    Link& link = AddLink(*peer, id);
    const uint32_t now = enet_time_get(), left = IsDue(deadline) ? 0 : deadline - now;
    link.deadline = now + left / static_cast<uint32_t>(addresses.size());
    link.allDeadline = deadline;
    addresses.erase(addresses.begin());
    link.others = std::move(addresses);
  }

  void FailToConnect(ENetPeer& peer) {
    Link& link = *LinkOf(peer);
    if (link.others.empty()) return RemoveLink(peer, DisconnectReason::ConnectionFailed);
    const std::unique_ptr<Link> old(&link);
    peer.data = nullptr;
    _peers.erase(old->id);
    Try(old->id, std::move(old->others), old->allDeadline);
  }

  void Send(ENetPeer& peer, std::span<const uint8_t> bytes) {
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
    if (enet_peer_send(&peer, 0, packet) != 0) return enet_packet_destroy(packet);
    ConnectionTraffic& traffic = *LinkOf(peer)->traffic;
    traffic.BytesSent += static_cast<int64_t>(bytes.size());
    ++traffic.PacketsSent;
  }

  void Disconnect(ENetPeer& peer) {
    RemoveLink(peer, DisconnectReason::DisconnectPeerCalled);
    DisconnectLater(peer);
  }

  // Disconnects once everything sent has arrived, or soon if the peer no longer answers.
  void DisconnectLater(ENetPeer& peer) {
    enet_peer_timeout(&peer, 0, _config.DisconnectTimeout, _config.DisconnectTimeout);
    enet_peer_disconnect_later(&peer, 0);
  }

  // True if other work should have its turn: requests for connections may soon take all free places.
  bool HasReadMany() const { return _host->totalReceivedPackets >= kReadAtOnce; }

  void Service() {
    ENetEvent event;
    int result = 1;
    errno = 0;
    while (!HasReadMany() && (result = enet_host_service(_host, &event, 0)) > 0) {
      do {
        Handle(event);
      } while (enet_host_check_events(_host, &event) > 0);
    }
    // Hundreds of datagrams without an event also give a negative result, but no error code.
    const int error = result < 0 && errno != EAGAIN ? errno : 0;
    if (error != 0 && error != _socketError) Report({.kind = Kind::SocketError, .code = error});
    _socketError = error;
  }

  void Handle(const ENetEvent& event) {
    ENetPeer& peer = *event.peer;
    Link* link = LinkOf(peer);
    switch (event.type) {
      case ENET_EVENT_TYPE_CONNECT:
        if (_isServer) Admit(peer);
        break;
      case ENET_EVENT_TYPE_DISCONNECT:
        if (!link) break;
        link->isOpen ? RemoveLink(peer, DisconnectReason::RemoteConnectionClose) : FailToConnect(peer);
        break;
      case ENET_EVENT_TYPE_NONE: break;
      case ENET_EVENT_TYPE_RECEIVE:
        UdpEvent received{.kind = Kind::Received};
        received.packet.reset(event.packet);
        if (!link) break;
        if (!link->isOpen) return HearVerdict(peer, received.Bytes());
        if (_isServer && IsFlood(*link)) return Disconnect(peer);
        link->traffic->BytesReceived += static_cast<int64_t>(event.packet->dataLength);
        ++link->traffic->PacketsReceived;
        received.connection = link->id;
        Report(std::move(received));
        break;
    }
  }

  void Admit(ENetPeer& peer) {
    const bool refuses = _closing || std::ssize(_peers) - std::ssize(_strangers) >= _config.MaxConnections;
    const uint8_t verdict = refuses ? kRefused : kAccepted;
    enet_peer_send(&peer, 0, enet_packet_create(&verdict, 1, ENET_PACKET_FLAG_RELIABLE));
    if (refuses) {
      DisconnectLater(peer);
      Report({.kind = Kind::Refused, .address = AddressText(peer.address)});
    } else {
      if (_strangers.size() >= kMaxStrangers) Disconnect(OldestOfTheLargestCrowd());
      Open(peer, AddLink(peer, ++_lastGuest));
      StartJoinTimeout(_lastGuest);
    }
  }

  // Returns the oldest client without a match from the network that has the most of them, so that a network
  // that keeps connecting displaces only its own clients.
  ENetPeer& OldestOfTheLargestCrowd() const {
    std::map<uint64_t, std::pair<int32_t, ENetPeer*>> crowds;  // by network: how many, and the oldest
    for (const auto& [id, until] : _strangers) {
      ENetPeer* peer = _peers.at(id);
      ++crowds.try_emplace(NetworkOf(peer->address), 0, peer).first->second.first;
    }
    const auto size = [](const auto& crowd) { return crowd.second.first; };
    return *std::ranges::max_element(crowds, {}, size)->second.second;
  }

  void StartJoinTimeout(int32_t id) { _strangers[id] = enet_time_get() + _config.JoinTimeout; }

  void DisconnectOverdueStrangers() {
    std::vector<ENetPeer*> overdue;
    for (const auto& [id, until] : _strangers)
      if (IsDue(until)) overdue.push_back(_peers.at(id));
    for (ENetPeer* peer : overdue) Disconnect(*peer);
  }

  static bool IsFlood(Link& link) {
    const uint32_t second = enet_time_get() / 1000;
    if (std::exchange(link.second, second) != second) link.packets = 0;
    return ++link.packets > kMaxPacketsPerSecond;
  }

  // Removes peers that haven't confirmed their connection in time, and others without a link if free places
  // get scarce: each connection request takes a place, even one with a forged address.
  void KeepPlacesFree() {
    const uint32_t now = enet_time_get();
    size_t free = 0;
    std::vector<LoosePeer> loose;
    for (size_t i = 0; i < _host->peerCount; ++i) {
      ENetPeer& peer = _host->peers[i];
      if (peer.state != ENET_PEER_STATE_DISCONNECTED && !LinkOf(peer)) {
        if (_loose[i].connectId != peer.connectID) _loose[i] = {peer.connectID, now};
        const uint32_t age = now - _loose[i].since;
        const bool isConfirmed = peer.state != ENET_PEER_STATE_ACKNOWLEDGING_CONNECT;
        if (!isConfirmed) enet_peer_timeout(&peer, 0, kNever, kNever);
        if (isConfirmed || age < _config.ConfirmTimeout)
          loose.push_back({&peer, age});
        else
          enet_peer_reset(&peer);
      }
      free += peer.state == ENET_PEER_STATE_DISCONNECTED;
    }
    if (free < kFewPlaces) Displace(std::move(loose), kFewPlaces - free);
  }

  struct LoosePeer {  // without a link
    ENetPeer* peer;
    uint32_t age, number = 0;
  };

  // Removes `count` peers, always the oldest of the network that has the most, so that a network that keeps
  // asking for connections only displaces its own. While no network has more than `kUsualCrowd`, removes the
  // oldest of all: forged addresses may all differ, and players who share an address must not go first.
  static void Displace(std::vector<LoosePeer> loose, size_t count) {
    std::ranges::sort(loose, {}, &LoosePeer::age);
    std::unordered_map<uint64_t, uint32_t> crowds;  // peers counted so far, by network
    for (LoosePeer& each : loose) each.number = ++crowds[NetworkOf(each.peer->address)];
    const auto end = loose.begin() + static_cast<ptrdiff_t>(std::min(count, loose.size()));
    const auto rank = [](const LoosePeer& each) {
      return std::pair(std::max(each.number, kUsualCrowd), each.age);
    };
    std::ranges::nth_element(loose, end, std::greater(), rank);
    std::for_each(loose.begin(), end, [](const LoosePeer& each) { enet_peer_reset(each.peer); });
  }

  void HearVerdict(ENetPeer& peer, std::span<const uint8_t> verdict) {
    if (verdict.size() == 1 && verdict[0] == kAccepted) return Open(peer, *LinkOf(peer));
    RemoveLink(peer, DisconnectReason::ConnectionRejected);
    DisconnectLater(peer);
  }

  void Open(ENetPeer& peer, Link& link) {
    link.isOpen = true;
    link.heard = enet_time_get();
    enet_peer_ping_interval(&peer, _config.PingTimeout);
    Report({.kind = Kind::Connected, .connection = link.id, .traffic = link.traffic});
  }

  // A peer that is alive answers pings, so silence counts from the first unanswered one. Servers also drop
  // clients that leave too much unconfirmed, because sending it all again and again would keep them busy.
  void DropSilentLinks() {
    const uint32_t silence = _config.PingTimeout + _config.DisconnectTimeout;
    _silent.clear();
    _unconfirming.clear();
    for (const auto& [id, peer] : _peers) {
      Link& link = *LinkOf(*peer);
      KeepAddress(peer->address);
      SpeedUpResends(*peer, link);
      link.traffic->RoundTripTime = static_cast<int32_t>(peer->roundTripTime);
      if (IsDue(link.isOpen ? link.heard + silence : link.deadline))
        _silent.push_back(peer);
      else if (_isServer && LeavesTooMuchUnconfirmed(id, *peer))
        _unconfirming.push_back(peer);
    }
    for (ENetPeer* peer : _unconfirming) Disconnect(*peer);
    for (ENetPeer* peer : _silent) {
      LinkOf(*peer)->isOpen ? RemoveLink(*peer, DisconnectReason::Timeout) : FailToConnect(*peer);
      enet_peer_disconnect_now(peer, 0);  // it may still hear us
    }
  }

  bool LeavesTooMuchUnconfirmed(int32_t id, ENetPeer& peer) const {
    const size_t count = enet_list_size(&peer.sentReliableCommands) + enet_list_size(&peer.outgoingCommands);
    return count > kMaxUnconfirmedByStrangers && (count > kMaxUnconfirmed || _strangers.contains(id));
  }

  // ENet waits longer each time before it resends an unconfirmed packet, so after a short gap in the network,
  // nothing would arrive for seconds. This function keeps the wait short. Not every resent packet is lost,
  // so only those count as lost whose confirmation is overdue.
  static void SpeedUpResends(ENetPeer& peer, Link& link) {
    const uint32_t confirmedWithin = peer.roundTripTime + 4 * peer.roundTripTimeVariance + kResendDelay;
    for (auto* node = enet_list_begin(&peer.sentReliableCommands);
         node != enet_list_end(&peer.sentReliableCommands); node = enet_list_next(node)) {
      auto* command = reinterpret_cast<ENetOutgoingCommand*>(node);
      command->roundTripTimeout = std::min(command->roundTripTimeout, kResendDelay);
      const uint32_t age = (command->sendAttempts - 1) * kResendDelay + enet_time_get() - command->sentTime;
      if (command->packet) {  // ENet's own messages, such as pings, are numbered separately
        auto late = link.late[command->reliableSequenceNumber];
        const bool isLate = age > confirmedWithin;
        if (isLate && !late) ++link.traffic->PacketsLost;
        late = isLate;
      }
      // ENet checks no packet for a timeout before `nextTimeout`.
      const uint32_t resendTime = command->sentTime + command->roundTripTimeout;
      if (static_cast<int32_t>(resendTime - peer.nextTimeout) < 0) peer.nextTimeout = resendTime;
    }
  }

  Link& AddLink(ENetPeer& peer, int32_t id) {
    auto link = std::make_unique<Link>();
    link->id = id;
    enet_peer_timeout(&peer, 0, kNever, kNever);
    _peers.emplace(id, &peer);
    peer.data = link.release();
    return *LinkOf(peer);
  }

  void RemoveLink(ENetPeer& peer, DisconnectReason reason) {
    const std::unique_ptr<Link> link(LinkOf(peer));
    peer.data = nullptr;
    _peers.erase(link->id);
    _strangers.erase(link->id);
    Report({.kind = Kind::Disconnected, .connection = link->id, .code = static_cast<int32_t>(reason)});
  }

  void Report(UdpEvent event) { _events.push_back(std::move(event)); }

  void Publish() {
    if (_events.empty()) return;
    bool isFirst;
    {
      std::lock_guard lock(_mutex);
      isFirst = _published.empty();
      std::ranges::move(_events, std::back_inserter(_published));
    }
    _events.clear();
    if (isFirst) core::DispatchQueue::Post([] {});  // wakes a server that sleeps between its steps
  }

  void SayGoodbye() {
    ExecuteCommands();
    while (!_peers.empty()) Disconnect(*_peers.begin()->second);
    const uint32_t end = enet_time_get() + (_isServer ? kServersGoodbyeTimeout : kGoodbyeTimeout);
    const auto isLeaving = [](const ENetPeer& peer) { return peer.state != ENET_PEER_STATE_DISCONNECTED; };
    const std::span peers(_host->peers, _host->peerCount);
    do {
      _host->totalReceivedPackets = 0;
      Service();
    } while (std::ranges::any_of(peers, isLeaving) && !IsDue(end) && (usleep(500), true));
    for (ENetPeer& peer : peers) enet_peer_disconnect_now(&peer, 0);
  }

  const match::NetworkingConfig _config;
  const bool _isServer;
  ENetHost* const _host;
  const int _wake;

  std::unordered_map<int32_t, ENetPeer*> _peers;  // those with a link, by its id
  std::map<int32_t, uint32_t> _strangers;         // by id: until when clients in no match may stay
  struct Loose {
    uint32_t connectId = 0, since = 0;
  };
  std::vector<Loose> _loose;  // by ENet's peer index: since when the peer has no link
  int32_t _lastGuest = 0;
  int _socketError = 0;
  std::vector<UdpEvent> _events;
  std::vector<Command> _runningCommands;
  std::vector<ENetPeer*> _silent, _unconfirming;

  std::mutex _mutex;
  bool _isAsleep = false;
  std::vector<Command> _commands;
  std::vector<UdpEvent> _published;

  std::atomic<bool> _closing = false;
  std::thread _thread;
};

UdpEndpoint::UdpEndpoint(const match::NetworkingConfig& config) : _config(config) {
  _config.MinUpdateTimeout = std::clamp(_config.MinUpdateTimeout, 1u, 1000u);  // 0 would keep a core busy
  _config.PingTimeout = std::min(_config.PingTimeout, kNever / 2);
  _config.DisconnectTimeout = std::min(_config.DisconnectTimeout, kNever);
}
UdpEndpoint::~UdpEndpoint() {
  if (_worker) _worker->Stop();
}

bool UdpEndpoint::Start(std::optional<uint16_t> port) {
  static const int initialized = enet_initialize();
  if (initialized != 0) return false;
  const ENetAddress address{ENET_HOST_ANY, port.value_or(0)};
  const size_t peers =
      std::min<size_t>(_config.MaxConnections + (port ? kSparePlaces : 0), ENET_PROTOCOL_MAXIMUM_PEER_ID);
  ENetHost* host = enet_host_create(port ? &address : nullptr, peers, 1, 0, 0);
  if (!host) return false;
  _worker = std::make_shared<Worker>(host, port.has_value(), _config);
  _worker->Start();
  return true;
}

bool UdpEndpoint::Listen(uint16_t port) { return Start(port); }

uint16_t UdpEndpoint::Port() const { return _worker ? _worker->Port() : 0; }

int32_t UdpEndpoint::Connect(std::string host, uint16_t port) {
  ++_lastConnection;
  if (_worker || Start(std::nullopt)) {
    _worker->Do({_lastConnection, Worker::Call{std::move(host), port}});
  } else {
    _failures.push_back({.kind = Kind::Disconnected,
                         .connection = _lastConnection,
                         .code = static_cast<int32_t>(DisconnectReason::ConnectionFailed)});
  }
  return _lastConnection;
}

void UdpEndpoint::Send(int32_t connection, match::Packet packet) {
  if (_worker) _worker->Do({connection, std::move(packet)});
}

void UdpEndpoint::Disconnect(int32_t connection) {
  if (_worker) _worker->Do({connection, Worker::HangUp{}});
}

void UdpEndpoint::SetInMatch(int32_t connection, bool isInMatch) {
  if (_worker) _worker->Do({connection, Worker::Membership{isInMatch}});
}

std::vector<UdpEvent> UdpEndpoint::TakeEvents() {
  if (!_failures.empty()) return std::exchange(_failures, {});
  return _worker ? _worker->TakeEvents() : std::vector<UdpEvent>();
}

}  // namespace net
