#pragma once

#include "cluster/cluster_config.h"
#include "engine/core/error.h"

namespace cluster {

enum class ServiceDiscoveryAction : int32_t { ServerAdded, ServerRemoved };

// Makes this server known to the cluster and follows who else is there. Each server is a key in etcd that
// lasts as long as its server keeps it alive.
class ServiceDiscovery {
 public:
  // Called on a thread of its own.
  using Listener = std::function<void(ServiceDiscoveryAction, const Server&)>;

  // Joins, or throws an EtcdError. The address tells other servers where to send calls.
  ServiceDiscovery(SDConfig config, Server self, std::string address, NativeLogLevel logLevel,
                   Listener listener);
  ~ServiceDiscovery();  // leaves the cluster

  // Returns where to call a server, or nullopt if it isn't there.
  std::optional<std::string> AddressOf(const std::string& serverId) const;

 private:
  class Worker;
  std::unique_ptr<Worker> _worker;
};

}  // namespace cluster
