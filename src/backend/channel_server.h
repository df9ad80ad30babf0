#pragma once

#include "net/tarrow/frame_stream.h"

namespace backend {

class Turns;

// The players' side of the metagame: accepts their clients' connections, on a thread of its own. The
// callbacks come on the main thread, requests in their callers' turns. Who floods it with connections takes them from
// himself.
class ChannelServer {
 public:
  using Session = uint64_t;
  // Requests, notifications and handshakes that say something, with the address that they come from.
  using OnFrame = std::function<void(Session, uint32_t address, const net::Frame&)>;
  using OnClosed = std::function<void(Session)>;

  // Port 0 takes a free one. Throws core::InvalidOperation when the port can't be had.
  ChannelServer(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls,
                std::shared_ptr<Turns> turns, OnFrame onFrame, OnClosed onClosed);
  ~ChannelServer();

  uint16_t Port() const;
  // After so many seconds. To a session that is gone: nothing happens.
  void Send(Session session, net::Frame frame, double delay = 0);
  // He has logged in. A player keeps his latest connections, some for each of several devices.
  void Trust(Session session, const std::string& player);
  // Who haven't logged in. A proxy on this machine speaks for everybody.
  void LimitStrangers(int64_t ofAddress, int64_t ofProxy);

 private:
  class Worker;
  std::shared_ptr<Worker> _worker;
};

}  // namespace backend
