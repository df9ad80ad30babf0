#pragma once

#include "match/netcode/messages/networking_config.h"
#include "match/netcode/messages/packet.h"
#include "net/disconnect_reason.h"

struct _ENetPacket;

namespace net {

// A connection's traffic so far. Only the endpoint's thread writes it; any thread may read it, even after the
// connection's end.
struct ConnectionTraffic {
  std::atomic<int64_t> BytesReceived = 0, BytesSent = 0;
  std::atomic<int64_t> PacketsReceived = 0, PacketsSent = 0, PacketsLost = 0;
  std::atomic<int32_t> RoundTripTime = 0;  // average, in milliseconds

  double LossPercent() const;
};

struct UdpEvent {
  enum class Kind {
    Connected,
    Refused,       // the server is full
    Disconnected,  // while connecting: the attempt has failed
    Received,
    SocketError
  };
  struct FreePacket {
    void operator()(_ENetPacket* packet) const;
  };

  Kind kind{};
  int32_t connection = 0;
  int32_t code = 0;                                  // the DisconnectReason, or the socket's error
  std::string address;                               // of the refused client
  std::shared_ptr<const ConnectionTraffic> traffic;  // of the new connection
  std::unique_ptr<_ENetPacket, FreePacket> packet;

  std::span<const uint8_t> Bytes() const;  // of the received packet
};

// One UDP socket for any number of reliable, ordered connections, either of a server or of a client. A
// separate thread does all network work: it carries out what the methods ask for, and its events wait for
// TakeEvents. Call all methods on one thread, usually the main one.
class UdpEndpoint {
 public:
  explicit UdpEndpoint(const match::NetworkingConfig& config);
  ~UdpEndpoint();  // disconnects everybody

  // Starts as a server on this port, 0 for any free one. Returns false if the port isn't available.
  bool Listen(uint16_t port);
  uint16_t Port() const;

  // Starts to connect to a server. Returns the connection's id; its next event tells the result.
  int32_t Connect(std::string host, uint16_t port);

  void Send(int32_t connection, match::Packet packet);
  void Disconnect(int32_t connection);  // after everything has been sent
  // On a server, connections are strangers until they are in a match. Strangers don't count towards the limit
  // of connections, and are disconnected after a while. If there are too many strangers, the address with the
  // most of them loses its oldest.
  void SetInMatch(int32_t connection, bool isInMatch);
  std::vector<UdpEvent> TakeEvents();

 private:
  class Worker;
  bool Start(std::optional<uint16_t> port);

  match::NetworkingConfig _config;
  std::shared_ptr<Worker> _worker;  // also held by its thread
  std::vector<UdpEvent> _failures;  // of Connect calls that got no socket
  int32_t _lastConnection = 0;
};

}  // namespace net
