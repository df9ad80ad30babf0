#pragma once

#include "net/tarrow/frame_stream.h"

namespace backend {

class FairQueue;

// The players' side of the metagame: accepts their clients' connections on a thread of its own. Callbacks run
// on the main thread, for requests in the order of `turns`. A client that floods the server only loses its
// own connections.
class ChannelServer {
 public:
  using Session = uint64_t;
  // Called for requests, notifications and handshakes with content, with the address that they come from.
  using OnFrame = std::function<void(Session, uint32_t address, const net::Frame&)>;
  using OnClosed = std::function<void(Session)>;

  // Port 0 takes a free one. Throws core::InvalidOperation when the port can't be had.
  ChannelServer(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
                std::shared_ptr<FairQueue> turns, OnFrame onFrame, OnClosed onClosed);
  ~ChannelServer();

  uint16_t Port() const;
  // Sends a frame after `delay` seconds. No-op if the session is gone.
  void Send(Session session, net::Frame frame, double delay = 0);
  // Call when a session's player has logged in. Only the latest few connections of each player are kept.
  void Trust(Session session, const std::string& player);
  // Limits connections without login. A proxy on this machine speaks for everybody, so it has its own limit.
  void LimitStrangers(int64_t ofAddress, int64_t ofProxy);
  // Limits the bytes that all clients together haven't read or are still sending. Initially 512 MB.
  void LimitMemory(size_t bytes);

 private:
  class Worker;
  std::shared_ptr<Worker> _worker;
};

}  // namespace backend
