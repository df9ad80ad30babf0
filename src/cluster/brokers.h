#pragma once

#include "cluster/child_process.h"
#include "cluster/cluster_config.h"

namespace cluster {

// The programs through which a cluster on one machine finds and calls its servers: etcd and a NATS broker, on
// loopback. They end with this object.
class Brokers {
 public:
  // Returns once both answer. Port 0 takes a free one. What they write stays in the folder.
  explicit Brokers(std::filesystem::path folder, uint16_t etcdPort = 0, uint16_t natsPort = 0);

  SDConfig Discovery() const;
  NatsConfig Nats() const;

  void Revive();  // starts again what has ended; call it now and then

  void RestartNats(const std::function<void()>& meanwhile);
  void HangNats(bool hangs) { _nats.Hang(hangs); }
  void RestartEtcd(const std::function<void()>& meanwhile = [] {});

 private:
  void StartEtcd();
  void WaitForEtcd();
  void StartNats();

  std::filesystem::path _folder;
  uint16_t _etcdPort, _peerPort, _natsPort;
  ChildProcess _etcd, _nats;
  std::chrono::steady_clock::time_point _nextCheck;
};

uint16_t FreePort();  // reserved for servers of this program, and of those that it starts

}  // namespace cluster
