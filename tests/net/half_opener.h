#pragma once

#include <enet/enet.h>

namespace net::testing {

// Sends requests for connections to a match server on this machine, but never confirms one.
class HalfOpener {
 public:
  // If `isForging`, each request comes from another address.
  explicit HalfOpener(int32_t port, bool isForging = false)
      : _server{htonl(INADDR_LOOPBACK), static_cast<uint16_t>(port)}, _isForging(isForging) {}
  ~HalfOpener() { enet_socket_destroy(_socket); }

  void Ask() {
    enet_socket_destroy(_socket);
    _socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    const ENetAddress own{htonl(0x7F010000 + (_isForging ? _asked : 0)), 0};  // 127.1.0.0, and on
    enet_socket_bind(_socket, &own);
    struct __attribute__((packed)) {  // asks for a new peer at time 0, and wants a confirmation
      uint16_t peer = htons(0x8FFF), time = 0;
      ENetProtocolConnect connect{};
    } datagram;
    ENetProtocolConnect& connect = datagram.connect;
    connect.header = {0x82, 0xFF, htons(1)};
    connect.outgoingPeerID = htons(0xFFE);  // so that a client that gets this port next ignores late answers
    connect.mtu = htonl(1400);
    connect.windowSize = htonl(65536);
    connect.channelCount = htonl(1);
    connect.connectID = ++_asked;
    const ENetBuffer buffer{&datagram, sizeof datagram};
    enet_socket_send(_socket, &_server, &buffer, 1);
  }

  // True once the server has answered the latest request.
  bool IsAnswered() const {
    enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
    return enet_socket_wait(_socket, &condition, 0) == 0 && condition == ENET_SOCKET_WAIT_RECEIVE;
  }

 private:
  const ENetAddress _server;
  const bool _isForging;
  ENetSocket _socket = ENET_SOCKET_NULL;
  uint32_t _asked = 0;
};

}  // namespace net::testing
