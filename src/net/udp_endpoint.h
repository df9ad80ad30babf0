#pragma once

#include "match/netcode/messages/networking_config.h"
#include "match/netcode/messages/packet.h"
#include "net/disconnect_reason.h"

struct _ENetPacket;

namespace net {

// What a connection has carried so far. The endpoint's thread writes it, anyone reads it, also afterwards.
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
    Disconnected,  // for a connection that was being made: the attempt has failed
    Received,
    SocketError
  };
  struct FreePacket {
    void operator()(_ENetPacket* packet) const;
  };

  Kind kind{};
  int32_t connection = 0;
  int32_t code = 0;                                  // the DisconnectReason, or the socket's error
  std::string address;                               // of who was refused
  std::shared_ptr<const ConnectionTraffic> traffic;  // of who has connected
  std::unique_ptr<_ENetPacket, FreePacket> packet;

  std::span<const uint8_t> Bytes() const;  // of the received packet
};

// One UDP socket for any number of reliable, ordered connections, either a server's or a client's. A thread
// of its own does all the network's work; calls are left to it and what happens waits for TakeEvents.
// Everything here is for one thread, usually the main one.
class UdpEndpoint {
 public:
  explicit UdpEndpoint(const match::NetworkingConfig& config);
  ~UdpEndpoint();  // says goodbye to everybody

  // Starts as a server on this port, 0 for any free one. False when the port can't be had.
  bool Listen(uint16_t port);
  uint16_t Port() const;

  // A new connection to a server. The result is its id, the next event on it tells how that went.
  int32_t Connect(std::string host, uint16_t port);

  void Send(int32_t connection, match::Packet packet);
  void Disconnect(int32_t connection);  // after what has been sent
  // To a server, connections are strangers until then: they don't count as its guests, and whoever remains
  // one is disconnected; where they are many, first the oldest of the address that has the most.
  void SetInMatch(int32_t connection, bool isInMatch);
  std::vector<UdpEvent> TakeEvents();

 private:
  class Worker;
  bool Start(std::optional<uint16_t> port);

  match::NetworkingConfig _config;
  std::shared_ptr<Worker> _worker;  // its thread holds on to it, too
  std::vector<UdpEvent> _failures;  // of connections that found no socket
  int32_t _lastConnection = 0;
};

}  // namespace net
