#pragma once

#include "net/tarrow/frame_stream.h"

namespace backend {

// The players' side of the metagame: accepts their clients' connections, on a thread of its own. The
// callbacks come on the main thread.
class ChannelServer {
 public:
  using Session = uint64_t;
  using OnFrame = std::function<void(Session, const net::Frame&)>;  // requests and notifications
  using OnClosed = std::function<void(Session)>;

  // Port 0 takes a free one. Throws core::InvalidOperation when the port can't be had.
  ChannelServer(const std::string& host, uint16_t port, std::shared_ptr<net::TlsContext> tls, OnFrame onFrame,
                OnClosed onClosed);
  ~ChannelServer();

  uint16_t Port() const;
  // After so many seconds. To a session that is gone: nothing happens.
  void Send(Session session, net::Frame frame, double delay = 0);
  void Kick(Session session);

 private:
  class Worker;
  std::shared_ptr<Worker> _worker;
};

}  // namespace backend
